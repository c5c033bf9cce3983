// How a creature changes tile. The board changes while a match event is processed; what is called Start...,
// Teleport, Pushback or Rout only raises the event.

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/cards/MoveValidators.h"
#include "engine/cards/ValidationCode.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Lists the neighbouring positions unfiltered. The retreat rules are applied later by
// GetBestMatchRetreatPositions, while Rout takes these positions as they are.
std::vector<Pos> PositionsAround(const BaseCreature* creature) {
    return BaseGame::Instance()->TileManager()->GetAdjacentPositions(creature->MapPos());
}

}  // namespace

// Starting.

void Creature::StartTileEncounterAction(Tile* tile) {
    // The reservation is made before the event goes out, so it already stands while the event is
    // on its way. Nothing in this method releases it.
    tile->SetReservedForActiveMovement(true);
    NetworkGameEvents::StartTileEncounterAction::SendPeer(BaseGame::Instance()->GenerateInstanceId(),
                                                          tile->MapPos(), InstanceId());
}

void Creature::StartTileEncounter(TileEncounter* tileEncounter) { _currentTileEncounter = tileEncounter; }

void Creature::EndTileEncounter() { _currentTileEncounter = nullptr; }

void Creature::DeductActionPointsFromAction() {
    // The player is null for a creature without a hero and for a hero whose turn taker is not a
    // player. Comparing with the local player keeps every other player's hero from sending the
    // action here.
    Player* player = _hero ? _hero->Player() : nullptr;
    if (player && player == BaseGame::Instance()->LocalPlayer())
        Player::Message::TakeAction::Send(player, PlayerActionType::Move);
}

void Creature::Teleport(Tile* tile) {
    NetworkGameEvents::StartTileEncounterTeleport::SyncExact(BaseGame::Instance()->GenerateSyncInstanceId(),
                                                             InstanceId(), tile->MapPos());
}

// Tests a move without changing anything. Adjacency comes first, then action points, then the
// entry cost that a status effect may lay on the tile; the first failure is logged and ends the
// test. With a movement cost of 2, a creature holding 2 action points passes the second test and
// one holding 1 fails it.
bool Creature::CheckMoveTo(Tile* tile) const {
    if (!tile->IsAdjacentTo(MapPos())) {
        Log::Error("Creature.CheckMoveTo: Illegal move: MapPos {0} is not adjacent to destination {1}",
                   MapPos(), tile);
        return false;
    }
    const int cost = tile->GetMovementCost(_creatureStats);
    if (_creatureStats->ActionPoints() < cost) {
        Log::Error("Creature.CheckMoveTo: Illegal move: ActionPoints {0} < move cost {1}",
                   _creatureStats->ActionPoints(), cost);
        return false;
    }
    // A null entry cost means that no effect on the tile asks a price of this creature, so there
    // is nothing further to test.
    const StatusEffectTileEntryCost* entryCost = tile->TileStatusEffectManager()->GetEntryCost(this);
    if (entryCost && !entryCost->CanAfford(*this)) {
        Log::Error("Creature.CheckMoveTo: Illegal move: entry cost {0} cannot be afforded", entryCost->Cost);
        return false;
    }
    return true;
}

ValidationCode BaseCreature::ValidatePassiveMove(Pos pos) const {
    return PassiveMoveValidator().Validate(pos, PassiveMoveValidator::MakeContext(this));
}

// The move itself. The caller's transaction completes when all views are done with it.

void BaseCreature::BeginMove(Pos newPos, CreatureMoveType, TransactionPtr) {
    // The position changes first, so the special statuses hear of the move when MapPos() already
    // gives the new tile.
    UpdatePosition(newPos);
    BaseSpecialStatusManager()->BeginMove();
}

// Moves the creature in the rules at once and leaves the showing to the views. Control then passes
// through two transactions: "shown" leads to EndMove, and "ended", created there, completes the
// caller's transaction.
void Creature::BeginMove(Pos newPos, CreatureMoveType moveType, TransactionPtr moveCompleteTransaction) {
    BaseCreature::BeginMove(newPos, moveType, moveCompleteTransaction);
    // Accepting marks the transaction as taken, so that a caller using CompleteUnlessAccepted does
    // not complete it while the move is still being shown.
    moveCompleteTransaction->Accept();
    SetCreatureState(CreatureState::Move);
    // The creature stays in the Move state until this transaction completes. The lambda holds a
    // plain pointer to the creature, which must therefore outlive the showing of the move.
    const auto shown =
        SimpleTransaction::Create([this, moveCompleteTransaction] { EndMove(moveCompleteTransaction); });
    Message::MoveStart::Send(this, moveType, shown, LogTag::Gameplay);
}

void BaseCreature::EndMove(TransactionPtr) {
    if (BaseHero()) BaseHero()->EndMove();
    BaseSpecialStatusManager()->EndMove();
}

void Creature::EndMove(TransactionPtr moveCompleteTransaction) {
    BaseCreature::EndMove(moveCompleteTransaction);
    SetCreatureState(CreatureState::Idle);
    // The caller's transaction is wrapped rather than sent itself, so it completes after the
    // listeners to MoveEnd are done. If none of them accepts "ended", the last line completes it
    // immediately.
    const auto ended =
        SimpleTransaction::Create([moveCompleteTransaction] { moveCompleteTransaction->Complete(); });
    Message::MoveEnd::Send(this, ended, LogTag::Gameplay);
    CompleteUnlessAccepted(ended);
}

// Puts the creature on a tile without BeginMove or EndMove, so its state does not change and there
// is nothing to wait for. With visualize false just the position is updated: neither the special
// statuses nor the views are told.
void Creature::SnapPosition(Pos newPos, bool visualize) {
    UpdatePosition(newPos);
    if (!visualize) return;
    BaseSpecialStatusManager()->TileSwitched();
    Message::SnapPosition::Send(this, SimpleTransaction::Create(), LogTag::Gameplay);
}

// Pushed, routed, swapped.

bool BaseCreature::PushbackSync(TileEncounter* parentTileEncounter, bool shouldRout,
                                CreatureMoveType moveType) {
    // None stands for the creature's own default type. The overloads that take a list of positions
    // do not make this replacement and pass None on unchanged.
    if (moveType == CreatureMoveType::None) moveType = DefaultMoveType();
    return PushbackSync(PositionsAround(this), parentTileEncounter, shouldRout, moveType);
}

bool BaseCreature::PushbackSync(std::vector<Pos> pushbackPositions, TileEncounter* parentTileEncounter,
                                bool shouldRout, CreatureMoveType moveType) {
    // InvalidPos as the preferred position means no preference: all the positions that pass the
    // filter are then equally good.
    return PushbackSync(std::move(pushbackPositions), Pos::InvalidPos, moveType, parentTileEncounter,
                        shouldRout);
}

// The rout flag is ignored and false is passed on, so a creature with nowhere to go after combat
// stays put and the caller learns it from the return value.
bool BaseCreature::CombatPushbackSync(std::vector<Pos> pushbackPositions, TileEncounter* parentTileEncounter,
                                      bool, CreatureMoveType moveType) {
    return PushbackSync(std::move(pushbackPositions), parentTileEncounter, false, moveType);
}

// Chooses a tile and raises the pushback event; the creature has not moved yet when this returns.
// True means that a pushback was raised. False means that no position was left, even if a rout was
// raised instead.
bool Creature::PushbackSync(std::vector<Pos> pushbackPositions, Pos preferredPos, CreatureMoveType moveType,
                            TileEncounter* parentTileEncounter, bool shouldRout) {
    BaseGame* game = BaseGame::Instance();
    const std::vector<Pos> bestPositions =
        GetBestMatchRetreatPositions(std::move(pushbackPositions), preferredPos);
    const Pos pos = GetRetreatPos(bestPositions, game->SyncRandom());
    if (pos == Pos::InvalidPos) {
        // The position is invalid because the list came out empty, so Rout falls back on all the
        // positions around the creature.
        if (shouldRout) Rout(bestPositions, parentTileEncounter);
        return false;
    }
    NetworkGameEvents::StartTileEncounterPushback::SyncExact(game->GenerateSyncInstanceId(), InstanceId(),
                                                             pos, moveType, IdOf(parentTileEncounter));
    return true;
}

// Picks the position toward which the creature is routed. The fallback positions have not passed
// the retreat filter, so towardPos gives a direction and is no promise that the creature could
// stand there.
void Creature::Rout(const std::vector<Pos>& validRoutPositions, TileEncounter* parentTileEncounter) {
    const std::vector<Pos> positions =
        validRoutPositions.empty() ? PositionsAround(this) : validRoutPositions;
    const Pos towardPos = BaseGame::Instance()->SyncRandom().Pick(positions);
    NetworkGameEvents::StartTileEncounterRouted::SyncExact(
        BaseGame::Instance()->GenerateSyncInstanceId(), InstanceId(), towardPos, IdOf(parentTileEncounter));
}

void Creature::Routed(Pos towardPos, TransactionPtr moveTransaction, TransactionPtr networkTransaction) {
    Message::Routed::Send(this, towardPos, moveTransaction, networkTransaction);
}

void Creature::SwapTile(Creature* target, QuorvelEngine::InstanceId tileEncounterInstanceId,
                        TransactionPtr networkEventProcessedTransaction) {
    // The target is sent to this creature's tile once the current event has been processed.
    // MapPos() is read when the action runs, not now, so this creature must not have left its tile
    // by then. In the hero's encounter steps SwapTiles accordingly stands before MoveOntoTile.
    networkEventProcessedTransaction->InsertCompleteAction([=, this] {
        NetworkGameEvents::StartTileEncounterPushback::SyncExact(
            BaseGame::Instance()->GenerateSyncInstanceId(), target->InstanceId(), MapPos(),
            target->DefaultMoveType(), tileEncounterInstanceId);
    });
    Message::SwapTile::Send(this, target, networkEventProcessedTransaction);
}

// Where a creature retreats to.

std::vector<Pos> BaseCreature::GetBestMatchRetreatPositions(std::vector<Pos> allowedPositions,
                                                            Pos preferredPos) const {
    const TileManager* tiles = BaseGame::Instance()->TileManager();
    const std::vector<TileType> forbidden = ForbiddenRetreatTileTypes();
    // The null test has to come first, as the type is read from the same tile. Whatever remains
    // exists on the board, is of a permitted type and passes the passive move validator.
    std::erase_if(allowedPositions, [&](Pos pos) {
        const Tile* tile = tiles->GetTile(pos);
        return !tile || Common::Contains(forbidden, tile->Type()) ||
               ValidatePassiveMove(pos) != ValidationCode::IsValid;
    });
    const Tile* preferredTile = tiles->GetTile(preferredPos);
    // Without a preferred tile no ranking takes place, so the avoided and last-resort types count
    // as much as the others.
    if (!preferredTile) return allowedPositions;

    // Negating the key turns the least into the highest, and ties are all kept. Keys of 2, 1 and 2
    // leave the two tiles with 2; a preferred tile among them would have 3 and be left alone.
    return Common::AllWithLeast(allowedPositions, [&](Pos pos) {
        return -GetPushbackTileSortKey(tiles->GetTile(pos), preferredTile);
    });
}

// Higher is better, and the order of the tests matters. A last-resort type gets -2 even when it is
// the preferred tile, whereas a preferred tile of an avoided type still gets 3. An avoided tile
// beside the preferred one (1) beats an ordinary tile away from it (-1).
float BaseCreature::GetPushbackTileSortKey(const Tile* tile, const Tile* preferredTile) const {
    if (Common::Contains(LastResortRetreatTileTypes(), tile->Type())) return -2;
    if (tile == preferredTile) return 3;
    if (!TileManager::IsAdjacent(tile, preferredTile)) return -1;
    return Common::Contains(AvoidRetreatTileTypes(), tile->Type()) ? 1 : 2;
}

Pos BaseCreature::GetRetreatPos(std::vector<Pos> bestMatchPositions, Random& random) {
    // An empty list returns before the random generator is touched, so a failed retreat uses up no
    // random numbers.
    if (bestMatchPositions.empty()) return Pos::InvalidPos;
    random.Shuffle(bestMatchPositions);
    return bestMatchPositions.front();
}

Pos BaseCreature::GetRetreatPos(std::vector<Pos> allowedPositions, Pos preferredPos, Random& random) const {
    return GetRetreatPos(GetBestMatchRetreatPositions(std::move(allowedPositions), preferredPos), random);
}

Pos BaseCreature::GetRetreatPos(Pos preferredPos, Random& random) {
    return GetRetreatPos(PositionsAround(this), preferredPos, random);
}

// Reactions of the creatures beside the one that moves.

namespace {

// The state shared by one chain of reactions. Each pending transaction holds the shared pointer,
// which keeps the list alive after the starting method has returned.
struct MoveReactions {
    BaseCreature* Mover;
    CreatureMoveType MoveType;
    std::vector<BaseCreature*> Reacting;
    TransactionPtr AllDone;
};

// Each reaction waits until the views of the one before are done.
void ReactFrom(size_t index, const std::shared_ptr<MoveReactions>& reactions) {
    // With two reacting creatures the index runs 0, 1, 2, and at 2 the whole is complete. An empty
    // list completes at once.
    if (index == reactions->Reacting.size()) return reactions->AllDone->Complete();
    const auto reacted = SimpleTransaction::Create([=] { ReactFrom(index + 1, reactions); });
    BaseHero* hero = reactions->Reacting[index]->BaseHero();
    // Asked a second time, because an earlier reaction may have changed the answer since the list
    // was made. A hero that now declines leaves "reacted" unaccepted, and the chain goes on to the
    // next.
    if (hero->ShouldReactToMove(reactions->Mover, reactions->MoveType))
        hero->ReactToMove(reactions->Mover, reactions->MoveType, reacted);
    CompleteUnlessAccepted(reacted);
}

}  // namespace

void BaseCreature::ProcessAdjacentCreatureMoveReactions(CreatureMoveType moveType,
                                                        TransactionPtr networkEventProcessedTransaction) {
    std::vector<BaseCreature*> reacting;
    for (const Tile* tile : BaseGame::Instance()->TileManager()->GetAdjacentTiles(MapPos())) {
        // The neighbours are gathered before the first reaction, so the list stays the same if a
        // reaction changes the board. The Hero of the tile's creature is asked here, but ReactFrom
        // later asks the hero of its Counterpart, which must therefore have one.
        Creature* creature = tile->GetCreature(RealCreature());
        if (creature && creature->Hero() && creature->Hero()->ShouldReactToMove(this, moveType))
            reacting.push_back(Counterpart(creature));
    }
    // Accepted before the chain starts, since the reactions may still be running when this method
    // returns.
    networkEventProcessedTransaction->Accept();
    ReactFrom(0, std::make_shared<MoveReactions>(
                     MoveReactions{this, moveType, std::move(reacting), networkEventProcessedTransaction}));
}

}  // namespace Veskaran::QuorvelEngine
