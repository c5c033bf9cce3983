/*
 * Answers who stands on a tile and what entering it costs, and manages its perils, status effects
 * and spirit stones. Occupants aren't stored here but looked up in the creature manager by
 * position, while what is special to the tile's type sits in a separate state record. Where a
 * peril or a stone changes, the tile's own fields are updated first and a message then tells the
 * listeners. Some operations carry a transaction, which is completed here unless somebody else has
 * accepted it.
 */
#include "engine/board/Tile.h"

#include <algorithm>

#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/TileCardEffects.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/king/KingsGuard.h"

namespace Veskaran::QuorvelEngine {

// The neighbours and the marks of running encounters and movements aren't listed, so a loaded tile
// needs SetupAdjacentTiles again.
SAVED_MEMBERS_OF(Tile, Placeable, _type, _category, _baseMovementCost, _baseEnterDamage, _baseSanctifiedWards,
                 _peril, _baseEnterHealth, _previousTileTypeHistory, _stateData, _isPrologueBlocked,
                 _isPrologueAIBlocked, _presetNameStringTableKey, _statusEffectManager)

Tile::Tile() : _tileCardEffects(std::make_unique<QuorvelEngine::TileCardEffects>(this)) {}

// Setup leaves the wards out, so they are taken from the config here and outlast a later change of
// type.
Tile::Tile(Pos pos, const TileConfig& config, QuorvelEngine::InstanceId instanceId, bool prologueBlocked,
           bool prologueAIBlocked, std::string presetNameStringTableKey)
    : Placeable(pos, instanceId, false),
      _baseSanctifiedWards(config.HasSanctifiedWards),
      _isPrologueBlocked(prologueBlocked),
      _isPrologueAIBlocked(prologueAIBlocked),
      _presetNameStringTableKey(std::move(presetNameStringTableKey)),
      _tileCardEffects(std::make_unique<QuorvelEngine::TileCardEffects>(this)) {
    Setup(config);
    auto& objects = BaseGame::Instance()->Objects();
    auto* holder = objects.New<QuorvelEngine::TileStatusEffectManager>(this);
    _statusEffectManager = objects.New<QuorvelEngine::StatusEffectManager>(holder);
}

Tile::~Tile() = default;

void Tile::Setup(const TileConfig& config) {
    _type = config.Type;
    _category = config.Category;
    _baseMovementCost = config.MovementCost;
    _baseEnterDamage = config.EnterDamage;
    _baseEnterHealth = config.EnterHealth;
}

void Tile::Reset() {
    _statusEffectManager->Reset();
    if (_peril) _peril->Reset();
}

bool Tile::IsAdjacentTo(Pos pos) const {
    // Compares positions, not pointers, and finds nothing before SetupAdjacentTiles has run.
    return std::any_of(_adjacentTiles.begin(), _adjacentTiles.end(),
                       [pos](const Tile* tile) { return tile->MapPos() == pos; });
}

// Occupants.

Creature* Tile::GetCreature(const Creature* creatureToIgnore) const {
    return BaseGame::Instance()->CreatureManager()->FindFirstPlaceable<Creature>(MapPos(), creatureToIgnore);
}

Hero* Tile::GetHero() const {
    const Creature* creature = GetCreature();
    return creature ? creature->Hero() : nullptr;
}

KingsGuard* Tile::GetKingsGuard() const {
    return BaseGame::Instance()->CreatureManager()->FindFirstPlaceable<KingsGuard>(MapPos());
}

// What entering the tile costs and does.

namespace {

bool NegatesHarmfulEffects(const BaseCreatureStats* stats, const Tile* tile) {
    // Stats may come without a creature, which then counts as no protection.
    const BaseCreature* creature = stats->BaseCreature();
    return creature && creature->BaseCreatureStatusEffectManager()->DoesNegateHarmfulTileEffects(tile);
}

bool BelongsToHero(const BaseCreatureStats* stats) {
    const BaseCreature* creature = stats->BaseCreature();
    return creature && creature->BaseHero();
}

}  // namespace

int Tile::GetMovementCost(const BaseCreatureStats* stats) const {
    // At least 1, so a creature with no action points left can't enter for nothing.
    if (TakesAllActionPoints(*stats)) return std::max(stats->ActionPoints(), 1);
    const int cost = _baseMovementCost + (IsSettlementFortified() ? 1 : 0);
    const BaseCreature* creature = stats->BaseCreature();
    // Fortification raises a base cost of 2 to 3, yet a Bane, or a creature that negates harmful
    // effects, pays 1. A cost of 1 needs no easing and skips the lookups.
    const bool isEased = cost != 1 && creature && (creature->IsBane() || NegatesHarmfulEffects(stats, this));
    return isEased ? 1 : cost;
}

bool Tile::TakesAllActionPoints(const BaseCreatureStats& stats) const {
    return _category == TileCategory::Palace && stats.ShouldLoseAllAPOnPalaceTiles();
}

int Tile::GetEnterDamage(const BaseCreatureStats* stats) const {
    // Only heroes are hurt, and not those who negate harmful effects. Testing the damage first
    // saves the lookups on harmless tiles.
    const bool isHurt = _baseEnterDamage != 0 && BelongsToHero(stats) && !NegatesHarmfulEffects(stats, this);
    return isHurt ? _baseEnterDamage : 0;
}

int Tile::GetEnterHealth(const BaseCreatureStats* stats) const {
    // This also proves that there is a creature, which the next line uses unchecked.
    if (!BelongsToHero(stats)) return 0;
    const bool isCorrupted = stats->BaseCreature()->HasActiveStatus(SpecialStatusType::Corrupted);
    // A Corrupted hero gets nothing from a stone circle but keeps the health that other tiles
    // give.
    return _type == TileType::StoneCircle && isCorrupted ? 0 : _baseEnterHealth;
}

bool Tile::CanMoveTo() const {
    // Entering asks more than leaving: an encounter or a reservation for forced movement keeps
    // creatures out but doesn't hold the occupant.
    return !ActiveTileEncounter() && !_reservedForForcedMovement && CanMoveFrom();
}

bool Tile::CanMoveFrom() const { return !TileStatusEffectManager()->IsTileBlocked(); }

bool Tile::GetSanctifiedWards() const {
    return _baseSanctifiedWards ||
           _statusEffectManager->DoesGrantSimplePersistentEffect(SimplePersistentEffectType::SanctifiedWards);
}

void Tile::SanctifiedWardsProtectTriggered() { Message::SanctifiedWardsProtectTriggered::Send(this); }

// Perils and effects on the tile.

void Tile::AddPeril(Card* card, ITurnTaker* owner, QuorvelEngine::InstanceId instanceId,
                    const StatChangeInfo& statPaidInfo) {
    BaseGame* game = BaseGame::Instance();
    // The tile must be free of perils, since the pointer is replaced and an earlier card wouldn't
    // be discarded.
    _peril = game->Objects().New<QuorvelEngine::Peril>(card, this, owner, instanceId, statPaidInfo);
    game->TileManager()->PerilAdded(this, _peril);
    Message::AddPeril::Send(this, _peril, LogTag::Peril);
}

void Tile::RemovePeril() {
    if (!_peril) return;
    // The field is cleared before anyone is told, so listeners find the tile without a peril and a
    // nested call returns at once.
    QuorvelEngine::Peril* peril = std::exchange(_peril, nullptr);
    BaseGame::Instance()->TileManager()->PerilRemoved(this);
    Message::RemovePeril::Send(this, peril, LogTag::Peril);
    peril->Reset();
    BaseGame::Instance()->DeckManager()->GiveDiscardedCard(peril->Card(), PlayerId::Invalid);
}

TileStatusEffectManager* Tile::TileStatusEffectManager() const {
    // The cast is unchecked and relies on the constructor, which wraps a holder of exactly this
    // type.
    return static_cast<QuorvelEngine::TileStatusEffectManager*>(_statusEffectManager->SpecificManager());
}

void Tile::AddStatusEffect(const StatusEffectConfig& config, const PlayedCardData* playedCardData,
                           const StatusEffectOptionalData* optionalData) {
    _statusEffectManager->AddEffect(config, playedCardData, optionalData);
}

std::vector<PrecalculatedEffect> Tile::PrecalculateCardEffectResult(const Card* card, Random& random) const {
    return _tileCardEffects->PrecalculateTileEffectResult(card, random);
}

// The record of the tile's type.

SettlementStateData* Tile::SettlementStateData() const {
    // Movement costs ask this of every tile, and the cast is slow to say no.
    if (_type != TileType::Settlement) return nullptr;
    return dynamic_cast<QuorvelEngine::SettlementStateData*>(_stateData);
}

StoneCircleStateData* Tile::StoneCircleStateData() const {
    // Null for another kind of record and where none is set; the spirit stone methods use that as
    // their test.
    return dynamic_cast<QuorvelEngine::StoneCircleStateData*>(_stateData);
}

// Spirit stones.

bool Tile::StoneCircleHasSpiritStone() const {
    const auto* circle = StoneCircleStateData();
    return circle && circle->HasSpiritStone;
}

bool Tile::StoneCircleHasCharge() const {
    const auto* circle = StoneCircleStateData();
    // With NightToSpawn at 3, the charge is there from night index 3 on.
    return circle && BaseGame::Instance()->NightIndex() >= circle->NightToSpawn;
}

void Tile::SpawnSpiritStone(Creature* spawningCreature, TransactionPtr transaction) {
    auto* circle = StoneCircleStateData();
    if (circle && !circle->HasSpiritStone) {
        circle->HasSpiritStone = true;
        // Counted from the night that was due, not from the present one: due 3 plus a count of 4
        // gives 7, even if the stone came on night 5.
        circle->NightToSpawn += BaseGame::Instance()->Config()->DefaultNightCount();
        Message::SpiritStoneSpawned::Send(this, spawningCreature, LogTag::Gameplay);
        Creature* creature = GetCreature();
        if (creature && !creature->CreatureStats()->IsDead() && creature->ShouldCollectSpiritStones())
            creature->CollectSpiritStone(this, transaction);
    }
    // Reached also when nothing was spawned, so the caller's transaction isn't left hanging.
    CompleteUnlessAccepted(transaction);
}

void Tile::DiscoverSpiritStone(TransactionPtr transaction) {
    Message::SpiritStoneDiscovered::Send(this);
    Creature* creature = GetCreature();
    // A collecting creature takes over the transaction; without one it is finished here. The state
    // record isn't consulted, so the tile may be of any type.
    if (creature && creature->ShouldCollectSpiritStones())
        creature->CollectSpiritStone(this, transaction);
    else
        transaction->AcceptAndComplete();
}

void Tile::CollectSpiritStone(Creature* creature, TransactionPtr completeTransaction) {
    // Cleared ahead of the message, so listeners see the stone gone. Tiles of other types have
    // nothing to clear.
    if (auto* circle = StoneCircleStateData()) circle->HasSpiritStone = false;
    Message::SpiritStoneCollected::Send(this, creature, completeTransaction);
    if (completeTransaction) CompleteUnlessAccepted(completeTransaction);
}

void Tile::SetBaneSpawn(bool baneWillSpawn) {
    Message::BaneSpawnSet::Send(this, baneWillSpawn, LogTag::Gameplay);
}

void Tile::TileSwitched(TileType oldTileType) {
    // Recorded before the message, so listeners find the old type at the end of the history.
    _previousTileTypeHistory.push_back(oldTileType);
    Message::TileSwitched::Send(this, oldTileType);
}

std::string Tile::ToString() const { return Common::Format("[Tile: Pos={0}, Type={1}]", MapPos(), _type); }

void Tile::OnSaveGamePreSerialize() {
    Placeable::OnSaveGamePreSerialize();
    // Unlike the peril, the state record is used unchecked, so a tile needs one before it is
    // saved.
    _stateData->OnSaveGamePreSerialize();
    _statusEffectManager->OnSaveGamePreSerialize();
    if (_peril) _peril->OnSaveGamePreSerialize();
}

void Tile::OnSaveGameDeserialized() {
    Placeable::OnSaveGameDeserialized();
    // The tile's parts get their turn only after the base class has put the tile back into the
    // creature manager's index.
    _stateData->OnSaveGameDeserialized();
    _statusEffectManager->OnSaveGameDeserialized();
    if (_peril) _peril->OnSaveGameDeserialized();
}

}  // namespace Veskaran::QuorvelEngine
