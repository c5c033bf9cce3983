#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/messaging/Message.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/cards/CardInstanceData.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"

class Random;

namespace Veskaran::QuorvelEngine {

enum class CardLocation : int;

// The piles of one card type. Only the authority draws, sets aside and shuffles; it tells the others which
// card it was and how the pile lies now.
class Deck : public Common::SavedObject {
public:
    using PileOrder = std::vector<CardNetworkInfo>;

    struct Message {
        struct RecycledAndShuffled : Common::IMessage<RecycledAndShuffled, void(CardType cardType)> {};
    };

    Deck() = default;
    Deck(PlayerId deckPlayerId, QuorvelEngine::CardType cardType);

    QuorvelEngine::CardType CardType() const { return _cardType; }
    PlayerId DeckPlayerId() const { return _deckPlayerId; }

    // The draw pile; its first card is the next one drawn.
    const std::vector<Card*>& Cards() const { return _cards; }
    const std::vector<Card*>& ExcludedPile() const { return _excludedCards; }
    const std::vector<Card*>& DiscardPile() const { return _discardPile; }
    const std::vector<Card*>& ExcludedDiscardPile() const { return _excludedDiscardPile; }
    int CardCount() const { return int(_cards.size()); }

    void AddCard(Card* card);
    void AddToDiscardPile(Card* card);

    Card* PeekNextCard() const { return PeekCardAtIndex(0); }
    Card* PeekCardAtIndex(int index) const;
    Card* PeekCard(InstanceId instanceId, CardLocation location = {}) const;
    Card* PeekCard(GameDatabaseAssetId assetId, CardLocation location = {}) const;
    int GetCardCount(GameDatabaseAssetId assetId) const;

    void Shuffle(Random& random);
    void RecycleDiscardPile();

    // Takes the card off the draw pile for a player who is about to receive it.
    void ReserveDrawnCard(Card* card, PlayerId playerId);
    void DrawCardAsAuthority(Card* card, PlayerId playerId);
    Card* DrawCardAsClient(InstanceId instanceId, PlayerId playerId);
    Card* TakeDrawnCard(InstanceId instanceId) const;
    void DiscardDrawnCard(InstanceId instanceId);
    // Puts the card on top of the draw pile. Cards lie there that the order of another peer doesn't name yet.
    void PutBack(Card* card);
    void PutBackDrawnCard(InstanceId instanceId);

    void ExcludeCard(Card* card, PlayerId playerId);
    void ExcludeCardAsAuthority(Card* card, PlayerId playerId);
    Card* TakeExcludedCard(InstanceId instanceId);
    // Back to the bottom of the draw pile; false when the card isn't set aside or has to stay there.
    bool IncludeCard(InstanceId instanceId);

    // The new order, which only the authority knows.
    std::optional<PileOrder> RecycleDiscardPileAsAuthority();
    void ShuffleDeckAsAuthority();

    PileOrder GetDeckNetworkInfo() const;
    PileOrder GetExcludedCardNetworkInfo() const;
    // Brings the piles into the authority's order. An absent order leaves its pile as it is.
    void SetupDeckFromNetworkInfo(const std::optional<PileOrder>& order,
                                  const std::optional<PileOrder>& excludedOrder, bool recycleDiscardPile);

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

    std::string ToString() const;

private:
    const std::vector<Card*>& GetCardsToSearch(CardLocation location) const;
    std::optional<PileOrder> RecycleIfEmptyAsAuthority();
    void SetupCardInstanceIds(const PileOrder& order, std::vector<Card*>& cards) const;

    QuorvelEngine::CardType _cardType = {};
    PlayerId _deckPlayerId = PlayerId::Invalid;
    std::vector<Card*> _cards;
    std::vector<Card*> _excludedCards;
    std::vector<Card*> _discardPile;
    std::vector<Card*> _excludedDiscardPile;
    // A card stays here after it has reached a hand, and is found by its id.
    std::vector<Card*> _reservedCardsToDraw;

    std::vector<InstanceId> _serializedCardInstanceIds;
    std::vector<InstanceId> _serializedExcludedCardInstanceIds;
    std::vector<InstanceId> _serializedDiscardPileInstanceIds;
    std::vector<InstanceId> _serializedExcludedDiscardPileInstanceIds;

    SAVED_CLASS(Deck)
};

}  // namespace Veskaran::QuorvelEngine
