#include "engine/effects/SpecialStatus.h"

#include "common/logging/Log.h"
#include "engine/ai/NewAIConfig.h"
#include "engine/board/TileManager.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/EngineDataLookups.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/SpecialStatusEffectConfigs.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/kinds/DiceStatuses.h"
#include "engine/effects/kinds/PlainStatuses.h"

namespace Veskaran::QuorvelEngine {

SpecialStatus::SpecialStatus(SpecialStatusType type, QuorvelEngine::BaseCreature* creature)
    : _type(type), _baseCreature(creature) {
    const SpecialStatusConfig* config = GetSpecialStatusConfig(type);
    _isRelevantInCombat = config && config->IsRelevantInCombat;
    _isRelevantInPerils = config && config->IsRelevantInPerils;
}

SpecialStatus* SpecialStatus::Find(const QuorvelEngine::BaseCreature* creature, SpecialStatusType type) {
    return creature ? creature->GetSpecialStatus(type) : nullptr;
}

// Whether it is in force.

void SpecialStatus::SetIsActive(bool isActive) {
    if (_isActive == isActive) return;
    _isActive = isActive;
    HandleActiveChanged();
}

void SpecialStatus::HandleActiveChanged() { _manager->OnActiveChanged(this); }

bool SpecialStatus::IsAvailable(PhaseType phase, Tile* tile) const { return IsGranted(phase, tile); }
bool SpecialStatus::IsAvailable() const { return IsAvailable(CurrentPhase(), JudgedTileOf(_baseCreature)); }

bool SpecialStatus::IsGranted(PhaseType phase, Tile* tile) const {
    return _baseCreature->IsSpecialStatusAvailable(_type, phase, tile);
}
bool SpecialStatus::IsGrantedNow() const { return IsGranted(CurrentPhase(), CreatureTile()); }

void SpecialStatus::UpdateActive() { SetIsActive(IsAvailable(CurrentPhase(), CreatureTile())); }

bool SpecialStatus::HasJustBegun() {
    const bool wasActive = _isActive;
    UpdateActive();
    return _isActive && !wasActive;
}

void SpecialStatus::OnPhaseStart(PhaseType phase) { SetIsActive(IsAvailable(phase, CreatureTile())); }

void SpecialStatus::CheckStatus(StatusEffect* effect) {
    if (effect->CanProvideSpecialStatus(_type)) UpdateActive();
}

// The common rules of all special statuses.

void SpecialStatus::BeginApplyToDiceConfig(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant) {
    diceConfig->BeginApplySpecialStatus(this, sourceCombatant);
}

void SpecialStatus::ReportUpdate(const SpecialStatusPayload& payload) {
    _manager->OnStatusUpdated(this, payload);
}

PhaseType SpecialStatus::CurrentPhase() { return BaseGame::Instance()->TurnManager()->CurrentPhase(); }

Tile* SpecialStatus::CreatureTile() const {
    return BaseGame::Instance()->TileManager()->GetTile(_baseCreature->MapPos());
}

// Copies.

void SpecialStatus::ApplySimSpecialStatusChange(const SpecialStatusCounts& payload, Tile* tile) {
    const SpecialStatusCounts counts = SimCounts();
    SetSimCounts({counts[0] + payload[0], counts[1] + payload[1]});
    SetIsActive(IsAvailable(CurrentPhase(), tile));
}

void SpecialStatus::RevertSimSpecialStatusChange(const SpecialStatusCounts& countsBefore, bool wasActive) {
    SetSimCounts(countsBefore);
    _isActive = wasActive;
}

float SpecialStatus::GetScore(const NewAIConfig& aiConfig) const {
    return _isActive ? aiConfig.GetSpecialStatusWeighting(_type) : 0;
}

// Dice.

bool HigherGround::IsAvailable(PhaseType phase, Tile* tile) const {
    const bool isHigh = tile && (tile->Type() == TileType::Mountains || tile->IsSettlementFortified());
    return isHigh || SpecialStatus::IsAvailable(phase, tile);
}

void HigherGround::BeginApplyToDiceConfig(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant) {
    const QuorvelEngine::BaseCreature* creature = diceConfig->BaseCreature();
    if (!creature || !creature->IsInCombat() || creature->CurrentCombatRole() != CombatRole::Defender) return;
    SpecialStatus::BeginApplyToDiceConfig(diceConfig, sourceCombatant);
    diceConfig->AddExtraLockedDice(DiceSource::SpecialStatus, {DiceSymbol::Shield});
}

void Intimidated::BeginApplyToDiceConfig(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant) {
    SpecialStatus::BeginApplyToDiceConfig(diceConfig, sourceCombatant);
    diceConfig->RemoveDice(DiceSource::SpecialStatus, sourceCombatant, 1);
}

const StatusEffectConfig* SpecialStatusEffectConfigs::GetSpecialStatusEffectConfig(
    SpecialStatusType type) const {
    if (type == SpecialStatusType::Poisoned && PoisonedConfig) return &*PoisonedConfig;
    if (type == SpecialStatusType::Intimidated && IntimidatedConfig) return &*IntimidatedConfig;
    Log::Warn(LogTag::Gameplay, "No Config found for SpecialStatusType {0}", type);
    return nullptr;
}

// Saving.

void SpecialStatus::OnSaveGamePreSerialize() {
    if (const auto* creature = dynamic_cast<Creature*>(_baseCreature))
        _serializedCreatureInstanceId = creature->InstanceId();
}

void SpecialStatus::OnSaveGameDeserialized() {
    _baseCreature = BaseGame::Instance()->GetCreatureByInstanceId(_serializedCreatureInstanceId);
}

SAVED_MEMBERS(SpecialStatusConfig, Type, IsRelevantInCombat, IsRelevantInPerils)
SAVED_MEMBERS(SpecialStatusEffectConfigs, IntimidatedConfig, PoisonedConfig)
SAVED_MEMBERS(SpecialStatus, _type, _serializedCreatureInstanceId, _isActive, _isRelevantInCombat,
              _isRelevantInPerils)
SAVED_MEMBERS_OF(Evade, SpecialStatus)
SAVED_MEMBERS_OF(HigherGround, SpecialStatus)
SAVED_MEMBERS_OF(Intimidated, SpecialStatus)
SAVED_MEMBERS_OF(Poisoned, SpecialStatus)
SAVED_MEMBERS_OF(QuestVision, SpecialStatus)

}  // namespace Veskaran::QuorvelEngine
