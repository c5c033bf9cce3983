/*
 * Turns each decision of the seat into a message for the client and the client's answer into a
 * network event. The requests for a draw, a rumour or a confirmation run Player's version first,
 * then send a message with a transaction whose completion sends the event. The answer therefore
 * returns through the event rather than as a return value. Turn timers are run by the authority
 * alone.
 */
#include "engine/core/players/LocalPlayer.h"

#include "engine/core/BaseGame.h"
#include "engine/core/GameClient.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/StatusEffectConfig.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(LocalPlayer, Player)

void LocalPlayer::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    if (BaseGame::Instance()->IsAuthority()) GameClient::Instance()->StartNewTurnTimer();
    Player::StartTurn(startTurnTransaction);
}

void LocalPlayer::EndTurn(TransactionPtr completeEndTurnTransaction) {
    if (BaseGame::Instance()->IsAuthority()) GameClient::Instance()->EndTurnTimer();
    Player::EndTurn(completeEndTurnTransaction);
}

// When no listener accepts the transaction it is completed right here, so a match without a client
// listening does not stall before the action.
void LocalPlayer::PrepareToTakeAction(TransactionPtr onCompleteTransaction) {
    Message::PrepareToTakeAction::Send(onCompleteTransaction, LogTag::Gameplay);
    CompleteUnlessAccepted(onCompleteTransaction);
}

void LocalPlayer::TakeAction() { Message::TakeAction::Send(LogTag::Player); }

void LocalPlayer::DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) {
    Player::DrawCardsFromDecks(drawCardsTransaction);
    const TransactionPtr drawn =
        SimpleTransaction::Create([] { NetworkGameEvents::PlayerDrawCardsFromDecksComplete::SendPeer(); });
    // The client is told how many cards the hand may hold, not how many to draw: with Wits of 5
    // and three cards in hand it receives 5.
    Message::DrawCardsFromDecks::Send(CardCapacity(), drawn, LogTag::Player);
}

void LocalPlayer::ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction) {
    Player::ForceChooseRumour(forceChooseRumourTransaction);
    // The id is captured by value, so a late answer does not reach back into this object. An
    // answer of false sends no event.
    const auto chosen = Transaction<bool>::Create([playerId = Info().Id](bool isChosen) {
        if (isChosen) NetworkGameEvents::PlayerForceChooseRumourComplete::SendPeer(playerId);
    });
    // After the first turn of a match with others nobody waits for a human to read.
    const BaseGame* game = BaseGame::Instance();
    // In a multiplayer match the client is asked while TurnIndex is 0, and from 1 on the choice is
    // random. Alone, the human is asked on every turn.
    if (game->IsMultiplayer() && game->TurnIndex() != 0)
        ChooseRandomRumour(chosen);
    else
        Message::ForceChooseRumour::Send(chosen);
}

void LocalPlayer::ConfirmMovementOntoPalace(Tile* tile, ConfirmationAction processConfirmationAction) {
    // Player gets the action before the question goes out, because the answer can come within this
    // very call when nobody accepts the message.
    Player::ConfirmMovementOntoPalace(tile, std::move(processConfirmationAction));
    const ResultTransactionPtr<bool> confirmation = MoveConfirmation();
    Message::ConfirmMovementOntoPalace::Send(tile, confirmation, LogTag::TileEncounter);
    // Here true is the answer given when nobody listens: the move counts as confirmed and still
    // goes out as an event.
    CompleteUnlessAccepted(confirmation, true);
}

void LocalPlayer::ConfirmMovementOntoTileWithEntryCost(Tile* tile, const StatusEffectTileEntryCost* entryCost,
                                                       ConfirmationAction processConfirmationAction) {
    Player::ConfirmMovementOntoTileWithEntryCost(tile, entryCost, std::move(processConfirmationAction));
    // Needs a creature, which is dereferenced unchecked. The result selects the text and is also
    // passed on by itself, so the client need not read it from the description.
    const bool canAfford = entryCost->CanAfford(*Creature());
    const std::string& description = canAfford ? entryCost->ConfirmationCanAffordDescription
                                               : entryCost->ConfirmationCantAffordDescription;
    const ResultTransactionPtr<bool> confirmation = MoveConfirmation();
    Message::ConfirmMovementOntoTile::Send(tile, entryCost->ConfirmationTitle, description, canAfford,
                                           confirmation, LogTag::TileEncounter);
    CompleteUnlessAccepted(confirmation, true);
}

ResultTransactionPtr<bool> LocalPlayer::MoveConfirmation() const {
    // A refusal is sent as well as a consent, so the peers learn of either outcome.
    return Transaction<bool>::Create([playerId = Info().Id](bool isConfirmed) {
        NetworkGameEvents::ProcessPlayerMoveConfirmation::SendPeer(playerId, isConfirmed);
    });
}

}  // namespace Veskaran::QuorvelEngine
