// The chain of steps that leads from phase to phase and from turn to turn: a step lasts until its transaction
// completes, and its completion sends the next one.

#include "common/logging/Log.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileEncounterManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/NPCManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Each state goes on from where it stopped: an interrupted turn must still prepare to end, while
// one already ending needs only EndTurn. Other states, or no current turn taker, send nothing.
void EndInterruptedTurn(GameplayState state, const ITurnTaker* current) {
    if (!current) return;
    if (state == GameplayState::TakingTurn)
        NetworkGameEvents::PrepareToEndTurn::SendPeer(current->Id(), true);
    else if (state == GameplayState::EndingTurn)
        NetworkGameEvents::EndTurn::SendPeer(current->Id());
}

}  // namespace

// The flag stays set until CompleteGameplayState, which lets AbortCurrentGameFlow tell a running
// step from a gap between two steps.
void Game::StartGameplayState(QuorvelEngine::GameplayState state) {
    _gameplayState = state;
    _currentGameplayStateProcessing = true;
}

// Must be called before the transaction is handed to anyone who could complete it, or the next
// step might be sent before this one is recorded.
void Game::StartGameplayStateUntil(const TransactionPtr& transaction, QuorvelEngine::GameplayState state) {
    StartGameplayState(state);
    // The state is captured by value, so the completion names its own step even if _gameplayState
    // has changed since.
    transaction->InsertCompleteAction([this, state] { CompleteGameplayState(state); });
}

void Game::CompleteGameplayState(QuorvelEngine::GameplayState state) {
    if (state == _gameplayState)
        _currentGameplayStateProcessing = false;
    else
        Log::Warn("Trying to complete state {0}, but current state is {1}", state, _gameplayState);
    // Cleared before the next step is sent, so that a step which starts at once isn't wiped out
    // again.
    _gameplayState = QuorvelEngine::GameplayState::None;
    SendNextStep(state);
}

// A new phase runs through ChangePhaseComplete, StartNewPhase, StartRound and StartTurn, each sent
// when the one before is done. After a turn, TurnListMoveNext leads on to the next turn or the
// next phase.
void Game::SendNextStep(QuorvelEngine::GameplayState completedState) {
    using State = QuorvelEngine::GameplayState;
    switch (completedState) {
        case State::ChangePhaseBeginning:
            NetworkGameEvents::ChangePhaseComplete::SyncRecover(_turnManager->CurrentPhase());
            break;
        case State::ChangePhaseCompleting: NetworkGameEvents::StartNewPhase::SyncRecover(); break;
        case State::StartingNewPhase:
            // The match ends with the King.
            if (_state == GameState::End || !IsKingAlive()) break;
            // The first day has turn index 0 and gets no dawn guards. From index 1 on they are
            // spawned before the round starts.
            if (_turnManager->CurrentPhase() == PhaseType::Day && TurnIndex() >= 1)
                _npcManager->SpawnDawnKingsGuards();
            NetworkGameEvents::StartRound::SyncRecover();
            break;
        case State::StartingRound: NetworkGameEvents::StartTurn::SyncRecover(); break;
        case State::EndingTurn: NetworkGameEvents::TurnListMoveNext::SyncRecover(); break;
        case State::ActivatingTurnTaker:
            // Asked only now, as the move through the turn list may have used up the phase.
            if (_turnManager->PhaseChangeRequired())
                NetworkGameEvents::ChangePhaseBegin::SyncRecover();
            else
                NetworkGameEvents::StartTurn::SyncRecover();
            break;
        // Nothing follows by itself: a turn is ended by its own events, and None means that no
        // step was running.
        case State::TakingTurn:
        case State::None: break;
    }
}

// An aborted flow sends the next step itself. Where there was none, that step was lost with its sender, or
// the match is between two steps.
void Game::AbortCurrentGameFlow(TransactionPtr transaction) {
    // Encounters leave the list as they are aborted.
    const std::vector<TileEncounter*> encounters = _tileEncounterManager->ActiveTileEncounterList();
    // Held by a shared pointer of our own, since aborting the encounters may replace or clear the
    // active flow.
    const std::shared_ptr<IGameFlowTransaction> flow = _activeGameFlowTransaction;
    for (TileEncounter* encounter : encounters) encounter->AbortEncounter();
    if (flow) flow->Abort(transaction);
    _tileEncounterManager->AbortKeptFlows(transaction);
    // Between two steps, the last recorded state is completed so that its successor is sent. If
    // that state is None, nothing follows.
    if (!_currentGameplayStateProcessing)
        CompleteGameplayState(_gameplayState);
    else if (encounters.empty() && !flow && IsAuthority())
        EndInterruptedTurn(_gameplayState, _turnManager->Current());
}

// The queue moves on while the preparation runs.
void Game::OnChangePhaseBegin() {
    // A transaction of its own, so that the event's completion doesn't depend on the preparation.
    const TransactionPtr preparation = SimpleTransaction::Create();
    StartGameplayStateUntil(preparation, QuorvelEngine::GameplayState::ChangePhaseBeginning);
    _turnManager->PrepareToChangePhase(preparation);
}

void Game::OnChangePhaseComplete(PhaseType, TransactionPtr transaction) {
    StartGameplayStateUntil(transaction, QuorvelEngine::GameplayState::ChangePhaseCompleting);
    _turnManager->CompletePhaseChange(transaction);
}

void Game::OnStartNewPhase(TransactionPtr transaction) {
    StartGameplayStateUntil(transaction, QuorvelEngine::GameplayState::StartingNewPhase);
    _turnManager->StartNewPhase(transaction);
}

void Game::OnStartRound(TransactionPtr transaction) {
    // Updated before the message goes out, so that receivers see the order of the new round.
    _turnManager->UpdateTurnList();
    _turnManager->LogTurnList();
    StartGameplayStateUntil(transaction, QuorvelEngine::GameplayState::StartingRound);
    Message::StartRound::Send(transaction, LogTag::Gameplay);
    CompleteUnlessAccepted(transaction);
}

// Saving isn't a gameplay state, so its completion sends no next step.
void Game::OnRequestSave(TransactionPtr transaction) {
    Message::RequestSave::Send(transaction);
    CompleteUnlessAccepted(transaction);
}

}  // namespace Veskaran::QuorvelEngine
