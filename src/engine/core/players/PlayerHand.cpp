// The ways into a player's hand and out of it. The authority picks the card that is drawn; the event that it
// sends moves the same card on every peer.

#include <functional>

#include "common/util/ListExtensions.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/Deck.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Tells the game to expect a PlayerDrawCard event for this player whose card passes the given
// test. The lambda keeps its own copy of the test, because it may be called after this function
// has returned.
void ExpectDraw(PlayerId playerId, const std::function<bool(CardType)>& isOfDeck) {
    ExpectGameEvent({NetworkGameEvents::PlayerDrawCard::Class(), {EventParameter::Of(playerId)}},
                    [isOfDeck](const NetworkGameEvent& draw) {
                        // The second parameter is the card's instance id, as DrawCardAsAuthority
                        // sends it. The cast is unchecked, so the order and type of the event's
                        // arguments must stay in step with it.
                        const auto card = *static_cast<const InstanceId*>(draw.Params[1].Value.get());
                        return isOfDeck(BaseGame::Instance()->DeckManager()->GetCardType(card));
                    });
}

}  // namespace

Card* Player::FindCardByInstanceId(InstanceId cardInstanceId) const {
    return Common::FindBy(_cards, cardInstanceId, &Card::InstanceId);
}

bool Player::HasCard(const Card* card) const { return Common::Contains(_cards, card); }

void Player::DrawNextCardFromDeck(CardType deckCardType, CardSource cardSource,
                                  CardDisplayState displayState) {
    // The expectation is set before the authority draws, so it is in place by the time the event
    // is sent.
    ExpectDraw(_info.Id, [deckCardType](CardType type) { return type == deckCardType; });
    // The card may come while the player fills his hand himself.
    if (cardSource == CardSource::Draw) ++_handToFill;
    // Other peers stop here with the expectation and the count; the card itself reaches them with
    // the event.
    if (BaseGame::Instance()->IsAuthority())
        DrawNextCardFromDeckAsAuthority(deckCardType, cardSource, displayState);
}

// Draws nothing itself. A capacity of 5 sets five expectations, each met by a card of any type
// that FillsHands accepts.
void Player::ExpectNewHand() const {
    for (int card = 0; card < CardCapacity(); ++card) ExpectDraw(_info.Id, &DeckManager::FillsHands);
}

void Player::DrawNextCardFromDeckAsAuthority(CardType deckCardType, CardSource cardSource,
                                             CardDisplayState displayState) {
    const BaseGame* game = BaseGame::Instance();
    const Deck* deck = game->DeckManager()->GetDeck(deckCardType, _info.Id);
    Card* card = nullptr;
    if (IsLocalNetworkPlayer()) {
        // Peeking leaves the card in the deck; only DrawCardAsAuthority takes it out.
        card = deck ? deck->PeekNextCard() : nullptr;
        // Sent even when there is no deck or no card, so receivers must cope with a null card.
        Message::DrawNextCardFromDeck::Send(this, card, LogTag::Player);
    } else if (deck) {
        // The top card stays for the local human, whose draw shows it.
        const Player* localPlayer = game->LocalPlayer();
        // With A on top of B, another player gets B while the local player is drawing, and A
        // otherwise or when there is no local player.
        card = deck->PeekCardAtIndex(localPlayer && localPlayer->IsDrawingCards() ? 1 : 0);
    }
    if (card) DrawCardAsAuthority(card->InstanceId(), cardSource, displayState);
}

void Player::DrawCardAsAuthority(InstanceId cardInstanceId, CardSource cardSource,
                                 CardDisplayState displayState) {
    // The event goes out only if the deck manager hands over a card, so a failed draw changes no
    // hand.
    if (const Card* card = BaseGame::Instance()->DeckManager()->DrawCardAsAuthority(cardInstanceId, _info.Id))
        NetworkGameEvents::PlayerDrawCard::SendPeer(_info.Id, card->InstanceId(), cardSource, displayState);
}

// Fetches the drawn card by its id and puts it into the hand. The display state comes before the
// source here, the reverse of the event's order.
void Player::OnDrawCard(InstanceId cardInstanceId, CardDisplayState displayState, CardSource cardSource) {
    AddCard(BaseGame::Instance()->DeckManager()->TakeDrawnCardAsClient(cardInstanceId, _info.Id), cardSource,
            displayState);
}

void Player::AddTemporaryCardAsAuthority(GameDatabaseAssetId cardAssetId, CardSource cardSource,
                                         CardDisplayState displayState) {
    // The instance id is generated once, by the caller, and travels in the event, so that every
    // peer gives the new card the same id.
    if (cardAssetId != GameDatabaseAssetId::Invalid)
        NetworkGameEvents::PlayerDrawTemporaryCard::SendPeer(
            _info.Id, cardAssetId, BaseGame::Instance()->GenerateInstanceId(), cardSource, displayState);
}

// DrawNextCardFromDeck has already counted the cards with source Draw, and counting them here
// again would double them. Two drawn cards and one given card raise _handToFill by 3.
void Player::OnAddCard(Card* newCard, CardSource cardSource, CardDisplayState displayState) {
    // Others may have been drawn before it came.
    if (cardSource != CardSource::Draw) ++_handToFill;
    Message::AddCardToHand::Send(this, newCard, displayState, cardSource, LogTag::Player);
}

void Player::RemoveCard(Card* card) {
    BasePlayer::RemoveCard(card);
    Message::RemoveCardFromHand::Send(this, card, LogTag::Player);
}

void Player::DiscardCard(Card* card) {
    BasePlayer::DiscardCard(card);
    Message::DiscardCard::Send(this, card, LogTag::Player);
}

// The message for several cards needs a count of at least 2; for 1 or 0 nothing is sent from here.
void Player::DiscardCards(int count) {
    BasePlayer::DiscardCards(count);
    if (count > 1) Message::DiscardMultipleCards::Send(this, LogTag::Player);
}

// Receivers see a removal and then a discard, but BasePlayer::DiscardCard is not run, so the
// caller decides where the card goes.
void Player::TakeCard(Card* card) {
    RemoveCard(card);
    Message::DiscardCard::Send(this, card, LogTag::Player);
}

// A card that is just being played stays, since it no longer counts as held.
std::vector<Card*> Player::TakeAllCards() {
    // A copy, because TakeCard changes _cards during the loop.
    std::vector<Card*> hand = _cards;
    // Only the copy loses the reserved cards. From A, B and C with B reserved, A and C are taken
    // and returned, and B stays in _cards.
    std::erase_if(hand, std::mem_fn(&Card::ReservedForNetworkEvent));
    for (Card* card : hand) TakeCard(card);
    return hand;
}

void Player::UpdateCardData() {
    for (Card* card : _cards) {
        card->ChangeSymbolTemporarily(BaseCreature());
        card->UpdateCost(Hero());
    }
}

// Leaves the symbols as they are, unlike UpdateCardData.
void Player::UpdateCardCosts() {
    for (Card* card : _cards) card->UpdateCost(Hero());
}

}  // namespace Veskaran::QuorvelEngine
