/*
 * Keeps decks as counts by card id and answers questions about their size, their make-up and their
 * limits. The totals go through the list of cards that the database can resolve, while the count
 * of a single card reads the stored map directly. Decks are found by name and come into being when
 * first asked for.
 */
#include "client/frontend/gallery/PlayerDeck.h"

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "client/session/MetaGame.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

const HeroAsset* PlayerDeck::HeroAsset() const {
    return GameDatabase::Lookup<QuorvelEngine::HeroAsset>(HeroId);
}

std::vector<PlayerDeck::Entry> PlayerDeck::CardAssets() const {
    std::vector<Entry> entries;
    for (const auto& [id, count] : _serializedCards)
        if (const auto* card = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(id)))
            entries.push_back({card, count});
    return entries;
}

// A card that passes the test adds all its copies: two such entries with counts of 2 and 3 give 5.
template <class Test>
int PlayerDeck::CountWhere(Test test) const {
    int sum = 0;
    for (const Entry& entry : CardAssets())
        if (test(*entry.Card->CardData())) sum += entry.Count;
    return sum;
}

int PlayerDeck::Count() const {
    return CountWhere([](const Card&) { return true; });
}

int PlayerDeck::GetCardTypeCount(CardType type) const {
    return CountWhere([type](const Card& card) { return card.Type() == type; });
}

int PlayerDeck::GetCardSymbolCount(DiceSymbol symbol) const {
    return CountWhere([symbol](const Card& card) { return card.Symbol() == symbol; });
}

int PlayerDeck::GetCardCount(const CardAsset& card) const {
    const auto found = _serializedCards.find(int32_t(card.AssetId()));
    return found == _serializedCards.end() ? 0 : found->second;
}

// Erasing in place of storing 0 keeps each stored count positive, and CardsOfDeck needs that when
// it turns the count into an unsigned size.
void PlayerDeck::SetCardCount(const CardAsset& card, int value) {
    if (value > 0)
        _serializedCards[int32_t(card.AssetId())] = value;
    else
        _serializedCards.erase(int32_t(card.AssetId()));
}

int PlayerDeck::GetMaxCardSymbol(DiceSymbol symbol) const {
    return HeroAsset() ? HeroAsset()->DeckConfig.SymbolToValue(symbol) : 0;
}

PlayerDeckBuilder& PlayerDeckBuilder::Instance() {
    return *MetaGame::Instance()->Service<PlayerDeckBuilder>();
}

// The list holds pointers, so a reference handed out earlier stays valid when a new deck makes the
// list grow.
PlayerDeck& PlayerDeckBuilder::GetDeck(std::string_view deckName) {
    for (const auto& deck : _playerDecks)
        if (deck->Name() == deckName) return *deck;
    return *_playerDecks.emplace_back(std::make_unique<PlayerDeck>(std::string(deckName)));
}

// A card with a count of 3 stands in the result three times in a row. An unknown name creates that
// deck and gives an empty list.
std::vector<QuorvelEngine::GameDatabaseAssetId> PlayerDeckBuilder::CardsOfDeck(const std::string& name) {
    std::vector<QuorvelEngine::GameDatabaseAssetId> cards;
    for (const PlayerDeck::Entry& entry : GetDeck(name).CardAssets())
        cards.insert(cards.end(), size_t(entry.Count), entry.Card->AssetId());
    return cards;
}

}  // namespace Veskaran::QuorvelVantle
