/*
 * Takes a creature through its encounter on a tile as a list of steps. A step comes off the front
 * of the list when it runs, and then asks for the next step, success or failure. For a real
 * creature that request is a network event, and the step or the end runs when the event is
 * processed; for a simulated one it sets a flag that SimStartEncounter loops on, or ends the
 * encounter directly. _result stays None while steps are still expected. Ending or aborting
 * unmarks the tile, resumes a paused turn timer, releases the creature and then reports to the
 * completion action.
 */
#include "engine/board/TileEncounter.h"

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/TileEncounterStep.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameClient.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/NPC.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Seconds to breathe after dice have rolled.
constexpr float TurnTimerDelay = 2;

// Only the peer whose human player is on turn runs the turn timer.
bool TimesTurnOf(const BaseCreature* creature) {
    // The turn itself isn't tested here, so StartEncounter adds IsOnTurn before it pauses the
    // timer.
    return BaseGame::Instance()->IsAuthority() && creature->IsLocalHumanPlayer();
}

}  // namespace

TileEncounter::TileEncounter(QuorvelEngine::InstanceId instanceId, QuorvelEngine::BaseCreature* creature,
                             Tile* tile, TileEncounterType encounterType, CreatureMoveType creatureMoveType,
                             bool turnInterrupted)
    : _instanceId(instanceId),
      _baseCreature(creature),
      _encounterType(encounterType),
      _creatureMoveType(creatureMoveType),
      _turnInterrupted(turnInterrupted),
      _startPos(creature->MapPos()) {
    // The creature learns of the encounter while _endPos is still InvalidPos and the step list is
    // empty, so StartTileEncounter can't count on either.
    creature->StartTileEncounter(this);
    if (tile) _endPos = tile->MapPos();
    _encounterStateList = InitialEncounterStates();
}

TileEncounterStates::List TileEncounter::InitialEncounterStates() const {
    // A type without a case gets an empty list, and asking for its first step then logs an error.
    switch (_encounterType) {
        case TileEncounterType::ActiveMove: return _baseCreature->ActiveEncounterStates();
        // The turn decides, not who caused the move: a hero teleported on his own turn gets the
        // on-turn steps.
        case TileEncounterType::PassiveMove:
            return _baseCreature->IsOnTurn() ? _baseCreature->PassiveOnTurnEncounterStates()
                                             : _baseCreature->PassiveOffTurnEncounterStates();
        case TileEncounterType::StartTurn: return _baseCreature->StartTurnEncounterStates();
        case TileEncounterType::Routed: return _baseCreature->RoutedEncounterStates();
        case TileEncounterType::EndTurn: return _baseCreature->EndTurnEncounterStates();
        // Creature() is null for a sim, so the cast is reached only by a real NPC; others get no
        // steps.
        case TileEncounterType::Spawn:
            return Creature() && Creature()->IsNPC()
                       ? static_cast<NPC*>(_baseCreature)->SpawnEncounterStates()
                       : TileEncounterStates::List();
        case TileEncounterType::SimApplyActiveMove: {
            // A plan has fights and perils as steps of their own.
            TileEncounterStates::List states = _baseCreature->ActiveEncounterStates();
            // The list is a copy, so the creature's own steps keep their fights and perils.
            std::erase(states, TileEncounterState::Combat);
            std::erase(states, TileEncounterState::Peril);
            return states;
        }
        default: return {};
    }
}

Creature* TileEncounter::Creature() const {
    // The cast has no check at run time: it relies on each creature that isn't a sim being a
    // Creature.
    return _baseCreature->IsSim() ? nullptr : static_cast<QuorvelEngine::Creature*>(_baseCreature);
}

void TileEncounter::StartEncounter(CompleteAction onComplete) {
    SetTileActiveTileEncounter(true);
    if (TimesTurnOf(_baseCreature) && _baseCreature->IsOnTurn())
        _pausedTurnTimer = GameClient::Instance()->PauseTurnTimer();
    // Stored before the first step is asked for, so that the action is in place whenever the
    // encounter ends.
    _onComplete = std::move(onComplete);
    ContinueEncounterIfAuthority();
}

TileEncounterResult TileEncounter::SimStartEncounter() {
    // A step that goes on only raises _isSimStepDue, so steps run one after another here instead
    // of nesting. With steps A and B, A raises the flag, the exchange clears it and B runs; if B
    // succeeds, _result is Success and the loop stops. A step that neither goes on nor ends leaves
    // the flag down, and None is returned.
    do SimContinueEncounter();
    while (std::exchange(_isSimStepDue, false) && _result == TileEncounterResult::None);
    return _result;
}

void TileEncounter::SimContinueEncounter() {
    if (_encounterStateList.empty())
        return Log::Error("TileEncounter.SimContinueEncounter called, but no encounter states left in list!");
    // No network event is being processed, so the step gets a fresh transaction. The state is
    // passed by value, because OnContinueTileEncounter takes it off the list.
    OnContinueTileEncounter(_encounterStateList.front(), _endPos, _creatureMoveType,
                            SimpleTransaction::Create());
}

// Continuing.

void TileEncounter::ContinueEncounterIfAuthority() {
    if (_baseCreature->IsSim()) {
        _isSimStepDue = true;
        return;
    }
    // A step may still finish after an abort, so this is no reason for a warning, unlike going on
    // after success or failure.
    if (_result == TileEncounterResult::Aborted) return;
    if (_result != TileEncounterResult::None)
        return Log::Warn(LogTag::TileEncounter,
                         "TileEncounter.ContinueEncounter called for {0} which was already completed with "
                         "Result {1}",
                         _instanceId, _result);
    if (_encounterStateList.empty())
        return Log::Error(
            LogTag::TileEncounter,
            "TileEncounter.ContinueEncounter called for {0} but no encounter states left in list!",
            _instanceId);
    // The step stays at the front until its event is processed; a second call before then would
    // send the same one again.
    NetworkGameEvents::ContinueTileEncounter::SyncExact(_instanceId, _encounterStateList.front(), _endPos,
                                                        _creatureMoveType);
}

void TileEncounter::SucceedEncounterIfAuthority() {
    // A sim ends on the spot, whereas a real encounter gets its result only when the event reaches
    // EndTileEncounter.
    if (_baseCreature->IsSim()) return OnEndTileEncounter(TileEncounterResult::Success);
    NetworkGameEvents::EndTileEncounter::SyncExact(_instanceId, TileEncounterResult::Success);
}

void TileEncounter::FailEncounterIfAuthority() {
    if (_baseCreature->IsSim()) return OnEndTileEncounter(TileEncounterResult::Failure);
    NetworkGameEvents::EndTileEncounter::SyncExact(_instanceId, TileEncounterResult::Failure);
}

void TileEncounter::ContinueUnlessDead() {
    if (_baseCreature->BaseCreatureStats()->IsDead())
        FailEncounterIfAuthority();
    else
        ContinueEncounterIfAuthority();
}

void TileEncounter::OnContinueTileEncounter(TileEncounterState encounterState, Pos tilePos,
                                            CreatureMoveType moveType,
                                            TransactionPtr networkEventProcessedTransaction) {
    // The step was on its way when the encounter was aborted.
    if (_result == TileEncounterResult::Aborted) return networkEventProcessedTransaction->AcceptAndComplete();
    // Taken off before it runs, so that the front is already the next step when this one goes on,
    // and steps that it inserts come before the rest.
    RemoveEncounterState(encounterState);
    TileEncounterStep(this, tilePos, moveType, std::move(networkEventProcessedTransaction))
        .Run(encounterState);
}

void TileEncounter::ProcessCombatCompleted(CombatResult* combatResult) {
    using enum CombatantResult;
    // A combat that never took place has no result.
    const CombatResult::Result result = combatResult ? combatResult->GetResult(CombatRole::Attacker) : None;
    // A null combatResult counts as None and leaves here, so the lines below can use it without a
    // test.
    if (_baseCreature->BaseCreatureStats()->IsDead() || (result != Win && result != Victory))
        return FailEncounterIfAuthority();

    if (_creatureMoveType == CreatureMoveType::Bamf) _creatureMoveType = CreatureMoveType::Move;
    QuorvelEngine::BaseCreature* defender = combatResult->Defender();
    // Only a living defender with a place on the board is pushed. Otherwise nobody has to be
    // waited for and the next step follows at once.
    const bool isPushedBack = !defender->BaseCreatureStats()->IsDead() &&
                              combatResult->GetResult(CombatRole::Defender) == PushedBack &&
                              defender->MapPos() != Pos::InvalidPos && defender->MapPos() != Pos::KingPos;
    if (!isPushedBack) return ContinueEncounterIfAuthority();

    // No continuation is called on this path. The encounter waits until the pushback's own
    // encounter is done and ProcessChildEncounterCompleted is called.
    _preparingToMove = true;
    const CreatureMoveType moveType = defender->HasActiveStatus(SpecialStatusType::Evade)
                                          ? CreatureMoveType::Evade
                                          : defender->DefaultMoveType();
    defender->CombatPushbackSync(combatResult->DefenderPushbackPositions(), this, false, moveType);
}

// The child's result doesn't matter: even after a failed one, this encounter takes its next step.
void TileEncounter::ProcessChildEncounterCompleted(TileEncounterType, TileEncounterResult) {
    ContinueEncounterIfAuthority();
}

void TileEncounter::OnPlayerTakePerilEffectOffTurnComplete(CardEffectResult result) {
    if (result == CardEffectResult::TargetDied)
        FailEncounterIfAuthority();
    else
        ContinueEncounterIfAuthority();
}

// Ending.

void TileEncounter::EndTileEncounter(TileEncounterResult result, TransactionPtr onCompleteTransaction) {
    // OnAbortEncounter cleans up and reports the end itself, so a late end event has only its
    // transaction to complete.
    if (_result == TileEncounterResult::Aborted) return onCompleteTransaction->AcceptAndComplete();
    SetTileActiveTileEncounter(false);
    ResumeTurnTimer();
    OnEndTileEncounter(result);
    AnnounceEnd(onCompleteTransaction);
}

// Shared by real encounters and sims. A poisoned creature that fails loses one health for each
// action point spent: a cost of 3 changes Health by -3, while a teleport spends 0 and is spared.
void TileEncounter::OnEndTileEncounter(TileEncounterResult result) {
    _result = result;
    // A move that went through has poisoned the creature as it entered the tile.
    if (result == TileEncounterResult::Failure && ActionPointsSpent() > 0 &&
        _baseCreature->HasActiveStatus(SpecialStatusType::Poisoned))
        _baseCreature->BaseCreatureStats()->ChangeStatRelative(
            CreatureStatsType::Health, -ActionPointsSpent(),
            {.HealthSource = CreatureHealthChangeSource::Poison});
    _baseCreature->EndTileEncounter();
}

void TileEncounter::AbortEncounter() {
    // Set before the event is processed, so that steps and continuations still on their way stop
    // here at once.
    _result = TileEncounterResult::Aborted;
    NetworkGameEvents::AbortTileEncounter::SyncExact(_instanceId);
}

void TileEncounter::OnAbortEncounter(TransactionPtr onCompleteTransaction) {
    ResumeTurnTimer();
    // On the authority, when the hero on turn isn't its own local player, the timer is ended
    // rather than resumed.
    if (!TimesTurnOf(_baseCreature) && _baseCreature->IsHero() && _baseCreature->IsOnTurn() &&
        BaseGame::Instance()->IsAuthority())
        GameClient::Instance()->EndTurnTimer();
    _baseCreature->EndTileEncounter();
    SetTileActiveTileEncounter(false);
    // Accepted now but completed later: the event stays open until the second transaction, which
    // AnnounceEnd gets after the spawn, has completed.
    onCompleteTransaction->Accept();
    const auto announced =
        SimpleTransaction::Create([onCompleteTransaction] { onCompleteTransaction->Complete(); });
    // The step that would have ended the creature's spawn doesn't come any more.
    _baseCreature->AfterSpawn([this, announced] { AnnounceEnd(announced); });
}

void TileEncounter::ResumeTurnTimer() const {
    // Resumes only what StartEncounter has paused, after 2 seconds if there was a combat or peril
    // and at once otherwise.
    if (TimesTurnOf(_baseCreature) && _pausedTurnTimer)
        GameClient::Instance()->ResumeTurnTimer(_hadCombatOrPeril ? TurnTimerDelay : 0);
}

void TileEncounter::AnnounceEnd(const TransactionPtr& onCompleteTransaction) {
    // Inserted before the message goes out, because a listener may complete the transaction right
    // away.
    onCompleteTransaction->InsertCompleteAction([this] {
        // The action is taken out before it is called, so it runs once at most.
        if (const CompleteAction onComplete = std::exchange(_onComplete, nullptr))
            onComplete(_encounterType, _result);
    });
    Message::End::Send(this, onCompleteTransaction, LogTag::TileEncounter);
    // Without a listener that accepts the transaction, nobody else would complete it.
    CompleteUnlessAccepted(onCompleteTransaction);
}

// The steps still to run.

void TileEncounter::InsertEncounterStates(const std::vector<TileEncounterState>& states) {
    // Inserting A and B before a remaining C gives A, B, C.
    _encounterStateList.insert(_encounterStateList.begin(), states.begin(), states.end());
}

void TileEncounter::RemoveEncounterState(TileEncounterState state) {
    Common::Remove(_encounterStateList, state);
}

// The encounter's tile.

void TileEncounter::ChangeTargetTile(const Tile* tile) {
    const bool wasMarked = _isTileMarked;
    // The old tile is unmarked while _endPos still leads to it. With a null tile the mark is gone
    // and _endPos stays as it was.
    SetTileActiveTileEncounter(false);
    if (!tile) return;
    _endPos = tile->MapPos();
    SetTileActiveTileEncounter(wasMarked);
}

void TileEncounter::SetTileActiveTileEncounter(bool active) {
    Tile* tile = BaseGame::Instance()->TileManager()->GetTile(_endPos);
    // Begin and end calls on a tile must pair up, so asking for the state it already has does
    // nothing.
    if (!tile || active == _isTileMarked) return;
    _isTileMarked = active;
    if (active)
        tile->BeginActiveTileEncounter();
    else
        tile->EndActiveTileEncounter();
}

int TileEncounter::ActionPointsSpent() const {
    // The move type can change during the encounter, so the answer holds for the moment of the
    // call.
    return _creatureMoveType == CreatureMoveType::Teleport ? 0 : _actionPointCost;
}

std::string TileEncounter::ToString() const {
    return Common::Format("[TileEncounter: Id={0}, Creature={1}]", _instanceId, _baseCreature->InstanceId());
}

}  // namespace Veskaran::QuorvelEngine
