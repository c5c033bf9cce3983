/*
 * Sorts the game's cards into categories and turns a page and slot into a card and back. The
 * sections are kept in the order in which they were added, and page numbers are summed from their
 * sizes at each call, so SetCards needs no renumbering afterwards. A card's count tells its state:
 * negative is new, zero never held, positive known.
 */
#include "client/frontend/gallery/CardPages.h"

#include <algorithm>

#include "assets/CardAssets.h"
#include "data/GameDatabase.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
namespace {

// The save key decides between equal ranks, so the order doesn't depend on how the database lists
// its cards.
template <class Test, class Rank>
CardPages::Cards GalleryCards(Test test, Rank rank) {
    CardPages::Cards cards;
    for (const CardAsset* card : GameDatabase::Instance()->GetDerivedAssets<CardAsset>())
        if (card->EnableInCardGallery && test(*card->CardData())) cards.push_back(card);
    std::ranges::sort(cards, {}, [&](const CardAsset* card) {
        return std::pair(rank(*card->CardData()), card->SaveGameKey());
    });
    return cards;
}

}  // namespace

CardCategory CategoryOf(CardType type) {
    // The cast holds as long as both enums give the types the same numbers.
    return type == CardType::PalacePeril ? CardCategory::KingTreasure : CardCategory(type);
}

CardCategory CategoryOf(DiceSymbol symbol) {
    using enum CardCategory;
    // Indexed by the symbol's number, in another order than the categories. A symbol outside the
    // table gives Invalid.
    constexpr CardCategory InOrderOfSymbols[] = {Rot, Shield, Moon, Sun, Sword, Wyld};
    return size_t(symbol) < std::size(InOrderOfSymbols) ? InOrderOfSymbols[size_t(symbol)] : Invalid;
}

bool IsNewCard(const CardAsset* card) { return card->GetAddToHandCount() < 0; }
bool HasNewCard(std::span<const CardAsset* const> cards) { return std::ranges::any_of(cards, IsNewCard); }

bool HasKnownCard(std::span<const CardAsset* const> cards) {
    // The count serves as a condition, so new cards, with their negative counts, are known as
    // well.
    return std::ranges::any_of(cards, &CardAsset::GetAddToHandCount);
}

CardPages CardPages::ByType(int slotsPerPage) {
    using enum CardCategory;
    // False sorts before true, which puts instant items behind the other items.
    const auto usedUpLast = [](const Card& card) {
        return card.Type() == CardType::Item && card.Action() == CardAction::Instant;
    };
    CardPages pages(slotsPerPage);
    for (CardCategory category : {Item, Spell, Trickery, Follower, Treasure, KingTreasure}) {
        const auto belongs = [category](const Card& card) { return CategoryOf(card.Type()) == category; };
        pages.SetCards(category, GalleryCards(belongs, usedUpLast));
    }
    return pages;
}

CardPages CardPages::BySymbol(int slotsPerPage) {
    using enum CardCategory;
    // By type, and within it the larger count first, hence the minus.
    const auto commonFirst = [](const Card& card) { return std::pair(card.Type(), -card.DeckCount()); };
    CardPages pages(slotsPerPage);
    for (CardCategory category : {Sword, Shield, Sun, Moon, Wyld, Rot}) {
        const auto belongs = [category](const Card& card) {
            return Card::IsCardTypePlayerDeck(card.Type()) && CategoryOf(card.Symbol()) == category;
        };
        pages.SetCards(category, GalleryCards(belongs, commonFirst));
    }
    return pages;
}

void CardPages::SetCards(CardCategory category, Cards cards) {
    const auto known = std::ranges::find(_sections, category, &Section::Category);
    if (known == _sections.end())
        _sections.push_back({category, std::move(cards)});
    else
        known->Content = std::move(cards);
}

std::span<const CardAsset* const> CardPages::CardsOf(CardCategory category) const {
    const auto section = std::ranges::find(_sections, category, &Section::Category);
    if (section == _sections.end()) return {};
    return section->Content;
}

int CardPages::PagesOf(const Section& section) const {
    // Rounds up: with 12 slots, 25 cards give 36 / 12 = 3 pages, and none give 11 / 12 = 0.
    return (int(section.Content.size()) + _slotsPerPage - 1) / _slotsPerPage;
}

int CardPages::FirstPage(CardCategory category) const {
    int page = 0;
    // A category that isn't found runs through all sections and gives the sum of their pages,
    // which is how PageCount works.
    for (const Section& section : _sections) {
        if (section.Category == category) break;
        page += PagesOf(section);
    }
    return page;
}

CardPages::Place CardPages::PlaceToOpen(CardCategory category) const {
    const auto cards = CardsOf(category);
    auto card = std::ranges::find_if(cards, IsNewCard);
    if (card == cards.end()) card = std::ranges::find_if(cards, &CardAsset::GetAddToHandCount);
    const int index = card == cards.end() ? 0 : int(card - cards.begin());
    // Card 27 with 12 slots lies 2 pages after the category's first, in slot 3.
    return {FirstPage(category) + index / _slotsPerPage, index % _slotsPerPage};
}

CardCategory CardPages::CategoryAt(int page) const {
    // Takes off each section's pages until the number falls below 0: page 4 with sections of 3 and
    // 2 pages leaves 1, then -1, so it is in the second.
    for (const Section& section : _sections)
        if (page -= PagesOf(section); page < 0) return section.Category;
    return CardCategory::Invalid;
}

const CardAsset* CardPages::CardAt(int page, int slot) const {
    const CardCategory category = CategoryAt(page);
    const auto cards = CardsOf(category);
    // A slot past the category's last card gives null, which leaves the rest of its last page
    // empty.
    const auto index = size_t((page - FirstPage(category)) * _slotsPerPage + slot);
    return index < cards.size() ? cards[index] : nullptr;
}

}  // namespace Veskaran::QuorvelVantle
