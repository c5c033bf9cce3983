#include "engine/cards/Deck.h"

#include "engine/cards/Card.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(Deck, _cardType, _deckPlayerId, _serializedCardInstanceIds, _serializedExcludedCardInstanceIds,
              _serializedDiscardPileInstanceIds, _serializedExcludedDiscardPileInstanceIds)

Deck::Deck(PlayerId deckPlayerId, QuorvelEngine::CardType cardType)
    : _cardType(cardType), _deckPlayerId(deckPlayerId) {}

void Deck::AddCard(Card* card) { (card->ExcludeFromDeck() ? _excludedCards : _cards).push_back(card); }
void Deck::AddToDiscardPile(Card* card) {
    (card->ExcludeFromDeck() ? _excludedDiscardPile : _discardPile).push_back(card);
}
Card* Deck::PeekCardAtIndex(int index) const {
    return index >= 0 && index < CardCount() ? _cards[size_t(index)] : nullptr;
}
Card* Deck::PeekCard(InstanceId, CardLocation) const { return nullptr; }
Card* Deck::PeekCard(GameDatabaseAssetId, CardLocation) const { return nullptr; }
int Deck::GetCardCount(GameDatabaseAssetId) const { return 0; }
void Deck::Shuffle(Random&) {}
void Deck::RecycleDiscardPile() {}
void Deck::ReserveDrawnCard(Card*, PlayerId) {}
void Deck::DrawCardAsAuthority(Card*, PlayerId) {}
Card* Deck::DrawCardAsClient(InstanceId, PlayerId) { return nullptr; }
Card* Deck::TakeDrawnCard(InstanceId) const { return nullptr; }
void Deck::DiscardDrawnCard(InstanceId) {}
void Deck::ExcludeCard(Card*, PlayerId) {}
void Deck::ExcludeCardAsAuthority(Card*, PlayerId) {}
Card* Deck::TakeExcludedCard(InstanceId) { return nullptr; }
bool Deck::IncludeCard(InstanceId) { return false; }
std::optional<Deck::PileOrder> Deck::RecycleDiscardPileAsAuthority() { return {}; }
void Deck::ShuffleDeckAsAuthority() {}
Deck::PileOrder Deck::GetDeckNetworkInfo() const { return {}; }
Deck::PileOrder Deck::GetExcludedCardNetworkInfo() const { return {}; }
void Deck::SetupDeckFromNetworkInfo(const std::optional<PileOrder>&, const std::optional<PileOrder>&, bool) {}
void Deck::OnSaveGamePreSerialize() {}
void Deck::OnSaveGameDeserialized() {}
std::string Deck::ToString() const { return {}; }

}  // namespace Veskaran::QuorvelEngine
