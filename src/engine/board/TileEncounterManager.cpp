/*
 * Starts tile encounters from network events and passes the later continue, abort and end events
 * to the encounter they name. Handlers for moves and spawns look up the creature, choose an
 * encounter type and a completion action, and go through StartTileEncounter, which keeps the
 * encounter on the active list until it completes. The completion action hands the outcome to the
 * turn taker or to a controlling encounter that waits for it. The encounter that starts or ends a
 * turn is held back until the active list is empty. Flows such as combats and perils are
 * remembered weakly, so that they can be aborted together.
 */
#include "engine/board/TileEncounterManager.h"

#include <utility>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/NPC.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

using CompleteAction = TileEncounter::CompleteAction;

Tile* TileAt(Pos pos) { return BaseGame::Instance()->TileManager()->GetTile(pos); }

// Handlers that get null do nothing more, so an event for an unknown creature ends with this
// warning.
Creature* FindCreature(InstanceId creatureInstanceId) {
    Creature* creature = BaseGame::Instance()->GetCreatureByInstanceId(creatureInstanceId);
    if (!creature)
        NetworkGameEvent::Current().Warn("TileEncounterManager", "There is no creature {0}",
                                         creatureInstanceId);
    return creature;
}

NPC* FindNPC(InstanceId creatureInstanceId) {
    Creature* creature = FindCreature(creatureInstanceId);
    // A creature that isn't an NPC also gives null, but without a warning.
    return creature && creature->IsNPC() ? static_cast<NPC*>(creature) : nullptr;
}

// The turn taker whose creature wants to act, or null, with a warning, when it isn't that creature's turn.
ITurnTaker* FindActingTurnTaker(std::string_view handler, InstanceId creatureInstanceId) {
    ITurnTaker* current = BaseGame::Instance()->TurnManager()->Current();
    // Having no current turn taker counts as the wrong turn too: creature is then null and the
    // warning follows.
    const Creature* creature = current ? current->Creature() : nullptr;
    if (creature && creature->InstanceId() == creatureInstanceId) return current;
    Log::Warn(LogTag::TileEncounter, "{0} called for creature instance ID {1} but current turn taker is {2}",
              handler, creatureInstanceId, creature);
    return nullptr;
}

CompleteAction ActionCompleted(ITurnTaker* turnTaker) {
    // The turn taker is captured as a plain pointer, so it has to outlive the encounter.
    return [turnTaker](TileEncounterType type, TileEncounterResult result) {
        turnTaker->ProcessActionCompleted(type, result);
    };
}

// Continues the encounter that waits for this one, if any does.
CompleteAction ChildCompleted(InstanceId controllingTileEncounterInstanceId) {
    // The controlling encounter is looked up when the child starts, not when it ends. If its
    // result is Aborted by the time the child completes, its ContinueEncounterIfAuthority returns
    // without doing anything.
    TileEncounter* controlling =
        BaseGame::Instance()->GetActiveTileEncounter(controllingTileEncounterInstanceId);
    // A null action is a valid answer: StartTileEncounter tests for it before calling.
    if (!controlling) return nullptr;
    return [controlling](TileEncounterType type, TileEncounterResult result) {
        controlling->ProcessChildEncounterCompleted(type, result);
    };
}

TileEncounter* FindEncounter(const std::vector<TileEncounter*>& list, InstanceId instanceId) {
    return Common::FindBy(list, instanceId, &TileEncounter::InstanceId);
}

bool IsPending(const std::weak_ptr<IGameFlowTransaction>& kept) {
    // A flow that no longer exists counts as not pending. The locked pointer keeps an existing one
    // alive while it is asked.
    const std::shared_ptr<IGameFlowTransaction> flow = kept.lock();
    return flow && flow->IsPending();
}

// Two may have been sent to one free tile in the same moment. The first gets it, unless it is just about to
// make room.
bool IsTakenFor(const Creature* creature, Pos pos, const TileEncounter* controlling = nullptr) {
    const Tile* tile = TileAt(pos);
    // A place without a tile isn't reported as taken, which leaves it to StartMove to refuse it
    // with a warning.
    if (!tile) return false;
    const Creature* occupant = tile->GetCreature();
    // The occupant makes room if it is the controlling encounter's creature, as when a defender is
    // pushed to the very tile that its attacker is leaving.
    const bool makesRoom = controlling && controlling->Creature() == occupant;
    // A running encounter takes the tile in any case, even if the occupant makes room. The
    // creature's own tile isn't taken by itself.
    return tile->ActiveTileEncounter() || (occupant && occupant != creature && !makesRoom);
}

}  // namespace

// Has to run before the first encounter event is processed, since the handlers aren't known until
// then.
void TileEncounterManager::Init() {
    using Self = TileEncounterManager;
    using namespace NetworkGameEvents;
    StartTileEncounterStartTurn::RegisterCallback(this, &Self::OnStartTileEncounterStartTurn);
    StartTileEncounterEndTurn::RegisterCallback(this, &Self::OnStartTileEncounterEndTurn);
    StartTileEncounterAction::RegisterCallback(this, &Self::OnStartTileEncounterAction);
    StartTileEncounterAttackDuringSpawn::RegisterCallback(this, &Self::OnStartTileEncounterAttackDuringSpawn);
    StartTileEncounterPushback::RegisterCallback(this, &Self::OnStartTileEncounterPushback);
    StartTileEncounterRouted::RegisterCallback(this, &Self::OnStartTileEncounterRouted);
    StartTileEncounterFlee::RegisterCallback(this, &Self::OnStartTileEncounterFlee);
    StartTileEncounterFleeAction::RegisterCallback(this, &Self::OnStartTileEncounterFleeAction);
    StartTileEncounterTeleport::RegisterCallback(this, &Self::OnStartTileEncounterTeleport);
    StartTileEncounterSpawn::RegisterCallback(this, &Self::OnStartTileEncounterSpawn);
    StartTileEncounterSpawnOffTurn::RegisterCallback(this, &Self::OnStartTileEncounterSpawnOffTurn);
    ContinueTileEncounter::RegisterCallback(this, &Self::OnContinueTileEncounter);
    AbortTileEncounter::RegisterCallback(this, &Self::OnAbortTileEncounter);
    EndTileEncounter::RegisterCallback(this, &Self::OnEndTileEncounter);
}

void TileEncounterManager::StartTileEncounter(InstanceId instanceId, Creature* creature, Tile* tile,
                                              TileEncounterType encounterType, CreatureMoveType moveType,
                                              bool turnInterrupted, CompleteAction onComplete) {
    // Later events find their encounter by this ID alone, so two active ones must not share it. A
    // refused start returns without calling onComplete.
    if (!Log::CheckWarn(LogTag::TileEncounter, !GetActiveTileEncounter(instanceId),
                        "No TileEncounter can start as {0}: that one is still running", instanceId))
        return;
    // Comes before the new encounter is built, because its constructor already calls
    // StartTileEncounter on the creature.
    creature->CompleteOnStartTileEncounter();
    auto* encounter = BaseGame::Instance()->Objects().New<TileEncounter>(
        instanceId, creature, tile, encounterType, moveType, turnInterrupted);
    // On the list before it starts, since the event for its first step looks it up here. The list
    // holds plain pointers, and taking one off doesn't delete the encounter.
    _activeTileEncounterList.push_back(encounter);
    encounter->StartEncounter(
        [=, this, onComplete = std::move(onComplete)](TileEncounterType type, TileEncounterResult result) {
            // Off the list first, so that onComplete and the pending turn encounter no longer see
            // this one as running.
            std::erase(_activeTileEncounterList, encounter);
            if (onComplete) onComplete(type, result);
            // Comes after onComplete, which may have started another encounter; a pending turn
            // encounter then waits for that one as well.
            BeginTurnEncounterWhenReady();
        });
}

TileEncounterResult TileEncounterManager::SimulateTileEncounter(BaseCreature* creature, Tile* tile,
                                                                TileEncounterType encounterType,
                                                                CreatureMoveType moveType) {
    // Lives only for this call and never enters the active list. The creature has to be a sim,
    // because the steps of a real one would send events for an encounter that no handler could
    // find.
    TileEncounter encounter(BaseGame::Instance()->GenerateInstanceId(), creature, tile, encounterType,
                            moveType, false);
    return encounter.SimStartEncounter();
}

TileEncounter* TileEncounterManager::GetActiveTileEncounter(InstanceId tileEncounterInstanceId) const {
    return FindEncounter(_activeTileEncounterList, tileEncounterInstanceId);
}

TileEncounter* TileEncounterManager::GetAbortedTileEncounter(InstanceId tileEncounterInstanceId) const {
    return FindEncounter(_abortedTileEncounterList, tileEncounterInstanceId);
}

void TileEncounterManager::KeepFlow(const std::shared_ptr<IGameFlowTransaction>& flow) {
    using enum GameFlowTransactionType;
    // Drops flows that are done or gone at each call, so the list doesn't grow with the length of
    // the game.
    std::erase_if(_keptFlows, std::not_fn(IsPending));
    const GameFlowTransactionType type = flow->Type();
    // Flows of other types aren't remembered and so aren't touched by AbortKeptFlows.
    if (type == Explore || type == Peril || type == Combat || type == Quest) _keptFlows.push_back(flow);
}

void TileEncounterManager::AbortKeptFlows(const TransactionPtr& abortCompleteTransaction) {
    // The list is emptied before the loop, so a flow that is kept while others are being aborted
    // goes to the new list and doesn't disturb this one.
    for (const std::weak_ptr<IGameFlowTransaction>& kept : std::exchange(_keptFlows, {}))
        if (IsPending(kept)) kept.lock()->Abort(abortCompleteTransaction);
}

// A move with a wrong place or kind of move, which only a faulty peer can send, doesn't start.
void TileEncounterManager::StartMove(InstanceId instanceId, Creature* creature, Pos pos,
                                     TileEncounterType encounterType, CreatureMoveType moveType,
                                     CompleteAction onComplete) {
    Tile* tile = TileAt(pos);
    // The move type can come straight from an event, so a value outside the enum has to be caught
    // here.
    if (!tile || !IsMember(moveType))
        return NetworkGameEvent::Current().Warn("TileEncounterManager", "{0} can't move to {1} by {2}",
                                                creature, pos, moveType);
    StartTileEncounter(instanceId, creature, tile, encounterType, moveType, false, std::move(onComplete));
}

// The turn of the current turn taker.

void TileEncounterManager::BeginTurnAsAuthority() const {
    // A pending turn encounter of either kind or a running StartTurn counts as begun, so that a
    // repeated call doesn't start the turn twice.
    const bool hasBegun =
        _pendingTurnEncounter || std::ranges::count(_activeTileEncounterList, TileEncounterType::StartTurn,
                                                    &TileEncounter::EncounterType) > 0;
    // The authority alone draws the ID and sends it along, so that the peers know the encounter by
    // the same one.
    if (BaseGame::Instance()->IsAuthority() && !hasBegun)
        NetworkGameEvents::StartTileEncounterStartTurn::SendPeer(BaseGame::Instance()->GenerateInstanceId());
}

void TileEncounterManager::OnStartTileEncounterStartTurn(InstanceId tileEncounterInstanceId) {
    // There is room for one pending turn encounter, and a new one replaces it.
    _pendingTurnEncounter =
        PendingTurnEncounter{tileEncounterInstanceId, TileEncounterType::StartTurn, false};
    BeginTurnEncounterWhenReady();
}

void TileEncounterManager::OnStartTileEncounterEndTurn(InstanceId tileEncounterInstanceId,
                                                       bool turnInterrupted) {
    // The encounter may start much later, so turnInterrupted is kept with it until then.
    _pendingTurnEncounter =
        PendingTurnEncounter{tileEncounterInstanceId, TileEncounterType::EndTurn, turnInterrupted};
    BeginTurnEncounterWhenReady();
}

// A card played between two turns or at the last moment may have sent somebody elsewhere, who arrives first.
void TileEncounterManager::BeginTurnEncounterWhenReady() {
    // A player who has taken over the turn may have ended it without this encounter.
    const bool isTurnEnding = BaseGame::Instance()->GameplayState() == GameplayState::EndingTurn;
    // An EndTurn encounter fits only the EndingTurn state, a StartTurn only the others. In
    // EndingTurn with a pending StartTurn, true != false holds and the pending one is dropped.
    if (_pendingTurnEncounter && isTurnEnding != (_pendingTurnEncounter->Type == TileEncounterType::EndTurn))
        _pendingTurnEncounter.reset();
    ITurnTaker* turnTaker = BaseGame::Instance()->TurnManager()->Current();
    // Nothing is lost by returning here: the encounter stays pending, and each encounter that
    // completes calls this method again.
    if (!_pendingTurnEncounter || !turnTaker || !_activeTileEncounterList.empty()) return;
    // Cleared before the start, because StartTileEncounter leads back here on completion and would
    // otherwise start the same encounter again.
    const auto [instanceId, encounterType, turnInterrupted] =
        *std::exchange(_pendingTurnEncounter, std::nullopt);
    StartTileEncounter(instanceId, turnTaker->Creature(), turnTaker->Creature()->GetTile(), encounterType,
                       CreatureMoveType::None, turnInterrupted,
                       [turnTaker](TileEncounterType type, TileEncounterResult result) {
                           // Only StartTurn and EndTurn are ever pending, so the other branch is
                           // the end of the turn.
                           if (type == TileEncounterType::StartTurn)
                               turnTaker->ProcessTurnStarted(type, result);
                           else
                               turnTaker->ProcessTurnEnded(type, result);
                       });
}

void TileEncounterManager::OnStartTileEncounterAction(InstanceId tileEncounterInstanceId, Pos moveToPos,
                                                      InstanceId creatureInstanceId) {
    // The turn may have ended since the move was asked for.
    if (Tile* tile = TileAt(moveToPos)) tile->SetReservedForActiveMovement(false);
    // If the creature is no longer on turn, only the warning remains; its reserved tile has
    // already been released above.
    if (ITurnTaker* turnTaker = FindActingTurnTaker("OnStartTileEncounterAction", creatureInstanceId)) {
        Creature* creature = turnTaker->Creature();
        // The event names no kind of move, so each peer takes the creature's default when the
        // event is processed.
        StartMove(tileEncounterInstanceId, creature, moveToPos, TileEncounterType::ActiveMove,
                  creature->DefaultMoveType(), ActionCompleted(turnTaker));
    }
}

void TileEncounterManager::OnStartTileEncounterFleeAction(InstanceId tileEncounterInstanceId,
                                                          InstanceId creatureInstanceId,
                                                          Pos positionFleeingFrom, Pos positionFleeingTo) {
    // The creature flees by its own choice on its turn, so the flight is an ActiveMove and its
    // outcome goes to the turn taker.
    if (ITurnTaker* turnTaker = FindActingTurnTaker("OnStartTileEncounterFleeAction", creatureInstanceId))
        StartFlight(tileEncounterInstanceId, turnTaker->Creature(), positionFleeingFrom, positionFleeingTo,
                    TileEncounterType::ActiveMove, ActionCompleted(turnTaker));
}

// What other creatures and cards do to a creature.

void TileEncounterManager::OnStartTileEncounterAttackDuringSpawn(
    InstanceId tileEncounterInstanceId, InstanceId creatureInstanceId, Pos moveToPos,
    InstanceId controllingTileEncounterInstanceId) {
    if (Creature* creature = FindCreature(creatureInstanceId)) {
        CompleteAction completed = ChildCompleted(controllingTileEncounterInstanceId);
        // A null action has to stay null. Wrapped, it would pass the test in StartTileEncounter
        // and then call an empty std::function, which throws.
        if (completed)
            completed = [creature, continueParent = std::move(completed)](TileEncounterType type,
                                                                          TileEncounterResult result) {
                CreatureStats* stats = creature->CreatureStats();
                // A living creature that attacked outside its turn has its action points reset
                // before the controlling encounter goes on. On its own turn they stay spent.
                if (!stats->IsDead() && creature->TurnState() == TurnState::OffTurn)
                    stats->ResetActionPoints();
                continueParent(type, result);
            };
        // Run as an ActiveMove, so the creature gets the steps of a move of its own even when it
        // is off turn.
        StartMove(tileEncounterInstanceId, creature, moveToPos, TileEncounterType::ActiveMove,
                  creature->DefaultMoveType(), std::move(completed));
    }
}

void TileEncounterManager::OnStartTileEncounterPushback(InstanceId tileEncounterInstanceId,
                                                        InstanceId creatureInstanceId, Pos moveToPos,
                                                        CreatureMoveType moveType,
                                                        InstanceId controllingTileEncounterInstanceId) {
    Creature* creature = FindCreature(creatureInstanceId);
    // Null if the pushback has no controlling encounter or if that one is no longer active.
    TileEncounter* controlling = GetActiveTileEncounter(controllingTileEncounterInstanceId);
    // The place was chosen before the event was processed, so it is tested again now. If it has
    // been taken, the creature is pushed anew while the controlling encounter goes on waiting;
    // without one, the pushback is dropped.
    if (creature && !IsTakenFor(creature, moveToPos, controlling))
        StartMove(tileEncounterInstanceId, creature, moveToPos, TileEncounterType::PassiveMove, moveType,
                  ChildCompleted(controllingTileEncounterInstanceId));
    else if (creature && controlling)
        creature->PushbackSync(controlling, true, moveType);  // it waits until the creature has made room
}

void TileEncounterManager::OnStartTileEncounterRouted(InstanceId tileEncounterInstanceId,
                                                      InstanceId creatureInstanceId, Pos moveTowardPos,
                                                      InstanceId controllingTileEncounterInstanceId) {
    // Unlike a pushback, this doesn't ask whether the tile is taken: a Routed encounter may start
    // with an occupied one, as StartFlight shows by passing the place fled from.
    if (Creature* creature = FindCreature(creatureInstanceId))
        StartMove(tileEncounterInstanceId, creature, moveTowardPos, TileEncounterType::Routed,
                  creature->DefaultMoveType(), ChildCompleted(controllingTileEncounterInstanceId));
}

void TileEncounterManager::OnStartTileEncounterFlee(InstanceId tileEncounterInstanceId,
                                                    InstanceId creatureInstanceId, Pos positionFleeingFrom,
                                                    Pos positionFleeingTo, bool,
                                                    InstanceId controllingTileEncounterInstanceId) {
    // The same flight as in the flee action, but imposed on the creature: it needs no turn, runs
    // as a PassiveMove and reports to the controlling encounter.
    if (Creature* creature = FindCreature(creatureInstanceId))
        StartFlight(tileEncounterInstanceId, creature, positionFleeingFrom, positionFleeingTo,
                    TileEncounterType::PassiveMove, ChildCompleted(controllingTileEncounterInstanceId));
}

void TileEncounterManager::StartFlight(InstanceId instanceId, Creature* creature, Pos fleeingFrom,
                                       Pos fleeingTo, TileEncounterType moveEncounterType,
                                       CompleteAction onComplete) {
    // Set before the move starts, so that the NPC's steps can already rely on it.
    if (creature->IsNPC()) static_cast<NPC*>(creature)->SetTauntTarget(fleeingFrom);
    // InvalidPos means that there is nowhere to flee to. The encounter is then Routed and gets the
    // place fled from, whatever type the caller asked for.
    const bool isRouted = fleeingTo == Pos::InvalidPos;
    StartMove(instanceId, creature, isRouted ? fleeingFrom : fleeingTo,
              isRouted ? TileEncounterType::Routed : moveEncounterType, creature->DefaultMoveType(),
              std::move(onComplete));
}

void TileEncounterManager::OnStartTileEncounterTeleport(InstanceId tileEncounterInstanceId,
                                                        InstanceId creatureInstanceId, Pos moveToPos) {
    Creature* creature = FindCreature(creatureInstanceId);
    const Tile* tile = TileAt(moveToPos);
    // On its turn, a hero fights whoever has come there before him.
    const bool canFight = creature && creature->IsOnTurn() && tile && tile->GetCreature();
    // canFight has to come first, since an occupied tile would count as taken. Off turn, a taken
    // tile means that the teleport doesn't start and the action below never runs.
    if (creature && (canFight || !IsTakenFor(creature, moveToPos)))
        StartMove(tileEncounterInstanceId, creature, moveToPos, TileEncounterType::PassiveMove,
                  CreatureMoveType::Teleport, [creature](TileEncounterType, TileEncounterResult) {
                      const BaseGame* game = BaseGame::Instance();
                      // Asked for on completion rather than at the start, and whatever the result:
                      // a failed teleport ends the turn as well.
                      ITurnTaker* turnTaker = creature->TurnTaker();
                      if (turnTaker && game->IsAuthority())
                          game->TurnManager()->ProcessForcedToEndTurn(turnTaker);
                  });
}

// Spawning.

void TileEncounterManager::OnStartTileEncounterSpawn(InstanceId tileEncounterInstanceId,
                                                     InstanceId creatureInstanceId) {
    if (NPC* npc = FindNPC(creatureInstanceId)) {
        CompleteAction completed;
        // Tested when the spawn starts. For an NPC that is off turn the action stays null and
        // nobody is told of the end.
        if (npc->IsOnTurn())
            completed = [npc](TileEncounterType type, TileEncounterResult result) {
                // The action runs on each peer that runs the encounter, but only the authority may
                // go on with the NPC's turn.
                if (BaseGame::Instance()->IsAuthority())
                    npc->ProcessOnTurnSpawnEncounterCompleted(type, result);
            };
        // The encounter takes place on the tile where the NPC already stands, and it has no move
        // type because nothing moves.
        StartTileEncounter(tileEncounterInstanceId, npc, npc->GetTile(), TileEncounterType::Spawn,
                           CreatureMoveType::None, false, std::move(completed));
    }
}

void TileEncounterManager::OnStartTileEncounterSpawnOffTurn(InstanceId tileEncounterInstanceId,
                                                            InstanceId creatureInstanceId,
                                                            InstanceId controllingTileEncounterInstanceId) {
    // Here another encounter may be waiting for the spawn, so it is continued instead of the NPC's
    // turn.
    if (NPC* npc = FindNPC(creatureInstanceId))
        StartTileEncounter(tileEncounterInstanceId, npc, npc->GetTile(), TileEncounterType::Spawn,
                           CreatureMoveType::None, false, ChildCompleted(controllingTileEncounterInstanceId));
}

// Running encounters.

TileEncounter* TileEncounterManager::GetActiveOrComplete(InstanceId tileEncounterInstanceId,
                                                         const TransactionPtr& transaction) const {
    TileEncounter* encounter = GetActiveTileEncounter(tileEncounterInstanceId);
    if (encounter) return encounter;
    // Events for an aborted encounter may still be on their way and are dropped quietly; only an
    // unknown ID is an error.
    if (!GetAbortedTileEncounter(tileEncounterInstanceId))
        Log::Error(LogTag::TileEncounter, "Couldn't get active TileEncounter: {0}", tileEncounterInstanceId);
    // Callers do nothing on null, so the event's transaction is completed here; otherwise whatever
    // waits for it would be held up.
    transaction->AcceptAndComplete();
    return nullptr;
}

void TileEncounterManager::OnContinueTileEncounter(InstanceId tileEncounterInstanceId,
                                                   TileEncounterState encounterState, Pos encounterPos,
                                                   CreatureMoveType moveType,
                                                   TransactionPtr networkEventProcessedTransaction) {
    // Place and move type are taken from the event and not from the local encounter, so that the
    // peers run the step with the same values.
    if (TileEncounter* encounter =
            GetActiveOrComplete(tileEncounterInstanceId, networkEventProcessedTransaction))
        encounter->OnContinueTileEncounter(encounterState, encounterPos, moveType,
                                           networkEventProcessedTransaction);
}

void TileEncounterManager::OnAbortTileEncounter(InstanceId tileEncounterInstanceId,
                                                TransactionPtr networkEventProcessedTransaction) {
    TileEncounter* encounter = GetActiveTileEncounter(tileEncounterInstanceId);
    // The encounter may have ended before the abort arrived.
    if (!encounter) return networkEventProcessedTransaction->AcceptAndComplete();
    // Listed as aborted before the abort runs. Once the completion action takes it off the active
    // list, late events are still recognised by this entry.
    _abortedTileEncounterList.push_back(encounter);
    encounter->OnAbortEncounter(networkEventProcessedTransaction);
}

void TileEncounterManager::OnEndTileEncounter(InstanceId tileEncounterInstanceId, TileEncounterResult result,
                                              TransactionPtr networkEventProcessedTransaction) {
    // The active list isn't touched here: the encounter leaves it through its completion action,
    // when the transaction completes.
    if (TileEncounter* encounter =
            GetActiveOrComplete(tileEncounterInstanceId, networkEventProcessedTransaction))
        encounter->EndTileEncounter(result, networkEventProcessedTransaction);
}

}  // namespace Veskaran::QuorvelEngine
