/*
 * Keeps the piles of one card type and moves cards between them. The authority changes its own
 * piles first and then sends an event that carries the card's id and, after a recycle or shuffle,
 * the new order. The other peers repeat the move and bring their piles into that order through
 * SetupDeckFromNetworkInfo. A drawn card passes through a reserved list, where it is looked up by
 * id until it is delivered, discarded or put back.
 */
#include "engine/cards/Deck.h"

#include <algorithm>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "data/EngineDataManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

// The piles are saved as lists of ids, not as cards. The reserved list isn't among the saved
// members, so a loaded deck knows of no drawn card.
SAVED_MEMBERS(Deck, _cardType, _deckPlayerId, _serializedCardInstanceIds, _serializedExcludedCardInstanceIds,
              _serializedDiscardPileInstanceIds, _serializedExcludedDiscardPileInstanceIds)

namespace {

Card* FindCard(const std::vector<Card*>& cards, InstanceId instanceId) {
    return Common::FindBy(cards, instanceId, &Card::InstanceId);
}

Card* FindCard(const std::vector<Card*>& cards, GameDatabaseAssetId assetId) {
    return Common::FindBy(cards, assetId, &Card::AssetId);
}

Deck::PileOrder OrderOf(const std::vector<Card*>& cards) {
    Deck::PileOrder order;
    for (const Card* card : cards) order.push_back({card->AssetId, card->InstanceId()});
    return order;
}

std::vector<Card*> TakeCardsNotIn(const Deck::PileOrder& order, std::vector<Card*>& cards) {
    // Starts from the whole pile and strikes out what the order names. With a pile of A, B, C and
    // an order of A and C, B is returned and A and C stay in the pile.
    std::vector<Card*> taken = cards;
    for (const CardNetworkInfo& info : order) Common::Remove(taken, FindCard(taken, info.InstanceId));
    for (Card* card : taken) Common::Remove(cards, card);
    return taken;
}

std::vector<InstanceId> IdsOf(const std::vector<Card*>& cards) {
    std::vector<InstanceId> ids;
    for (const Card* card : cards) ids.push_back(card->InstanceId());
    return ids;
}

std::vector<Card*> CardsOf(const std::vector<InstanceId>& ids) {
    // An id the manager has no card for is left out, and the cards after it move up.
    std::vector<Card*> cards;
    for (const InstanceId id : ids)
        if (Card* card = BaseGame::Instance()->DeckManager()->GetCardByInstanceId(id)) cards.push_back(card);
    return cards;
}

std::string ListText(std::string_view heading, const std::vector<Card*>& cards) {
    std::string text = Common::Format("{0}\n", heading);
    for (size_t i = 0; i < cards.size(); ++i) text += Common::Format("Card {0}: {1}\n", i, cards[i]);
    return text;
}

}  // namespace

Deck::Deck(PlayerId deckPlayerId, QuorvelEngine::CardType cardType)
    : _cardType(cardType), _deckPlayerId(deckPlayerId) {}

// The card's own flag picks the pile, and the card goes to the end, so it is drawn last until a
// shuffle.
void Deck::AddCard(Card* card) { (card->ExcludeFromDeck() ? _excludedCards : _cards).push_back(card); }

void Deck::AddToDiscardPile(Card* card) {
    (card->ExcludeFromDeck() ? _excludedDiscardPile : _discardPile).push_back(card);
}

Card* Deck::PeekCardAtIndex(int index) const {
    // An empty pile gives null even for index 0, which is how PeekNextCard reports that nothing is
    // left.
    return index >= 0 && index < CardCount() ? _cards[size_t(index)] : nullptr;
}

const std::vector<Card*>& Deck::GetCardsToSearch(CardLocation location) const {
    // The result is a reference, so the empty list has to outlive the call.
    static const std::vector<Card*> none;
    switch (location) {
        case CardLocation::Included: return _cards;
        case CardLocation::Excluded: return _excludedCards;
        default: return none;
    }
}

Card* Deck::PeekCard(InstanceId instanceId, CardLocation location) const {
    return FindCard(GetCardsToSearch(location), instanceId);
}

Card* Deck::PeekCard(GameDatabaseAssetId assetId, CardLocation location) const {
    return FindCard(GetCardsToSearch(location), assetId);
}

int Deck::GetCardCount(GameDatabaseAssetId assetId) const {
    return int(std::ranges::count_if(_cards, [=](const Card* card) { return card->AssetId == assetId; }));
}

void Deck::Shuffle(Random& random) { random.Shuffle(_cards); }

void Deck::RecycleDiscardPile() {
    // The discards go under the cards that are left, in the order they were thrown away; shuffling
    // is up to the caller. The excluded discard pile isn't recycled.
    _cards.insert(_cards.end(), _discardPile.begin(), _discardPile.end());
    _discardPile.clear();
}

// Drawing and setting aside.

void Deck::ReserveDrawnCard(Card* card, PlayerId playerId) {
    Common::Remove(_cards, card);
    _reservedCardsToDraw.push_back(card);
    card->SetPreferredSkinIndexForPlayer(playerId);
}

void Deck::DrawCardAsAuthority(Card* card, PlayerId playerId) {
    // The card leaves the pile before the check for an empty one. If it was the last and three
    // cards lie in the discard pile, those three are recycled and shuffled, and their order
    // travels with the same event. If cards remain, no order is sent.
    ReserveDrawnCard(card, playerId);
    NetworkGameEvents::DrawCard::SendAsAuthority(_deckPlayerId, _cardType, card->InstanceId(),
                                                 RecycleIfEmptyAsAuthority(), playerId);
}

Card* Deck::DrawCardAsClient(InstanceId instanceId, PlayerId playerId) {
    Card* card = PeekCard(instanceId);
    // A card that isn't found changes nothing here, and the caller learns of it by the null.
    if (card) ReserveDrawnCard(card, playerId);
    return card;
}

Card* Deck::TakeDrawnCard(InstanceId instanceId) const {
    // Only looks the card up; it stays in the reserved list.
    Card* card = FindCard(_reservedCardsToDraw, instanceId);
    Log::CheckWarn(LogTag::Deck, card != nullptr,
                   "Attempted to get drawn card with network id {0}, but it wasn't in the reserved list",
                   instanceId);
    return card;
}

void Deck::DiscardDrawnCard(InstanceId instanceId) {
    Card* card = FindCard(_reservedCardsToDraw, instanceId);
    if (Log::CheckWarn(
            LogTag::Deck, card != nullptr,
            "Attempted to discard drawn card with network id {0}, but it wasn't in the reserved list",
            instanceId))
        AddToDiscardPile(card);
}

void Deck::PutBack(Card* card) { _cards.insert(_cards.begin(), card); }

void Deck::PutBackDrawnCard(InstanceId instanceId) {
    Card* card = FindCard(_reservedCardsToDraw, instanceId);
    // The card must leave the reserved list before it returns to the pile, and an id that isn't
    // reserved is ignored without a warning.
    if (card && Common::Remove(_reservedCardsToDraw, card)) PutBack(card);
}

void Deck::ExcludeCard(Card* card, PlayerId playerId) {
    // Only a card from the draw pile can be set aside; otherwise no pile is touched.
    if (!Common::Remove(_cards, card)) {
        Log::Warn(LogTag::Deck,
                  "Tried to exclude card with instanceId {0}, but _cards does not contain that card.",
                  card->InstanceId());
        return;
    }
    card->SetPreferredSkinIndexForPlayer(playerId);
    _excludedCards.push_back(card);
}

void Deck::ExcludeCardAsAuthority(Card* card, PlayerId playerId) {
    // The event goes out even if ExcludeCard found nothing to move, so the card has to be in the
    // draw pile beforehand. DeckManager checks that with GetDeckToDrawFrom.
    ExcludeCard(card, playerId);
    NetworkGameEvents::ExcludeCard::SendAsAuthority(_deckPlayerId, _cardType, card->InstanceId(),
                                                    RecycleIfEmptyAsAuthority(), playerId);
}

Card* Deck::TakeExcludedCard(InstanceId instanceId) {
    Card* card = FindCard(_excludedCards, instanceId);
    Common::Remove(_excludedCards, card);
    return card;
}

bool Deck::IncludeCard(InstanceId instanceId) {
    Card* card = FindCard(_excludedCards, instanceId);
    // A card flagged to stay out of the deck is refused, and the false keeps DeckManager from
    // telling the peers.
    if (!card || card->ExcludeFromDeck()) return false;
    Common::Remove(_excludedCards, card);
    _cards.push_back(card);
    return true;
}

// The order of the piles.

std::optional<Deck::PileOrder> Deck::RecycleIfEmptyAsAuthority() {
    // Absent means that nothing was recycled. If the discard pile is empty too, the authority
    // returns an order with no entries, which is not the same as an absent one.
    return _cards.empty() ? RecycleDiscardPileAsAuthority() : std::nullopt;
}

std::optional<Deck::PileOrder> Deck::RecycleDiscardPileAsAuthority() {
    BaseGame* game = BaseGame::Instance();
    // Other peers leave their piles alone here and wait for the authority's order.
    if (!game->IsAuthority()) return std::nullopt;
    RecycleDiscardPile();
    Shuffle(game->GameplayRandom());
    Message::RecycledAndShuffled::Send(_cardType, LogTag::Gameplay);
    // Read after the shuffle, since the peers copy exactly this order.
    return GetDeckNetworkInfo();
}

void Deck::ShuffleDeckAsAuthority() {
    BaseGame* game = BaseGame::Instance();
    if (!game->IsAuthority()) return;
    Shuffle(game->GameplayRandom());
    NetworkGameEvents::ShuffleDeck::SendAsAuthority(_deckPlayerId, _cardType, GetDeckNetworkInfo());
}

Deck::PileOrder Deck::GetDeckNetworkInfo() const { return OrderOf(_cards); }
Deck::PileOrder Deck::GetExcludedCardNetworkInfo() const { return OrderOf(_excludedCards); }

void Deck::SetupDeckFromNetworkInfo(const std::optional<PileOrder>& order,
                                    const std::optional<PileOrder>& excludedOrder, bool recycleDiscardPile) {
    if (recycleDiscardPile) {
        // Cards discarded here after the authority recycled are missing from its order and must
        // not slip into the draw pile. With A, B, C discarded and an order naming A and B, C stays
        // a discard. Without an order the whole pile is recycled.
        const std::vector<Card*> discardedSince =
            order ? TakeCardsNotIn(*order, _discardPile) : std::vector<Card*>();
        // Recycling empties the discard pile, so the cards held back are restored after it. It
        // also has to come before the sorting, which looks for the named cards in the draw pile.
        RecycleDiscardPile();
        _discardPile = discardedSince;
    }
    if (order) SetupCardInstanceIds(*order, _cards);
    if (excludedOrder) SetupCardInstanceIds(*excludedOrder, _excludedCards);
    if (recycleDiscardPile) Message::RecycledAndShuffled::Send(_cardType, LogTag::Gameplay);
}

// Copies of one asset are all alike, so any of them may take an id that nobody bears here. Among peers all
// ids are the same from the start, and it could only be one that is still to come.
void Deck::SetupCardInstanceIds(const PileOrder& order, std::vector<Card*>& cards) const {
    const BaseGame& game = *BaseGame::Instance();
    const bool isAmongPeers = game.IsMultiplayer() && !game.NetworkGameEventManager()->IsClientServer();
    std::vector<Card*> sorted;
    for (const CardNetworkInfo& info : order) {
        Card* card = FindCard(cards, info.InstanceId);
        // The fallback by asset is taken only when no card in the whole game has this id;
        // otherwise two cards would share it.
        if (!card && !isAmongPeers && !game.DeckManager()->GetCardByInstanceId(info.InstanceId))
            card = FindCard(cards, info.Id);
        if (!card) {
            Log::Warn(LogTag::Deck,
                      "DeckManager SetupDeck - couldn't find local copy of card with id {0} to match network "
                      "deck!",
                      EngineDataManager::Instance()->LookupAssetIdString(info.Id));
            continue;
        }
        card->SetInstanceId(info.InstanceId);
        // Taken out at once, so that a later entry for the same asset can't match this copy again.
        Common::Remove(cards, card);
        sorted.push_back(card);
    }
    if (!cards.empty())
        Log::Warn(
            LogTag::Deck,
            "DeckManager.SetupDeck - had cards left in deck {0} after sorting to match network data: {1}",
            _cardType, ListText("", cards));
    // Cards the order doesn't name stay in front and are drawn first. A pile of X, B, A with an
    // order of A, B becomes X, A, B.
    cards.insert(cards.end(), sorted.begin(), sorted.end());
}

// Saving and text.

void Deck::OnSaveGamePreSerialize() {
    // The ids are listed in pile order, so the order of drawing survives the save.
    _serializedCardInstanceIds = IdsOf(_cards);
    _serializedExcludedCardInstanceIds = IdsOf(_excludedCards);
    _serializedDiscardPileInstanceIds = IdsOf(_discardPile);
    _serializedExcludedDiscardPileInstanceIds = IdsOf(_excludedDiscardPile);
}

void Deck::OnSaveGameDeserialized() {
    // The manager must have rebuilt its cards by now, because the ids are looked up there.
    _cards = CardsOf(_serializedCardInstanceIds);
    _excludedCards = CardsOf(_serializedExcludedCardInstanceIds);
    _discardPile = CardsOf(_serializedDiscardPileInstanceIds);
    _excludedDiscardPile = CardsOf(_serializedExcludedDiscardPileInstanceIds);
}

std::string Deck::ToString() const {
    return Common::Format(
               "[Deck type: {0} cardCount:{1} excludedCardCount:{2} discardPileCount:{3} "
               "excludedDiscardPileCount:{4}]\n",
               _cardType, _cards.size(), _excludedCards.size(), _discardPile.size(),
               _excludedDiscardPile.size()) +
           ListText("_cards:", _cards) + ListText("_excludedCards:", _excludedCards) +
           ListText("_discardPile:", _discardPile) + ListText("_excludedDiscardPile:", _excludedDiscardPile);
}

}  // namespace Veskaran::QuorvelEngine
