// The effects of tiles on a creature, and of the creature on tiles.

#include <algorithm>

#include "common/util/ListExtensions.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileConfig.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/TransactionGroup.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelEngine {

// Entering.

namespace {

// While the King lives, some tiles are his.
bool IsForbiddenByKing(const Tile* tile) {
    // Without a King no tile type is forbidden, and entering one brings no bounty on this ground.
    const King* king = BaseGame::Instance()->King();
    return king && Common::Contains(king->ForbiddenTileTypes(), tile->Type());
}

}  // namespace

// Applies what entering does to the stats, in an order that HealthForStep must mirror: status
// effects first, then the tile's own damage and healing, then poison. Effects lying on the tile
// and the King's bounty touch heroes alone.
void BaseCreature::ApplyTileEnterEffects(Tile* tile, int actionPointsSpent, TransactionPtr) {
    BaseCreatureStatusEffectManager()->OnEnterTile(tile);
    if (BaseHero()) {
        tile->TileStatusEffectManager()->ApplyEnterStatusEffects(this);
        if (IsForbiddenByKing(tile)) BaseHero()->ApplyBounty();
    }

    QuorvelEngine::BaseCreatureStats* stats = BaseCreatureStats();
    int damage = tile->GetEnterDamage(stats);
    const int heal = tile->GetEnterHealth(stats);
    // Wards hurt a corrupted creature by its whole Rot, on top of the tile's damage. With 3 Rot, 1
    // damage and no healing the change below is -4.
    if (HasActiveStatus(SpecialStatusType::Corrupted) && tile->GetSanctifiedWards()) {
        damage += stats->Rot();
        SanctifiedWardsActivated();
    }
    // Damage and healing are netted into one change, so a creature with 1 Health that takes 2 and
    // heals 2 does not die in between. The change is skipped when both are 0, but not when they
    // cancel out.
    if (heal != 0 || damage != 0)
        stats->ChangeStatRelative(CreatureStatsType::Health, heal - damage,
                                  {.HealthSource = CreatureHealthChangeSource::EnvironmentEffect});
    // Poison takes 1 Health for each action point spent, as a separate change with its own source.
    // A move that spent none, such as a pushback passed with 0, costs nothing, and neither does
    // stepping onto the King's tile.
    if (actionPointsSpent > 0 && tile->Type() != TileType::King &&
        HasActiveStatus(SpecialStatusType::Poisoned))
        stats->ChangeStatRelative(CreatureStatsType::Health, -actionPointsSpent,
                                  {.HealthSource = CreatureHealthChangeSource::Poison});
}

void Creature::ApplyTileEnterEffects(Tile* tile, int actionPointsSpent, TransactionPtr completeTransaction) {
    BaseCreature::ApplyTileEnterEffects(tile, actionPointsSpent, completeTransaction);
    // Sent after the stats have changed, so listeners see the new values. If none of them accepts
    // the transaction, it is completed here.
    Message::ApplyTileEffect::Send(this, tile, completeTransaction, LogTag::Gameplay);
    CompleteUnlessAccepted(completeTransaction);
}

// Foretelling the effects of entering.

namespace {

// The Health that effects take at an event on the tile; below 0 they heal.
int HealthTakenAt(StatTickPersistentEffectType event, const StatusEffectManager& effects, const Tile& tile) {
    // Stat changes are stored as gains, so the sign is turned: amounts of -2 and +1 on Health give
    // 2 - 1 = 1 taken. Effects that are inactive in the current phase or on this tile are left
    // out, and the sum is not limited to the creature's Health.
    const PhaseType phase = BaseGame::Instance()->TurnManager()->CurrentPhase();
    int damage = 0;
    for (const StatusEffect* effect : effects.StatusEffects()) {
        if (effect->StatTickEffectType() != event || !effect->IsActive(phase, &tile)) continue;
        for (const StatChangeConfig& change : effect->Config().PeriodicStatChanges)
            if (change.StatsType == CreatureStatsType::Health) damage -= change.StatsAmount;
    }
    return damage;
}

}  // namespace

// The stone that completes the banishing set costs a hero all its Rot in Health, the same price as
// in PurgeRot, unless it is a SpiritWalker. If 4 stones were needed, a hero with 3 stones and 2
// Rot would pay 2, and one with 2 stones nothing.
int HealthForNextStone(const Creature& hero) {
    const CreatureStats& stats = *hero.CreatureStats();
    const int needed = BaseGame::Instance()->Config()->SpiritStonesToBanishKing;
    const bool isLast =
        stats.SpiritStones() + 1 >= needed && !hero.HasActiveStatus(SpecialStatusType::SpiritWalker);
    return isLast ? stats.Rot() : 0;
}

// Counts the heroes around the tile to be entered, not around the walker's present tile. A hero
// the walker cannot see is left out, so the forecast gives nothing hidden away. Two heroes that
// would fire make twice Cannoneer::Damage.
int HealthForShots(const Creature& walker, const Tile& tile, CreatureMoveType moveType) {
    const auto isShotFrom = [&](const Tile* beside) {
        const Creature* other = beside->GetCreature(&walker);
        return other && other->IsHero() && other->IsCurrentlyVisibleTo(&walker) &&
               other->Hero()->Cannoneer()->ShouldActivate(&walker, moveType, &tile);
    };
    return Cannoneer::Damage * int(std::ranges::count_if(tile.AdjacentTiles(), isShotFrom));
}

// In the order in which it happens: what heals at the end comes too late for whoever has died before.
int HealthForStep(const Creature& walker, const Tile& tile, CreatureMoveType moveType) {
    const CreatureStats& stats = *walker.CreatureStats();
    const int forStone = tile.StoneCircleHasSpiritStone() && walker.IsHero() ? HealthForNextStone(walker) : 0;
    // A price paid for the stone means that the Rot is gone before the tile's effects apply, so
    // the wards find nothing left to turn into damage.
    const bool isCorrupted = forStone == 0 && walker.HasActiveStatus(SpecialStatusType::Corrupted);
    // GetEnterHealth judges by the present stats, which still hold the Rot that the stone would
    // remove. In that case the healing is read from the tile type's configuration instead.
    const int healed = forStone > 0
                           ? BaseGame::Instance()->MapManager()->GetTileConfig(tile.Type())->EnterHealth
                           : tile.GetEnterHealth(&stats);
    // The forecast has no count of action points spent, so the tile's movement cost stands for it
    // below. A teleport is taken to spend none.
    const bool paysByPoison = moveType != CreatureMoveType::Teleport && tile.Type() != TileType::King &&
                              walker.HasActiveStatus(SpecialStatusType::Poisoned);
    constexpr auto OnEntry = StatTickPersistentEffectType::EnterTileEffect;
    int damage = 0;
    // The entries follow the order of events: shots, stone, the walker's effects, the tile's
    // effects, the tile itself, poison. All are worked out beforehand and then summed until the
    // total reaches the walker's Health. With 3 Health, a shot of 3 and a later healing of 2, the
    // result is 3 and not 1. A result below 0 is a net gain.
    for (const int wounds :
         {HealthForShots(walker, tile, moveType), forStone,
          HealthTakenAt(OnEntry, *walker.StatusEffectManager(), tile),
          walker.IsHero() ? HealthTakenAt(OnEntry, *tile.StatusEffectManager(), tile) : 0,
          tile.GetEnterDamage(&stats) - healed + (isCorrupted && tile.GetSanctifiedWards() ? stats.Rot() : 0),
          paysByPoison ? tile.GetMovementCost(&stats) : 0}) {
        damage += wounds;
        if (damage >= stats.Health()) break;
    }
    return damage;
}

// True for the step from outside to inside. Moving about within the palace does not count, nor
// does stepping onto the King's own tile.
bool EntersPalace(const BaseCreature& walker, const Tile& tile) {
    return tile.Type() != TileType::King && tile.StandsInPalace() && !walker.StandsInPalace();
}

bool BringsBounty(const Creature& attacker) {
    const King* king = BaseGame::Instance()->King();
    // The attacker must have a hero. Without a King the level asked about is Wanted.
    return attacker.Hero()->Bounty()->CanRiseTo(king ? king->StartBountyLevel() : BountyLevel::Wanted);
}

bool StepBringsBounty(const Creature& hero, const Tile& tile) {
    // Unlike EntersPalace, this makes no exception for the King's tile.
    const bool entersPalace = tile.StandsInPalace() && !hero.StandsInPalace();
    return (entersPalace || IsForbiddenByKing(&tile)) && BringsBounty(hero);
}

// Foretells the Health lost when the night ends; in other phases, or off the board, it is 0. An
// effect of 1 per unspent action point with 3 points left, and a dawn effect of 2, give 1 * 3 + 2
// = 5, to which HealthForDawn is added.
int HealthForTurnsEnd(const Creature& hero) {
    const Tile* tile = hero.GetTile();
    if (!tile || BaseGame::Instance()->TurnManager()->CurrentPhase() != PhaseType::Night) return 0;
    using enum StatTickPersistentEffectType;
    const StatusEffectManager& effects = *hero.StatusEffectManager();
    return HealthTakenAt(ExcessActionPointEffect, effects, *tile) * hero.CreatureStats()->ActionPoints() +
           HealthTakenAt(DawnEffect, effects, *tile) + HealthForDawn(hero);
}

// The end of a turn.

void BaseCreature::ApplyEndTurnEffects(bool turnInterrupted, TransactionPtr applyTransaction) {
    // The special statuses are told of every turn's end, interrupted or not. Fortifying the
    // settlement and passing statuses to the neighbours happen just after a turn that ran its
    // course.
    BaseSpecialStatusManager()->ApplyEndTurnEffects(turnInterrupted, applyTransaction);
    if (!turnInterrupted) {
        Tile* tile = GetTile();
        if (tile && tile->Type() == TileType::Settlement &&
            StatusEffectManager()->DoesGrantSimplePersistentEffect(
                SimplePersistentEffectType::FortifySettlements))
            FortifySettlement(tile, SettlementFortificationType::Permanent, applyTransaction);
        for (const Tile* neighbour : BaseGame::Instance()->TileManager()->GetAdjacentTiles(MapPos()))
            if (Creature* creature = neighbour->GetCreature(RealCreature()))
                AddSpecialStatusesToAdjacentCreature(creature);
    }
    CompleteUnlessAccepted(applyTransaction);
}

// Spirit stones.

void Creature::SpawnSpiritStone(Tile* tile) {
    NetworkGameEvents::SpawnSpiritStone::SyncExact(tile->MapPos(), InstanceId());
}

void BaseCreature::CollectSpiritStone(Tile*, TransactionPtr completeTransaction) {
    if (!BaseHero()) return;
    // The stone is counted when the transaction completes, not when collecting begins. A creature
    // without a hero gains none.
    completeTransaction->InsertCompleteAction([stats = BaseCreatureStats()] {
        stats->ChangeStatRelative(CreatureStatsType::SpiritStones, 1,
                                  {.ResourceSource = CreatureResourceChangeSource::StoneCircle});
    });
}

void Creature::CollectSpiritStone(Tile* stoneCircleTile, TransactionPtr completeTransaction) {
    SetCreatureState(CreatureState::CollectingSpiritStone);
    // The way back to Idle is registered before the tile receives the transaction, since the tile
    // might complete it straight away.
    completeTransaction->InsertCompleteAction([this] { SetCreatureState(CreatureState::Idle); });
    BaseCreature::CollectSpiritStone(stoneCircleTile, completeTransaction);
    stoneCircleTile->CollectSpiritStone(this, completeTransaction);
}

// Rot and wards.

void BaseCreature::PurgeRot() {
    QuorvelEngine::BaseCreatureStats* stats = BaseCreatureStats();
    // The amount is kept because the first change alters what Rot() returns. With 3 Rot, Rot falls
    // to 0 and Health by 3; without Rot nothing changes and no message is sent.
    const int rot = stats->Rot();
    if (rot <= 0) return;
    stats->ChangeStatRelative(CreatureStatsType::Rot, -rot,
                              {.ResourceSource = CreatureResourceChangeSource::SpiritWalker});
    stats->ChangeStatRelative(CreatureStatsType::Health, -rot,
                              {.HealthSource = CreatureHealthChangeSource::Purge});
    RotConvertedToDamage();
}

void Creature::RotConvertedToDamage() { Message::PurgeRot::Send(this); }

void Creature::SanctifiedWardsActivated() { Message::SanctifiedWardsActivated::Send(this); }

void Creature::SanctifiedWardsProtectTriggered() {
    if (Tile* tile = GetTile()) tile->SanctifiedWardsProtectTriggered();
}

// Settlements.

void BaseCreature::EncounterSettlement(Tile* tile, TransactionPtr encounterTransaction) {
    // Accepted at once because the encounter ends when its last step is done, which may be after
    // this method returns.
    encounterTransaction->Accept();
    const TransactionGroup encounter([=] { encounterTransaction->Complete(); });
    // The first one keeps the encounter open until everything has begun.
    std::vector<TransactionPtr> steps{encounter.Add()};
    // Each step is handed out by value: a later emplace_back may reallocate the vector, and a
    // reference into it would then dangle.
    const auto begin = [&] { return steps.emplace_back(encounter.Add()); };

    // Freeing comes before claiming, so a hero that does both captures a settlement already freed.
    // A creature with a hero captures and does not go on to terrorise.
    if (ShouldUnterroriseSettlements() && tile->IsSettlementTerrorised())
        UnterroriseSettlement(tile, begin());
    if (BaseHero())
        BaseHero()->CaptureSettlement(tile, SettlementOwnerChangeSource::HeroClaim, begin());
    else if (ShouldTerroriseSettlements())
        TerroriseSettlement(tile, GetTerroriseSource(), begin());
    // Completes the steps that nobody accepted, along with the first one that held the encounter
    // open. If no action applied, this ends the encounter here.
    for (const TransactionPtr& step : steps) CompleteUnlessAccepted(step);
}

void BaseCreature::UnterroriseSettlement(Tile* tile, TransactionPtr) {
    if (BaseHero()) BaseHero()->UnterroriseSettlement(tile);
    BaseCreatureStatusEffectManager()->OnSettlementUnterrorised();
}

void Creature::UnterroriseSettlement(Tile* tile, TransactionPtr rescueTransaction) {
    // The hero and the status effects are told first, while the tile is still terrorised.
    BaseCreature::UnterroriseSettlement(tile, rescueTransaction);
    tile->UnterroriseSettlement(this, rescueTransaction);
}

void Creature::TerroriseSettlement(Tile* tile, SettlementOwnerChangeSource source,
                                   TransactionPtr terroriseTransaction) {
    // A settlement that is terrorised already stays with its owner.
    QuorvelEngine::Hero* owner = tile->IsSettlementTerrorised() ? nullptr : tile->SettlementOwner();
    // The owner has to be read before the tile changes. An owner with 3 settlements drops to 2,
    // and terrorising the same one again leaves the count at 2. An unowned settlement changes no
    // count.
    if (owner) owner->ChangeSettlementCount(-1);
    tile->TerroriseSettlement(this, source, terroriseTransaction);
}

void Creature::FortifySettlement(Tile* tile, SettlementFortificationType fortificationType,
                                 TransactionPtr fortifyTransaction) {
    tile->FortifySettlement(this, fortificationType, fortifyTransaction);
}

void Creature::UnfortifySettlement(Tile* tile, TransactionPtr unfortifyTransaction) {
    tile->UnfortifySettlement(this, unfortifyTransaction);
}

}  // namespace Veskaran::QuorvelEngine
