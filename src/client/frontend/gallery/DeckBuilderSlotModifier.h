#pragma once

#include <algorithm>

#include "assets/Forward.h"
#include "common/weak/WeakEvent.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class PlayerDeck;

// Says how many copies of a card a deck has, and adds and removes them.
class DeckBuilderSlotModifier : public Vantle::SceneBehaviour {
public:
    // With the card's symbol.
    inline static Common::WeakEvent<QuorvelEngine::DiceSymbol> EventAdd, EventAddFailed, EventRemove,
        EventRemoveFailed;

    Vantle::WeakReference<Vantle::UIButton> ButtonAdd, ButtonRemove;
    Vantle::WeakReference<Vantle::UIText> CountLabel, RarityLabel;

    void SetCard(PlayerDeck& deck, const QuorvelEngine::CardAsset& cardAsset);

protected:
    void OnWake() override;

private:
    int Count() const;
    int MaxAvailable() const;
    int RemainForSymbol() const;
    int MaxSelectable() const { return std::min(MaxAvailable(), RemainForSymbol() + Count()); }
    QuorvelEngine::DiceSymbol Symbol() const;
    void OnClickButtonAdd();
    void OnClickButtonRemove();
    void Refresh() const;

    PlayerDeck* _deck = nullptr;  // decks are never removed
    const QuorvelEngine::CardAsset* _cardAsset = nullptr;

    SAVED_RECORD(DeckBuilderSlotModifier)
};

}  // namespace Veskaran::QuorvelVantle
