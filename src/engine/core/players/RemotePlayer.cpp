#include "engine/core/players/RemotePlayer.h"

#include "engine/core/GameFlowTransaction.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(RemotePlayer, Player)

void RemotePlayer::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    _remotePlayerState = QuorvelEngine::RemotePlayerState::OnTurn;
    Player::StartTurn(startTurnTransaction);
}

void RemotePlayer::EndTurn(TransactionPtr completeEndTurnTransaction) {
    Player::EndTurn(completeEndTurnTransaction);
    _remotePlayerState = QuorvelEngine::RemotePlayerState::OffTurn;
}

void RemotePlayer::PrepareToTakeAction(TransactionPtr onCompleteTransaction) {
    if (onCompleteTransaction) onCompleteTransaction->AcceptAndComplete();
}

void RemotePlayer::DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) {
    Player::DrawCardsFromDecks(drawCardsTransaction);
    _remotePlayerState = QuorvelEngine::RemotePlayerState::DrawingCards;
}

void RemotePlayer::ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction) {
    Player::ForceChooseRumour(forceChooseRumourTransaction);
    _remotePlayerState = QuorvelEngine::RemotePlayerState::ChoosingRumour;
}

}  // namespace Veskaran::QuorvelEngine
