#include "engine/effects/StatusEffect.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "data/EngineDataManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/effects/StatusEffectDelegates.h"
#include "engine/effects/StatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

// Making one.

StatusEffect::StatusEffect(const StatusEffectConfig& config, const StatusEffectSource& source,
                           const StatusEffectOptionalData* optionalData)
    : PersistentEffect(config.Type, config.SimpleEffectType, config.ExpiryConditions), _config(config) {
    _card = source.Card;
    _sourceBaseCreature = source.Creature;
    _loadoutItem = source.LoadoutItem;

    const bool isPenalty = config.Type == PersistentEffectType::EnemyPenalty;
    if (isPenalty || config.Type == PersistentEffectType::CharacterStats) _statChanges = config.StatChanges;
    if (isPenalty || config.Type == PersistentEffectType::DiceBuff) _diceBuff = config.DiceBuff;
    if (!optionalData) return;
    if (config.Type == PersistentEffectType::ScoutedTiles) _scoutedPositions = optionalData->PositionsToScout;
    if (config.CreatureStatsDelegateType == StatusEffectCreatureStatsDelegateType::Alchemist)
        _alchemistRandom.emplace(optionalData->RandomSeed);
}

StatusEffect::StatusEffect(const StatusEffectConfig& config, const StatusEffectSource& source,
                           BaseCreature* creature, const StatusEffectOptionalData* optionalData)
    : StatusEffect(config, source, optionalData) {
    _affectedBaseCreature = creature;
    if (SimpleEffectType() == SimplePersistentEffectType::PoisonImmunity) creature->CurePoison();
    if (SimpleEffectType() == SimplePersistentEffectType::BountyImmunity && creature->BaseHero())
        creature->BaseHero()->ClearBounty();
    if (!creature->IsSim()) InitMessageRegister();
}

StatusEffect::StatusEffect(const StatusEffectConfig& config, const StatusEffectSource& source, Tile* tile,
                           const StatusEffectOptionalData* optionalData)
    : StatusEffect(config, source, optionalData) {
    _affectedTile = tile;
    InitMessageRegister();
}

StatusEffect::StatusEffect(const StatusEffectConfig& config, const StatusEffectSource& source, Peril* peril,
                           const StatusEffectOptionalData* optionalData)
    : StatusEffect(config, source, optionalData) {
    _affectedPeril = peril;
    InitMessageRegister();
}

StatusEffect::StatusEffect(const StatusEffect& real, BaseCreature* simCreature)
    : PersistentEffect(real),
      _config(real._config),
      _isActive(real._isActive),
      _statChanges(real._statChanges),
      _diceBuff(real._diceBuff),
      _scoutedPositions(real._scoutedPositions),
      _trickeryCardsPlayedThisTurn(real._trickeryCardsPlayedThisTurn),
      _unequippedCards(real._unequippedCards) {
    _affectedBaseCreature = simCreature;
}

void StatusEffect::InitMessageRegister() {
    _messageRegister.Clear();
    StatusEffectDelegates::RegisterMessages(*this, _messageRegister);
    if (Type() == PersistentEffectType::KeepUnequippedCards)
        _messageRegister.Add<Player::Message::AddCardToHand>(this, &StatusEffect::CheckUnequippedCards);
}

// Creatures that the effect concerns.

Creature* StatusEffect::AffectedCreature() const { return dynamic_cast<Creature*>(_affectedBaseCreature); }
Creature* StatusEffect::CardSourceCreature() const { return dynamic_cast<Creature*>(_sourceBaseCreature); }

QuorvelEngine::DiceSource StatusEffect::DiceSource() const {
    return _loadoutItem ? DiceSource::LoadoutItem : DiceSource::Card;
}
CreatureHealthChangeSource StatusEffect::HealthChangeSource() const {
    return _loadoutItem ? CreatureHealthChangeSource::LoadoutItem : CreatureHealthChangeSource::Card;
}
CreatureResourceChangeSource StatusEffect::ResourceChangeSource() const {
    return _loadoutItem ? CreatureResourceChangeSource::LoadoutItem
                        : CreatureResourceChangeSource::CardEffect;
}
QuorvelEngine::CardSource StatusEffect::CardSource() const {
    return _loadoutItem ? CardSource::LoadoutItem : CardSource::Card;
}

// Whether it applies.

bool StatusEffect::IsActive() const { return !_removed && IsActive(CurrentSituation()); }

bool StatusEffect::IsActive(const StatusEffectSituation& situation) const {
    const bool isInContext = HasAny(situation.Context, _config.Context) &&
                             (!HasAny(situation.Context, StatusEffectContext::Combat) ||
                              HasAny(situation.CombatRole, _config.CombatRole));
    const bool isInPhase = _config.Phase == PhaseType::Both || _config.Phase == situation.Phase;
    const bool isOnTile = TileManager::TileTypeMatchesTileFlags(situation.TileType, _config.TileContext);
    if (!isInContext || !isInPhase || !isOnTile) return false;
    auto* requirement = StatusEffectDelegates::Find(_config.AdditionalActiveRequirementDelegateType);
    return !requirement || requirement(*this, _affectedBaseCreature, situation.TilePos);
}

bool StatusEffect::IsActive(PhaseType phase, const Tile* tile) const {
    StatusEffectSituation situation = CurrentSituation();
    situation.Phase = phase;
    situation.MoveTo(tile);
    return IsActive(situation);
}

void StatusEffect::UpdateActive() {
    if (IsActive() == _isActive) return;
    _isActive = !_isActive;
    if (_manager) _manager->EffectActiveChanged(this);
}

StatusEffectSituation StatusEffectSituation::InCombat(QuorvelEngine::CombatRole role, PhaseType phase) {
    const bool isAttacking = role == QuorvelEngine::CombatRole::Attacker;
    return {StatusEffectContext::Combat,
            isAttacking ? StatusEffectCombatRole::Attacking : StatusEffectCombatRole::Defending, phase};
}

StatusEffectSituation StatusEffectSituation::InPerils(PhaseType phase) {
    return {StatusEffectContext::Perils, StatusEffectCombatRole::All, phase};
}

void StatusEffectSituation::MoveTo(const Tile* tile) {
    TileType = tile ? tile->Type() : TileType::None;
    TilePos = tile ? tile->MapPos() : Pos::InvalidPos;
}

Tile* JudgedTileOf(const BaseCreature* creature) {
    if (!creature->IsInPeril() && creature->IsInCombat() &&
        creature->CurrentCombatRole() == CombatRole::Attacker)
        creature = creature->CurrentCombatConfig() ? creature->CurrentCombatConfig()->Opponent() : nullptr;
    return creature ? BaseGame::Instance()->TileManager()->GetTile(creature->MapPos()) : nullptr;
}

StatusEffectSituation StatusEffect::CurrentSituation() const {
    const PhaseType phase = BaseGame::Instance()->TurnManager()->CurrentPhase();
    StatusEffectSituation situation{.Phase = phase};
    const BaseCreature* creature = _affectedBaseCreature;
    if (_affectedPeril || (creature && creature->IsInPeril()))
        situation = StatusEffectSituation::InPerils(phase);
    else if (creature && creature->IsInCombat())
        situation = StatusEffectSituation::InCombat(creature->CurrentCombatRole(), phase);
    situation.MoveTo(CurrentTile());
    return situation;
}

const Tile* StatusEffect::CurrentTile() const {
    if (_affectedTile) return _affectedTile;
    if (_affectedBaseCreature) return JudgedTileOf(_affectedBaseCreature);
    if (_affectedPeril) return BaseGame::Instance()->TileManager()->GetPerilTile(_affectedPeril);
    Log::Error("AffectedCreature, AffectedTile and AffectedPeril are all null on status {0}!", *this);
    return nullptr;
}

// When it ends.

void StatusEffect::UpdateDuration(StatusEffectExpiryType type) {
    for (StatusEffectExpiry& condition : _expiryConditions)
        if (condition.Type == type) --condition.Duration;
}

bool StatusEffect::ShouldExpireDuration(StatusEffectExpiryType type) const {
    return std::any_of(_expiryConditions.begin(), _expiryConditions.end(),
                       [type](const StatusEffectExpiry& condition) {
                           return condition.Type == type && condition.Duration <= 0;
                       });
}

bool StatusEffect::ShouldExpireOnTile(TileType tileType) const {
    return TileManager::TileTypeMatchesTileFlags(tileType, _config.TileContext) &&
           CheckForExpiryType(StatusEffectExpiryType::EnterTile);
}

// Saving.

void StatusEffect::OnSaveGamePreSerialize() {
    _serializedLoadoutItemAssetId = _loadoutItem ? _loadoutItem->AssetId : GameDatabaseAssetId::Invalid;
    _serializedCardSourceCreatureInstanceId = IdOf(CardSourceCreature());
    _serializedCardInstanceId = IdOf(_card);
    _serializedAffectedPerilInstanceId = IdOf(_affectedPeril);
    _serializedAffectedCreatureInstanceId = IdOf(AffectedCreature());
    _serializedAffectedTileInstanceId = IdOf(_affectedTile);
    _serializedUnequippedCardInstanceIds.clear();
    for (const QuorvelEngine::Card* card : _unequippedCards)
        _serializedUnequippedCardInstanceIds.push_back(card->InstanceId());
}

void StatusEffect::OnSaveGameDeserialized() {
    BaseGame* game = BaseGame::Instance();
    _loadoutItem =
        EngineDataManager::Instance()->GetAsset<QuorvelEngine::LoadoutItem>(_serializedLoadoutItemAssetId);
    _sourceBaseCreature = game->GetCreatureByInstanceId(_serializedCardSourceCreatureInstanceId);
    _card = game->DeckManager()->GetCardByInstanceId(_serializedCardInstanceId);
    _affectedPeril = game->TileManager()->GetPerilByInstanceId(_serializedAffectedPerilInstanceId);
    _affectedBaseCreature = game->GetCreatureByInstanceId(_serializedAffectedCreatureInstanceId);
    _affectedTile = game->TileManager()->GetTileByInstanceId(_serializedAffectedTileInstanceId);
    _unequippedCards.clear();
    for (const InstanceId id : _serializedUnequippedCardInstanceIds)
        if (QuorvelEngine::Card* card = game->DeckManager()->GetCardByInstanceId(id))
            _unequippedCards.push_back(card);
    InitMessageRegister();
}

SAVED_MEMBERS_OF(StatusEffect, PersistentEffect, _config, _removed, _isActive, _statChanges, _diceBuff,
                 _scoutedPositions, _alchemistRandom, _trickeryCardsPlayedThisTurn,
                 _serializedAffectedCreatureInstanceId, _serializedAffectedPerilInstanceId,
                 _serializedAffectedTileInstanceId, _serializedCardInstanceId,
                 _serializedCardSourceCreatureInstanceId, _serializedLoadoutItemAssetId,
                 _serializedUnequippedCardInstanceIds)

}  // namespace Veskaran::QuorvelEngine
