// What a player does as a turn taker, and how it answers the requests that its hero's encounters make on the
// way. Everything runs on every peer; the authority sends the events by which all go on.

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "engine/board/TileEncounterManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/QuestManager.h"
#include "engine/quests/Rumour.h"

namespace Veskaran::QuorvelEngine {

namespace {

// A field is emptied before what it held runs, which may set it anew.
template <class TransactionType, class... Result>
void CompletePending(std::shared_ptr<TransactionType>& pending, Result... result) {
    if (const auto transaction = std::exchange(pending, nullptr)) transaction->Complete(result...);
}

}  // namespace

void Player::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    ++_selfTurnCount;
    _completeStartTurnTransaction = startTurnTransaction;
    startTurnTransaction->InsertCompleteAction([this] {
        // Outside an event the encounter may be over before this returns, and must not complete it again.
        if (std::exchange(_completeStartTurnTransaction, nullptr))
            BaseGame::Instance()->TileEncounterManager()->BeginTurnAsAuthority();
    });
    // An encounter that has begun goes on to the end of the turn by itself.
    startTurnTransaction->InsertAbortAction([this](const TransactionPtr&) {
        if (BaseGame::Instance()->IsAuthority() && !_creature->CurrentTileEncounter())
            NetworkGameEvents::PrepareToEndTurn::SendPeer(Id(), true);
    });
    Message::StartTurn::Send(this, startTurnTransaction, LogTag::Player);
    if (startTurnTransaction->Accepted()) return;

    // At the other peers the start stays open until the encounter that the authority starts is over.
    startTurnTransaction->Accept();
    if (BaseGame::Instance()->IsAuthority()) startTurnTransaction->Complete();
}

void Player::ProcessTurnStarted(TileEncounterType, TileEncounterResult encounterResult) {
    SetTurnState(QuorvelEngine::TurnState::TakingTurn);
    const GameFlowTransactionPtr startTurn = std::exchange(_completeStartTurnTransaction, nullptr);
    if (startTurn && startTurn->IsPending()) startTurn->Complete();
    ContinueTurnAsAuthority(encounterResult);
}

void Player::ProcessActionCompleted(TileEncounterType, TileEncounterResult encounterResult) {
    if (IsOnTurn() && BaseGame::Instance()->GameplayState() != GameplayState::EndingTurn)
        ContinueTurnAsAuthority(encounterResult);
}

// Somebody's departure aborts encounters. The human on turn, who leads the match then, keeps the turn.
void Player::ContinueTurnAsAuthority(TileEncounterResult encounterResult) {
    if (!BaseGame::Instance()->IsAuthority()) return;
    if (encounterResult == TileEncounterResult::Aborted && !IsLocalHumanPlayer())
        NetworkGameEvents::PrepareToEndTurn::SendPeer(Id(), true);
    else
        NetworkGameEvents::PrepareToTakeAction::SendPeer(true);
}

void Player::ProcessTurnEnded(TileEncounterType, TileEncounterResult) {
    if (BaseGame::Instance()->IsAuthority()) NetworkGameEvents::EndTurn::SendPeer(Id());
}

void Player::EndTurn(TransactionPtr completeEndTurnTransaction) {
    if (_creature) _creature->CreatureStats()->ResetActionPoints();
    Message::EndTurn::Send(this, LogTag::Gameplay);
    QuestManager* questManager = BaseGame::Instance()->QuestManager();
    if (questManager->PlayerShouldCalculateRumours(this)) questManager->CalculateRumoursForPlayer(this);
    CompleteUnlessAccepted(completeEndTurnTransaction);
}

void Player::OnDeathEnd(QuorvelEngine::Creature* creature) {
    if (creature != _creature) return;
    if (IsOnTurn())
        _creature->CreatureStats()->ClearActionPoints();
    else
        _creature->CreatureStats()->ResetActionPoints();
}

void Player::DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) {
    _drawCardsTransaction = drawCardsTransaction;
    _handToFill = CardCapacity();
    drawCardsTransaction->Accept();
    Message::CardDrawStarted::Send(this, LogTag::Player);
}

void Player::DrawCardsFromDecksComplete() {
    Message::CardDrawEnded::Send(this, LogTag::Player);
    CompletePending(_drawCardsTransaction);
}

void Player::ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction) {
    if (!forceChooseRumourTransaction) return;
    _forceChooseRumourTransaction = forceChooseRumourTransaction;
    forceChooseRumourTransaction->Accept();
}

void Player::ForceChooseRumourComplete() { CompletePending(_forceChooseRumourTransaction); }

void Player::ChooseRandomRumour(ResultTransactionPtr<bool> chooseRumourTransaction) {
    const PlayerQuestData* questData = BaseGame::Instance()->QuestManager()->GetPlayerQuestData(this);
    if (questData && questData->HasRumours())
        return RequestSelectRumour(PickRumour(*questData->CurrentRumours), chooseRumourTransaction);

    const bool isAbsent = !questData || !questData->CurrentRumours;
    Log::Warn("{0}.ChooseRandomRumour failed to select a rumour - Current Rumours for player {1} was {2}",
              IsAIPlayer() ? "AIPlayer" : "Player", this, isAbsent ? "null" : "empty");
    // The rumours may have gone since the choice was asked for. The match doesn't wait for one that nobody
    // can make.
    if (chooseRumourTransaction) chooseRumourTransaction->AcceptAndComplete(true);
}

Rumour* Player::PickRumour(const std::vector<Rumour*>& rumours) const {
    return BaseGame::Instance()->GameplayRandom().Pick(rumours);
}

void Player::RequestSelectRumour(Rumour* rumour, ResultTransactionPtr<bool> onCompleteTransaction) {
    _rumourCompleteTransaction = onCompleteTransaction;
    if (onCompleteTransaction) onCompleteTransaction->Accept();
    BaseGame::Instance()->QuestManager()->RequestSelectRumour(this, rumour);
}

void Player::QuestSpawnCompleted(bool success) { CompletePending(_rumourCompleteTransaction, success); }

void Player::ConfirmMovementOntoPalace(Tile*, ConfirmationAction processConfirmationAction) {
    _processMovementConfirmationAction = std::move(processConfirmationAction);
}

void Player::ConfirmMovementOntoTileWithEntryCost(Tile*, const StatusEffectTileEntryCost*,
                                                  ConfirmationAction processConfirmationAction) {
    _processMovementConfirmationAction = std::move(processConfirmationAction);
}

void Player::ProcessMovementConfirmation(bool confirmed) {
    const ConfirmationAction action = std::exchange(_processMovementConfirmationAction, nullptr);
    if (action) action(confirmed);
}

}  // namespace Veskaran::QuorvelEngine
