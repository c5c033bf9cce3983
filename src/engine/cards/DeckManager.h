#pragma once

#include <optional>
#include <vector>

#include "common/core/OrderedMap.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/cards/CardInstanceData.h"
#include "engine/cards/Deck.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"

class Random;

namespace Veskaran::QuorvelEngine {

enum class DealCardsMethod : int;

// Knows every card of the match and keeps the five core decks. A deck card is in exactly one place: a pile of
// its deck, a hand, an equipment slot or a peril. A temporary card never enters a deck.
class DeckManager : public Common::SavedObject {
public:
    using PileOrder = Deck::PileOrder;

    void Init();
    void Reset();

    // Builds the cards and decks; called alike on every peer.
    void Setup(const std::vector<const Card*>& cards, bool shuffleDecks, Random& random);

    Deck* ItemDeck() const { return _itemDeck; }
    Deck* TrickeryDeck() const { return _trickeryDeck; }
    Deck* SpellDeck() const { return _spellDeck; }
    Deck* TreasureDeck() const { return _treasureDeck; }
    Deck* FollowerDeck() const { return _followerDeck; }
    // By ascending card type.
    std::vector<Deck*> AllDecks() const;
    // The core deck of that type, whoever asks; null for types without one.
    Deck* GetDeck(CardType cardType, PlayerId playerId = PlayerId::Invalid) const;

    // Every card of the match in the order of creation.
    const std::vector<Card*>& CardList() const { return _cardList; }
    Card* GetCardByInstanceId(InstanceId instanceId) const;
    CardType GetCardType(GameDatabaseAssetId assetId) const;
    CardType GetCardType(InstanceId instanceId) const;

    Card* PeekNextCardFromDeck(CardType cardType, PlayerId playerId = PlayerId::Invalid) const;
    Card* PeekCard(GameDatabaseAssetId assetId, CardLocation location, PlayerId playerId) const;
    Card* PeekCard(InstanceId instanceId, CardLocation location) const;
    int GetCardCount(GameDatabaseAssetId assetId) const;
    GameDatabaseAssetId GetRandomCardAssetId(CardType cardType) const;
    // The cards of each category, once for every copy in the match.
    const Common::OrderedMap<RandomGrantedCardCategory, std::vector<GameDatabaseAssetId>>&
    RandomGrantedCardCategoryDictionary() const {
        return _randomGrantedCardCategoryDictionary;
    }

    // Whether hands are filled up from the deck of that type.
    static bool FillsHands(CardType cardType);
    // Called on every peer; the authority deals.
    void DealStartCards(Player* player, DealCardsMethod method);

    Card* DrawCardAsAuthority(InstanceId instanceId, PlayerId playerId);
    // Whether the card was drawn last, and nobody has got it yet.
    bool IsToBeGiven(InstanceId instanceId) const { return instanceId == _cardToGive; }
    Card* TakeDrawnCardAsClient(InstanceId instanceId, PlayerId playerId);

    void ExcludeCardAsAuthority(InstanceId instanceId, PlayerId playerId);
    Card* TakeExcludedCard(InstanceId instanceId, PlayerId playerId);
    void IncludeCardAsAuthority(InstanceId instanceId, PlayerId playerId);

    Card* CreateTemporaryCard(GameDatabaseAssetId assetId, InstanceId instanceId);
    Card* CreateTemporaryCardAsAuthority(GameDatabaseAssetId assetId, InstanceId instanceId,
                                         PlayerId playerId);

    void GiveDiscardedCard(Card* card, PlayerId playerId);
    void GiveDiscardedCards(const std::vector<Card*>& cards, PlayerId playerId);

    void RecycleDiscardPileAsAuthority(CardType cardType, PlayerId playerId);
    // For sequences that every peer runs alike.
    void RecycleDiscardPileSync(CardType cardType);

    void OnSaveGamePreSerialize();
    // Takes out of a save that has been read the cards that have left the content since, and adds their ids.
    void DropGoneCards(std::vector<InstanceId>& gone);
    void OnSaveGameDeserialized();

private:
    void AddCopies(const Card* card);
    Card* AddCard(const Card& card, const CardInstanceData& instanceData);
    void BuildRandomGrantedCardCategories();
    Deck* GetDeckToDrawFrom(const Card* card, PlayerId playerId) const;

    void OnShuffleDeck(PlayerId deckPlayerId, CardType cardType, const PileOrder& order);
    void OnSetupDeck(PlayerId deckPlayerId, CardType cardType, const std::optional<PileOrder>& order,
                     const std::optional<PileOrder>& excludedOrder, bool discardRecycled);
    void OnSetupPlayerDeck();
    void OnExcludeCard(PlayerId deckPlayerId, CardType cardType, InstanceId instanceId,
                       const std::optional<PileOrder>& order, PlayerId playerId);
    void OnIncludeCard(PlayerId playerId, CardType cardType, InstanceId instanceId);
    void OnDrawCard(PlayerId deckPlayerId, CardType deckCardType, InstanceId instanceId,
                    const std::optional<PileOrder>& order, PlayerId playerId);
    void OnCreateTemporaryCard(PlayerId playerId, GameDatabaseAssetId assetId, InstanceId instanceId);

    Deck* _itemDeck = nullptr;
    Deck* _trickeryDeck = nullptr;
    Deck* _spellDeck = nullptr;
    Deck* _treasureDeck = nullptr;
    Deck* _followerDeck = nullptr;
    std::vector<Card*> _cardList;
    InstanceId _cardToGive;
    Common::OrderedMap<RandomGrantedCardCategory, std::vector<GameDatabaseAssetId>>
        _randomGrantedCardCategoryDictionary;
    Common::OrderedMap<CardInstanceData, GameDatabaseAssetId> _serializedCardInfoDictionary;

    SAVED_CLASS(DeckManager)
};

}  // namespace Veskaran::QuorvelEngine
