#include "engine/ai/OldAIPlayer.h"

#include "engine/core/GameFlowTransaction.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(OldAIPlayer, AIPlayer)

void OldAIPlayer::PrepareToTakeAction(TransactionPtr onCompleteTransaction) {
    Message::PrepareToTakeAction::Send(this, onCompleteTransaction, LogTag::AI);
    CompleteUnlessAccepted(onCompleteTransaction);
}

void OldAIPlayer::TakeAction() {
    const TransactionPtr endTurn =
        SimpleTransaction::Create([id = Id()] { NetworkGameEvents::PrepareToEndTurn::SendPeer(id, false); });
    Message::PrepareToEndTurn::Send(this, endTurn);
    CompleteUnlessAccepted(endTurn);
}

void OldAIPlayer::DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) {
    AIPlayer::DrawCardsFromDecks(drawCardsTransaction);
    if (!IsLocalHosted()) return;
    const TransactionPtr drawn =
        SimpleTransaction::Create([] { NetworkGameEvents::PlayerDrawCardsFromDecksComplete::SendPeer(); });
    Message::FinishedDrawingCards::Send(this, 0, drawn);
    CompleteUnlessAccepted(drawn);
}

void OldAIPlayer::ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction) {
    AIPlayer::ForceChooseRumour(forceChooseRumourTransaction);
    if (!IsLocalHosted()) return;
    ChooseRandomRumour(Transaction<bool>::Create([playerId = Info().Id](bool isChosen) {
        if (isChosen) NetworkGameEvents::PlayerForceChooseRumourComplete::SendPeer(playerId);
    }));
}

void OldAIPlayer::ConfirmMovementOntoPalace(Tile*, ConfirmationAction processConfirmationAction) {
    processConfirmationAction(true);
}

void OldAIPlayer::ConfirmMovementOntoTileWithEntryCost(Tile*, const StatusEffectTileEntryCost*,
                                                       ConfirmationAction processConfirmationAction) {
    processConfirmationAction(true);
}

}  // namespace Veskaran::QuorvelEngine
