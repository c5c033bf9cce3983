#pragma once

#include <span>
#include <vector>

#include "assets/Forward.h"
#include "common/core/Enum.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// The types of card under their own numbers, and then the symbols.
ENUM(CardCategory, int, Invalid = -1, Follower, Item, Treasure, Spell, Trickery, PalacePeril, KingTreasure,
     PlayerDeck, Sword, Shield, Sun, Moon, Wyld, Rot)

// The palace's perils go with the King's treasures.
CardCategory CategoryOf(QuorvelEngine::CardType type);
CardCategory CategoryOf(QuorvelEngine::DiceSymbol symbol);

// Whether the player hasn't looked at the card since he first held it.
bool IsNewCard(const QuorvelEngine::CardAsset* card);
bool HasNewCard(std::span<const QuorvelEngine::CardAsset* const> cards);

bool HasKnownCard(std::span<const QuorvelEngine::CardAsset* const> cards);

// Cards laid out as in an album: each category begins on a page of its own, and an empty one has no page.
class CardPages {
public:
    using Cards = std::vector<const QuorvelEngine::CardAsset*>;
    struct Place {
        int Page, Slot;
    };

    explicit CardPages(int slotsPerPage = 1) : _slotsPerPage(slotsPerPage) {}
    // All that the gallery shows.
    static CardPages ByType(int slotsPerPage);
    // All that a player's deck may hold.
    static CardPages BySymbol(int slotsPerPage);

    // A new category comes last; a known one keeps its place.
    void SetCards(CardCategory category, Cards cards);
    std::span<const QuorvelEngine::CardAsset* const> CardsOf(CardCategory category) const;

    int PageCount() const { return FirstPage(CardCategory::Invalid); }
    // The first page of the category; for one without cards, the page on which they would begin.
    int FirstPage(CardCategory category) const;
    // The place of the category's first card that is new to the player, or else that he knows, or else of its
    // first.
    Place PlaceToOpen(CardCategory category) const;
    // Invalid and null where there is nothing.
    CardCategory CategoryAt(int page) const;
    const QuorvelEngine::CardAsset* CardAt(int page, int slot) const;

private:
    struct Section {
        CardCategory Category;
        Cards Content;
    };

    int PagesOf(const Section& section) const;

    int _slotsPerPage;
    std::vector<Section> _sections;
};

}  // namespace Veskaran::QuorvelVantle
