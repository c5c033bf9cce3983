#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "assets/Forward.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "net/session/SessionHost.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The cards that a player brings to a match under the house rule of own decks.
class PlayerDeck {
public:
    struct Entry {
        const QuorvelEngine::CardAsset* Card;
        int Count;
    };

    // The hero whose limits by symbol the deck keeps.
    QuorvelEngine::GameDatabaseAssetId HeroId;

    explicit PlayerDeck(std::string name = "") : _name(std::move(name)) {}

    const std::string& Name() const { return _name; }
    const QuorvelEngine::HeroAsset* HeroAsset() const;
    // By id. A card that the game doesn't know stays in the deck, but isn't listed or counted.
    std::vector<Entry> CardAssets() const;

    int Count() const;
    int GetCardCount(const QuorvelEngine::CardAsset& card) const;
    // With a value below 1, the card leaves the deck.
    void SetCardCount(const QuorvelEngine::CardAsset& card, int value);
    int GetCardTypeCount(QuorvelEngine::CardType type) const;
    int GetCardSymbolCount(QuorvelEngine::DiceSymbol symbol) const;
    // 0 without a hero.
    int GetMaxCardSymbol(QuorvelEngine::DiceSymbol symbol) const;

private:
    template <class Test>
    int CountWhere(Test test) const;

    std::string _name;
    std::map<int32_t, int> _serializedCards;
};

// Keeps the player's decks for as long as the program runs.
class PlayerDeckBuilder : public Vantle::SceneBehaviour, public SavedDecks {
public:
    static constexpr std::string_view DefaultDeckName = "Default";
    // A smaller deck is filled up with random cards.
    static constexpr int MinCards = 30;

    // Whether the main menu offers the deck builder in place of the gallery.
    bool IsFrontEndDeckBuilder = false;

    static PlayerDeckBuilder& Instance();

    // In the order in which they were first asked for.
    const std::vector<std::unique_ptr<PlayerDeck>>& Decks() const { return _playerDecks; }
    // An empty one for a new name.
    PlayerDeck& GetDeck(std::string_view deckName);
    std::vector<QuorvelEngine::GameDatabaseAssetId> CardsOfDeck(const std::string& name) override;

private:
    std::vector<std::unique_ptr<PlayerDeck>> _playerDecks;
};

}  // namespace Veskaran::QuorvelVantle
