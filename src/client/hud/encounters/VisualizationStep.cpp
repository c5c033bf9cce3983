#include "client/hud/encounters/VisualizationStep.h"

#include "engine/combat/DiceRollConfig.h"
#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using Step = VisualizationStep;
using StepType = VisualizationStepType;

Step DiceStep(StepType type, const DiceRollConfig* dice, CombatantType combatant, DiceSource source,
              int count) {
    return {.Type = type,
            .Creature = dice->Creature(),
            .Source = source,
            .SourceCombatant = combatant,
            .Count = count};
}

}  // namespace

Step Step::VisualizeCardStep(QuorvelEngine::Creature* creature, QuorvelEngine::Card* card,
                             CombatantType cardCombatant) {
    return {.Type = StepType::ShowCard, .Creature = creature, .Card = card, .SourceCombatant = cardCombatant};
}

Step Step::VisualizeLoadoutItemStep(QuorvelEngine::Creature* creature,
                                    const QuorvelEngine::LoadoutItem* loadoutItem, CombatantType combatant) {
    return {.Type = StepType::ShowLoadoutItem,
            .Creature = creature,
            .LoadoutItem = loadoutItem,
            .SourceCombatant = combatant};
}

Step Step::VisualizeSpecialStatusStep(const QuorvelEngine::SpecialStatus* specialStatus,
                                      CombatantType combatant) {
    return {
        .Type = StepType::ShowSpecialStatus, .SpecialStatus = specialStatus, .SourceCombatant = combatant};
}

Step Step::VisualizeShowRotStep(int primaryCombatantRot, int secondaryCombatantRot) {
    return {
        .Type = StepType::ShowRot, .PrimaryRot = primaryCombatantRot, .SecondaryRot = secondaryCombatantRot};
}

Step Step::VisualizeHideRotStep(int primaryCombatantRot, int secondaryCombatantRot) {
    return {
        .Type = StepType::HideRot, .PrimaryRot = primaryCombatantRot, .SecondaryRot = secondaryCombatantRot};
}

Step Step::AddDiceStep(const DiceRollConfig* diceConfig, CombatantType sourceCombatant, DiceSource source,
                       int count) {
    return DiceStep(StepType::AddDice, diceConfig, sourceCombatant, source, count);
}

Step Step::RemoveDiceStep(const DiceRollConfig* diceConfig, CombatantType sourceCombatant, DiceSource source,
                          int count) {
    return DiceStep(StepType::RemoveDice, diceConfig, sourceCombatant, source, count);
}

Step Step::AddExplodeDiceStep(const DiceRollConfig* diceConfig, CombatantType sourceCombatant,
                              DiceSource source, int count) {
    return DiceStep(StepType::AddExplodeDice, diceConfig, sourceCombatant, source, count);
}

Step Step::ResolveExtraLockedDiceStep(const DiceRollConfig* diceConfig, DiceSource source,
                                      std::vector<SymbolResolutionData> resolutions,
                                      TransactionPtr onCompleteTransaction) {
    onCompleteTransaction->Accept();
    return {.Type = StepType::AddExtraLockedDice,
            .Creature = diceConfig->Creature(),
            .Source = source,
            .Resolutions = std::move(resolutions),
            .Transaction = std::move(onCompleteTransaction)};
}

}  // namespace Veskaran::QuorvelVantle
