// How the turn manager leads from phase to phase and from turn to turn. Every step is a match event, and the
// next one is sent when the transaction of the current one completes.

#include "common/logging/Complaints.h"
#include "common/logging/Log.h"
#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// A new authority may end a turn whose end was already on its way.
bool IsTurnOver(const ITurnTaker* turnTaker) {
    // In EndingTurn there is still an end to process, even if the turn taker is gone or already
    // off turn. In other states, an unknown or off-turn one leaves nothing to end.
    return Game::Instance()->GameplayState() != GameplayState::EndingTurn &&
           (!turnTaker || turnTaker->TurnState() == TurnState::OffTurn);
}

}  // namespace

// The handlers registered here carry a turn through its states: activation sets PreparingTurn, the
// start sets StartingTurn and the end sets OffTurn. Moving on in the list then activates the next
// turn taker.
void TurnManager::Init() {
    NetworkGameEvents::StartTurn::RegisterCallback(this, &TurnManager::OnTurnTakerStartTurn);
    NetworkGameEvents::PrepareToEndTurn::RegisterCallback(this, &TurnManager::OnTurnTakerPrepareToEndTurn);
    NetworkGameEvents::EndTurn::RegisterCallback(this, &TurnManager::OnTurnTakerEndTurn);
    NetworkGameEvents::TurnListMoveNext::RegisterCallback(this, &TurnManager::OnTurnListMoveNext);
    NetworkGameEvents::ActivateNewTurnTaker::RegisterCallback(this, &TurnManager::OnActivateNewTurnTaker);
    NetworkGameEvents::PrepareToTakeAction::RegisterCallback(this, &TurnManager::OnPrepareToTakeAction);
}

void TurnManager::SetCircadianPeriod(QuorvelEngine::CircadianPeriod period) {
    // Listeners hear of real changes only; setting the same period again sends nothing.
    if (_circadianPeriod == period) return;
    _circadianPeriod = period;
    Message::CircadianPeriodChanged::Send(period);
}

// Changes the time of day ahead of the phase itself: _currentPhase keeps its old value until
// StartNewPhase, so the period is chosen from _nextPhase.
void TurnManager::PrepareToChangePhase(TransactionPtr preparation) {
    // HasHadTurn counts everybody as done while this flag is set, so it has to fall before the new
    // phase begins.
    _phaseChangeRequired = false;
    SetCircadianPeriod(_nextPhase == PhaseType::Day ? QuorvelEngine::CircadianPeriod::Day1
                                                    : QuorvelEngine::CircadianPeriod::Night1);
    _prepareToChangePhaseTransaction = preparation;
    // Added before the message goes out, because a receiver may complete the preparation while it
    // is being sent. Later the empty pointer tells CompletePhaseChange that there is nothing to
    // wait for.
    preparation->InsertCompleteAction([this] { _prepareToChangePhaseTransaction.reset(); });
    Message::PrepareToChangePhase::Send(_nextPhase, preparation, LogTag::Gameplay);
}

// The authority may be ahead of this peer's own preparation.
void TurnManager::CompletePhaseChange(TransactionPtr transaction) {
    if (!_prepareToChangePhaseTransaction) return transaction->AcceptAndComplete();
    transaction->Accept();
    // The transaction completes together with the preparation. Being inserted last, it runs ahead
    // of the action that clears the pointer.
    CompleteWith(_prepareToChangePhaseTransaction, transaction);
}

void TurnManager::StartNewPhase(TransactionPtr transaction) {
    // At a count of 0 no phase has run yet, so there is none to end. The message has to go out
    // before the next line overwrites the phase that it names.
    if (_phaseCount >= 1) Message::PhaseEnd::Send(_currentPhase, LogTag::Game);
    _currentPhase = _nextPhase;
    _nextPhase = _currentPhase == PhaseType::Day ? PhaseType::Night : PhaseType::Day;
    ++_phaseCount;

    const Game* game = Game::Instance();
    Message::PhaseStartForKing::Send(_currentPhase, LogTag::Game);
    Message::PhaseStart::Send(_currentPhase, game->IsKingAlive(), LogTag::Game);
    if (_currentPhase == PhaseType::Day)
        Message::DayPhaseStart::Send(game->IsKingAlive(), LogTag::Game);
    else
        Message::NightPhaseStart::Send(game->IsKingAlive(), LogTag::Game);
    Message::PhaseChangeComplete::Send(game->IsKingAlive(), transaction);
    // Receivers that need time have accepted during the send above; without any, the phase change
    // completes here.
    CompleteUnlessAccepted(transaction);
}

void TurnManager::OnTurnTakerStartTurn() {
    ITurnTaker* current = Current();
    if (_enabled && current) {
        // A move that came too late for the turn before has been refused.
        for (Tile* tile : Game::Instance()->TileManager()->Tiles()) tile->SetReservedForActiveMovement(false);
        Game::Instance()->StartGameplayState(GameplayState::TakingTurn);
        current->SetTurnState(TurnState::StartingTurn);
        Message::TurnTakerStartTurn::Send(current, LogTag::TurnManager);
        // State and message come first, so that whatever StartTurn sets off already finds the
        // match in TakingTurn.
        current->StartTurn(GameFlowTransaction::Create(GameFlowTransactionType::PlayerStartTurn));
    }
}

void TurnManager::OnPrepareToTakeAction(bool newGameFlowTransaction) {
    ITurnTaker* current = Current();
    if (_enabled && !current) {
        // A match that was saved between two turns goes on with the next one.
        NetworkGameEvents::TurnListMoveNext::SyncRecover();
    } else if (_enabled) {
        // The flow is made on each peer that handles the event, but only the peer hosting the turn
        // taker goes on to ask for an action. It has to exist by then, as the action's encounter
        // is to close it. A turn that was forced to end asks for no action.
        if (newGameFlowTransaction) StartPreparedActionFlow();
        if (current->IsLocalHosted() && !ProcessForcedToEndTurn(current)) AskForAction(current);
    }
}

// The flow belongs to the encounter that the action is going to start. Aborting it ends the turn.
void TurnManager::StartPreparedActionFlow() {
    Creature* creature = CurrentCreature();
    // A new authority may have ended the turn meanwhile; then no encounter would ever close the flow.
    if (!creature || Game::Instance()->GameplayState() == GameplayState::EndingTurn) return;
    auto flow = GameFlowTransaction::Create(GameFlowTransactionType::PrepareToTakeAction);
    creature->SetOnStartTileEncounter(flow);
    // Accepted at once, so that a sender's CompleteUnlessAccepted would leave it open; it stays so
    // until the encounter completes or aborts it.
    flow->Accept();
    flow->InsertAbortAction([this, creature](TransactionPtr) {
        creature->SetOnStartTileEncounter(nullptr);
        // The abort runs on each peer that holds the flow, and one event is enough, so the
        // authority alone sends it. If the turn is ending already, a second request would be
        // pointless.
        if (Game::Instance()->IsAuthority() && Game::Instance()->GameplayState() != GameplayState::EndingTurn)
            NetworkGameEvents::PrepareToEndTurn::SendPeer(_currentTurnTakerId, true);
    });
}

// Gives the turn taker a chance to prepare before it acts. If it accepts the transaction, the
// action waits for its completion; otherwise it follows at once.
void TurnManager::AskForAction(ITurnTaker* turnTaker) {
    const TransactionPtr prepared = SimpleTransaction::Create([turnTaker] {
        // Read when the preparation completes, not when it is asked for, since the turn may have
        // ended during the wait.
        const GameplayState state = Game::Instance()->GameplayState();
        if (turnTaker->IsOnTurn() && state != GameplayState::EndingTurn)
            turnTaker->TakeAction();
        else
            Log::Warn(LogTag::Gameplay,
                      "TurnTaker {0} not taking action in TurnManager.OnPrepareToTakeAction, TurnState: {1}, "
                      "GameplayState: {2}",
                      turnTaker, turnTaker->TurnState(), state);
    });
    turnTaker->PrepareToTakeAction(prepared);
    CompleteUnlessAccepted(prepared);
}

// Carries out the end that StartEndingTurn put off because of an encounter. True means that the
// end has been sent and no action may be asked for.
bool TurnManager::ProcessForcedToEndTurn(ITurnTaker* turnTaker) {
    if (!turnTaker->ForcedToEndTurn()) return false;
    // Cleared before the checks below, so a request that comes too late is used up and can't end a
    // later turn.
    turnTaker->SetForcedToEndTurn(false);
    if (!turnTaker->IsOnTurn() || Game::Instance()->GameplayState() == GameplayState::EndingTurn)
        return false;
    NetworkGameEvents::PrepareToEndTurn::SendPeer(turnTaker->Id(), true);
    return true;
}

void TurnManager::OnTurnTakerPrepareToEndTurn(TurnTakerId turnTakerId, bool turnInterrupted) {
    if (_enabled) {
        // Kept from before StartEndingTurn, which moves the match to EndingTurn. Reading it again
        // further down would log a refusal after each success.
        const GameplayState state = Game::Instance()->GameplayState();
        const bool isCurrent = turnTakerId == _currentTurnTakerId && Current();
        if (isCurrent && state == GameplayState::TakingTurn) StartEndingTurn(turnInterrupted);
        static Common::Complaints complaints;
        if (!isCurrent && complaints.MayWrite())
            Log::Warn(
                "TurnManager.OnTurnTakerPrepareToEndTurn: Ignoring because turnTakerId passed through ({0}) "
                "doesn't equal current turnTakerId({1})",
                turnTakerId, _currentTurnTakerId);
        if (state != GameplayState::TakingTurn && complaints.MayWrite())
            Log::Warn(
                "TurnManager.OnTurnTakerPrepareToEndTurn: Ignoring because Game.Instance.GameplayState ({0}) "
                "doesn't equal GameplayState.TakingTurn",
                state);
    }
}

// Inside an encounter, the turn ends once the encounter is over.
void TurnManager::StartEndingTurn(bool turnInterrupted) {
    Game* game = Game::Instance();
    const Creature* creature = CurrentCreature();
    // The state stays TakingTurn and nothing is sent yet. ProcessForcedToEndTurn finds the flag
    // when the turn taker is next about to act.
    if (creature && creature->CurrentTileEncounter()) return Current()->SetForcedToEndTurn(true);

    game->CompleteGameplayState(GameplayState::TakingTurn);
    game->StartGameplayState(GameplayState::EndingTurn);
    // Checks the authority when it runs, not when it is queued. A peer that has become the
    // authority by then sends the event, and the others do nothing. The unused parameter lets it
    // serve as an abort action, too.
    const auto startEncounter = [game, turnInterrupted](const TransactionPtr&) {
        if (game->IsAuthority())
            NetworkGameEvents::StartTileEncounterEndTurn::SendPeer(game->GenerateInstanceId(),
                                                                   turnInterrupted);
    };
    if (game->IsAuthority()) return startEncounter(nullptr);
    // Should that event be lost with the authority, its successor sends it.
    if (creature && creature->OnStartTileEncounter())
        creature->OnStartTileEncounter()->AppendAbortAction(startEncounter);
}

void TurnManager::OnTurnTakerEndTurn(TurnTakerId turnTakerId, TransactionPtr transaction) {
    // A repeated or late end still completes its transaction, so whoever waits for it can go on,
    // but it changes nothing else.
    if (!_enabled || IsTurnOver(GetTurnTaker(turnTakerId))) return transaction->AcceptAndComplete();
    // Added before the search for the current turn taker. Even if that one has left the match,
    // completing the transaction leaves EndingTurn.
    transaction->InsertCompleteAction(
        [] { Game::Instance()->CompleteGameplayState(GameplayState::EndingTurn); });
    ITurnTaker* current = Current();
    if (!current) return transaction->AcceptAndComplete();
    Message::TurnTakerEndTurn::Send(current, LogTag::TurnManager);
    // The remainder leads from the last period back to the one numbered 0.
    if (current->IncreaseCircadianPeriod())
        SetCircadianPeriod(QuorvelEngine::CircadianPeriod((int(_circadianPeriod) + 1) %
                                                          int(QuorvelEngine::CircadianPeriod::Count)));
    current->SetTurnState(TurnState::OffTurn);
    // An aborted encounter ends the turn without asking for this.
    current->SetForcedToEndTurn(false);
    // The turn taker now decides when the transaction completes, and EndingTurn lasts until then.
    current->EndTurn(transaction);
}

void TurnManager::OnTurnListMoveNext() {
    const ITurnTaker* next = _enabled ? GetNextInTurnList() : nullptr;
    if (next) {
        // True when the last in the list has had its turn. With three entries, index 2 gives 3 ==
        // 3 and the next is the first again; index 1 gives 2 == 3, so the phase goes on.
        const bool phaseChangeRequired = _turnIndex + 1 == int(_turnList.size());
        NetworkGameEvents::ActivateNewTurnTaker::SyncExact(next->Id(), phaseChangeRequired);
    }
}

void TurnManager::OnActivateNewTurnTaker(TurnTakerId newTurnTakerId, bool phaseChangeRequired,
                                         TransactionPtr transaction) {
    ITurnTaker* turnTaker = GetTurnTaker(newTurnTakerId);
    // Somebody may have left between the choice and the arrival of this event. The list is then
    // asked for the next one, so that the match doesn't stand still.
    if (turnTaker && PositionInTurnList(newTurnTakerId) >= 0) {
        ActivateTurnTaker(turnTaker, phaseChangeRequired, transaction);
    } else {
        Log::Warn("No TurnTaker in _turnList with id {0}, moving to next", newTurnTakerId);
        NetworkGameEvents::TurnListMoveNext::SyncRecover();
    }
    CompleteUnlessAccepted(transaction);
}

void TurnManager::ActivateTurnTaker(ITurnTaker* turnTaker, bool phaseChangeRequired,
                                    TransactionPtr transaction) {
    Game* game = Game::Instance();
    // The authority moves to the peer that hosts the player, unless that has left; nobody else's turn moves
    // it.
    if (const Player* player = turnTaker->AsPlayer())
        if (player->Info().HostPlayerId != PlayerId::Invalid && !player->IsDisconnected &&
            player->Info().HostPlayerId != game->AuthorityPlayerId())
            game->NetworkGameEventManager()->SetAuthority(player->Info().HostPlayerId);

    // Index and current id have to change together, as IsTurnListSound expects one to point at the
    // other.
    _turnIndex = PositionInTurnList(turnTaker->Id());
    _phaseChangeRequired = phaseChangeRequired;
    // Taken before SetCurrent, which would otherwise make the newcomer its own predecessor in the
    // message below.
    ITurnTaker* previous = Current();
    SetCurrent(turnTaker);

    // In place before the message is sent, as a receiver may complete the transaction at once. The
    // change is announced while ActivatingTurnTaker still holds, and then that state ends.
    transaction->InsertCompleteAction([game, turnTaker, previous] {
        Message::CurrentTurnTakerChanged::Send(turnTaker, previous, LogTag::TurnManager);
        game->CompleteGameplayState(GameplayState::ActivatingTurnTaker);
    });
    game->StartGameplayState(GameplayState::ActivatingTurnTaker);
    turnTaker->SetTurnState(TurnState::PreparingTurn);
    Message::ActivateNewTurnTaker::Send(turnTaker, transaction, LogTag::TurnManager);
}

}  // namespace Veskaran::QuorvelEngine
