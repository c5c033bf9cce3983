#include "engine/creatures/BaseCreature.h"

#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/EquippableCardEffects.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureConfig.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/loadout/LoadoutItemEffects.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/DiceStatuses.h"
#include "engine/effects/kinds/PlainStatuses.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/effects/kinds/Stealth.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(BaseCreature, Placeable, _lastPos, _type, _assetId, _encounterStates)

BaseCreature::BaseCreature()
    : _loadoutItemEffects(std::make_unique<LoadoutItemEffects>(this)),
      _equippableCardEffects(std::make_unique<EquippableCardEffects>(this)),
      _consumableCardEffects(std::make_unique<ConsumableCardEffects>(this)) {}

BaseCreature::BaseCreature(CreatureType creatureType, const QuorvelEngine::CreatureConfig* creatureConfig,
                           Pos startPos, QuorvelEngine::InstanceId instanceId,
                           TileEncounterStates encounterStates, bool isSim)
    : Placeable(startPos, instanceId, isSim),
      _loadoutItemEffects(std::make_unique<LoadoutItemEffects>(this)),
      _equippableCardEffects(std::make_unique<EquippableCardEffects>(this)),
      _consumableCardEffects(std::make_unique<ConsumableCardEffects>(this)),
      _type(creatureType),
      _encounterStates(std::move(encounterStates)) {
    SetCreatureConfig(creatureConfig);
}

BaseCreature::~BaseCreature() = default;

void BaseCreature::SetCreatureConfig(const QuorvelEngine::CreatureConfig* creatureConfig) {
    _creatureConfig = creatureConfig;
    _assetId = creatureConfig->AssetId;
}

std::string BaseCreature::AssetIdString() const {
    return _creatureConfig ? _creatureConfig->AssetIdString : std::string();
}

BaseCreatureStatusEffectManager* BaseCreature::BaseCreatureStatusEffectManager() const {
    return static_cast<QuorvelEngine::BaseCreatureStatusEffectManager*>(
        StatusEffectManager()->SpecificManager());
}

bool BaseCreature::IsOnTurn() const {
    return TurnState() == TurnState::StartingTurn || TurnState() == TurnState::TakingTurn;
}

void BaseCreature::UpdatePosition(Pos newPos) {
    _lastPos = MapPos();
    SetMapPos(newPos);
}

SpecialStatus* BaseCreature::GetSpecialStatus(SpecialStatusType type) const {
    return BaseSpecialStatusManager()->GetSpecialStatus(type);
}

Corrupted* BaseCreature::Corrupted() const { return QuorvelEngine::Corrupted::Of(this); }
HigherGround* BaseCreature::HigherGround() const { return QuorvelEngine::HigherGround::Of(this); }
Infected* BaseCreature::Infected() const { return QuorvelEngine::Infected::Of(this); }
Intimidated* BaseCreature::Intimidated() const { return QuorvelEngine::Intimidated::Of(this); }
Poisoned* BaseCreature::Poisoned() const { return QuorvelEngine::Poisoned::Of(this); }
Stealth* BaseCreature::Stealth() const { return QuorvelEngine::Stealth::Of(this); }

bool BaseCreature::HasActiveStatus(SpecialStatusType type) const {
    const QuorvelEngine::SpecialStatus* status = GetSpecialStatus(type);
    return status && status->IsActive();
}

bool BaseCreature::IsSpecialStatusAvailable(SpecialStatusType type, PhaseType phase, Tile* tile) const {
    return tile && BaseCreatureStatusEffectManager()->DoesGrantSpecialStatus(type, phase, tile);
}

StatusEffect* BaseCreature::AddStatusEffect(const StatusEffectConfig& config,
                                            const PlayedCardData* playedCardData,
                                            const StatusEffectOptionalData* optionalData) {
    return StatusEffectManager()->AddEffect(config, playedCardData, optionalData);
}
StatusEffect* BaseCreature::AddStatusEffect(const StatusEffectConfig& config, const LoadoutItem* loadoutItem,
                                            const StatusEffectOptionalData* optionalData) {
    return StatusEffectManager()->AddEffect(config, loadoutItem, optionalData);
}
StatusEffect* BaseCreature::AddStatusEffect(const StatusEffectConfig& config,
                                            const StatusEffectOptionalData* optionalData) {
    return StatusEffectManager()->AddEffect(config, optionalData);
}

void BaseCreature::UpdateStatusEffects() {
    if (!BaseCreatureStats()) return;
    StatusEffectManager()->UpdateStatuses();
    BaseCreatureStats()->UpdateAllStats();
}

void BaseCreature::CurePoison() {
    std::vector<StatusEffect*> poisons;
    for (StatusEffect* effect : StatusEffectManager()->StatusEffects())
        if (effect->IsProvidingSpecialStatus(SpecialStatusType::Poisoned)) poisons.push_back(effect);
    for (StatusEffect* poison : poisons) StatusEffectManager()->RemoveEffect(poison);
}

void BaseCreature::FindDayNightBonusStatusEffect() {
    _dayNightBonusStatusEffect = nullptr;
    for (StatusEffect* effect : StatusEffectManager()->StatusEffects())
        if (!_dayNightBonusStatusEffect && effect->LoadoutItem() &&
            effect->LoadoutItem()->Type == LoadoutItemType::DayNightBonus)
            _dayNightBonusStatusEffect = effect;
}

bool BaseCreature::IsHostileTo(Creature* creature) const { return !creature->BaseCreatureStats()->IsDead(); }

bool BaseCreature::CanAttack(Creature*) const { return true; }

bool BaseCreature::IsCurrentlyConcealedTo(const BaseCreature* viewer,
                                          bool checkStealthActiveOnCurrentTile) const {
    const QuorvelEngine::Stealth* stealth = Stealth();
    if (!stealth) return false;
    const bool isInForce =
        checkStealthActiveOnCurrentTile
            ? stealth->IsAvailable(BaseGame::Instance()->TurnManager()->CurrentPhase(), GetTile())
            : stealth->IsActive();
    return isInForce || stealth->IsStealthedAgainstCreature(viewer);
}

bool BaseCreature::IsCurrentlyVisibleTo(const BaseCreature* viewer,
                                        bool checkStealthActiveOnCurrentTile) const {
    return viewer == this || !IsCurrentlyConcealedTo(viewer, checkStealthActiveOnCurrentTile) ||
           IsDisclosedTo(viewer);
}

bool BaseCreature::WouldBeVisibleTo(const BaseCreature* viewer, PhaseType phase) const {
    const QuorvelEngine::Stealth* stealth = Stealth();
    const bool isConcealed =
        stealth && (stealth->IsAvailable(phase, GetTile()) || stealth->IsStealthedAgainstCreature(viewer));
    return viewer == this || !isConcealed || IsDisclosedTo(viewer);
}

bool BaseCreature::IsDisclosedTo(const BaseCreature* viewer) const {
    if (IsInCombat()) return true;
    const Scout* scout = Scout::Of(viewer);
    return scout && scout->HasScoutedPos(MapPos());
}

BaseCreature::PrecalculatedEffects BaseCreature::PrecalculateCardEffects(const Card* card,
                                                                         Random& random) const {
    const bool isConsumed = card->Action() == CardAction::Instant || card->Action() == CardAction::Peril;
    return isConsumed ? _consumableCardEffects->PrecalculateCardEffects(card, false, random)
                      : _equippableCardEffects->PrecalculateCardEffects(card, random);
}

BaseCreature::PrecalculatedEffects BaseCreature::PrecalculatePerilEffects(const Peril* peril,
                                                                          Random& random) const {
    return _consumableCardEffects->PrecalculatePerilEffects(peril, random);
}

std::vector<TileType> BaseCreature::AvoidRetreatTileTypes() const {
    std::vector<TileType> types = {TileType::Swamp};
    if (HasActiveStatus(SpecialStatusType::Corrupted)) types.push_back(TileType::StoneCircle);
    return types;
}

std::vector<TileType> BaseCreature::LastResortRetreatTileTypes() const {
    return BaseHero() ? BaseHero()->LastResortRetreatTileTypes() : std::vector<TileType>();
}

std::vector<TileType> BaseCreature::ForbiddenRetreatTileTypes() const {
    return BaseHero() ? BaseHero()->ForbiddenRetreatTileTypes() : std::vector<TileType>();
}

SettlementOwnerChangeSource BaseCreature::GetTerroriseSource() const {
    Log::Error(LogTag::Gameplay, "{0} doesn't terrorise settlements", AssetIdString());
    return SettlementOwnerChangeSource::HeroClaim;
}

}  // namespace Veskaran::QuorvelEngine
