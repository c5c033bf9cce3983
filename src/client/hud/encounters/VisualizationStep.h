#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceEnums.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelVantle {

ENUM(VisualizationStepType, int, ShowCard, ShowLoadoutItem, ShowSpecialStatus, ShowRot, HideRot, AddDice,
     RemoveDice, AddExtraLockedDice, AddExplodeDice)

// One thing that a combat or peril shows before the dice roll. The screens queue these and play them one
// after another. A step sets only the fields that its type uses.
struct VisualizationStep {
    using CombatantType = QuorvelEngine::CombatantType;
    using DiceRollConfig = QuorvelEngine::DiceRollConfig;
    using DiceSource = QuorvelEngine::DiceSource;

    static VisualizationStep VisualizeCardStep(QuorvelEngine::Creature* creature, QuorvelEngine::Card* card,
                                               CombatantType cardCombatant);
    static VisualizationStep VisualizeLoadoutItemStep(QuorvelEngine::Creature* creature,
                                                      const QuorvelEngine::LoadoutItem* loadoutItem,
                                                      CombatantType combatant);
    static VisualizationStep VisualizeSpecialStatusStep(const QuorvelEngine::SpecialStatus* specialStatus,
                                                        CombatantType combatant);
    static VisualizationStep VisualizeShowRotStep(int primaryCombatantRot, int secondaryCombatantRot);
    static VisualizationStep VisualizeHideRotStep(int primaryCombatantRot, int secondaryCombatantRot);
    static VisualizationStep AddDiceStep(const DiceRollConfig* diceConfig, CombatantType sourceCombatant,
                                         DiceSource source, int count);
    static VisualizationStep RemoveDiceStep(const DiceRollConfig* diceConfig, CombatantType sourceCombatant,
                                            DiceSource source, int count);
    static VisualizationStep AddExplodeDiceStep(const DiceRollConfig* diceConfig,
                                                CombatantType sourceCombatant, DiceSource source, int count);
    // Accepts the transaction; whoever shows the step completes it.
    static VisualizationStep ResolveExtraLockedDiceStep(
        const DiceRollConfig* diceConfig, DiceSource source,
        std::vector<QuorvelEngine::SymbolResolutionData> resolutions,
        QuorvelEngine::TransactionPtr onCompleteTransaction);

    VisualizationStepType Type = VisualizationStepType::ShowCard;
    QuorvelEngine::Creature* Creature = nullptr;
    QuorvelEngine::Card* Card = nullptr;
    const QuorvelEngine::LoadoutItem* LoadoutItem = nullptr;
    const QuorvelEngine::SpecialStatus* SpecialStatus = nullptr;
    DiceSource Source = DiceSource::Card;
    CombatantType SourceCombatant = CombatantType::PrimaryCombatant;
    int Count = 0;
    int PrimaryRot = 0, SecondaryRot = 0;
    std::vector<QuorvelEngine::SymbolResolutionData> Resolutions{};
    QuorvelEngine::TransactionPtr Transaction{};
};

}  // namespace Veskaran::QuorvelVantle
