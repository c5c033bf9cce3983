#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

using CardPlace = std::pair<const Card*, const char*>;

// Where each card of the running match lies, in the order of the cards: one in two places comes twice.
inline std::vector<CardPlace> FindCardPlaces() {
    std::vector<CardPlace> places;
    const auto add = [&](const std::vector<Card*>& cards, const char* place) {
        for (const Card* card : cards) places.emplace_back(card, place);
    };
    const BaseGame* game = BaseGame::Instance();
    for (const Deck* deck : game->DeckManager()->AllDecks()) {
        add(deck->Cards(), "Deck");
        add(deck->ExcludedPile(), "Excluded");
        add(deck->DiscardPile(), "Discarded");
        add(deck->ExcludedDiscardPile(), "ExcludedDiscarded");
    }
    for (const Player* player : game->Players()) add(player->Cards(), "Hand");
    for (const Creature* creature : game->Creatures()) add(creature->EquippedCards(), "Equipped");
    for (const Peril* peril : game->TileManager()->AllPerils()) places.emplace_back(peril->Card(), "Peril");
    std::ranges::sort(places, {}, &CardPlace::first);
    return places;
}

// All places of the card, separated by blanks.
inline std::string PlaceOf(const Card* card) {
    std::string text;
    for (const auto& [other, place] : FindCardPlaces())
        if (other == card) text += (text.empty() ? "" : " ") + std::string(place);
    return text;
}

// Fails the running test for every deck card that isn't in exactly one place. Only between match events,
// since a card changes its place within one.
inline void ExpectEveryCardInOnePlace() {
    const std::vector<CardPlace> places = FindCardPlaces();
    for (const Card* card : BaseGame::Instance()->DeckManager()->CardList()) {
        const size_t count = std::ranges::equal_range(places, card, {}, &CardPlace::first).size();
        EXPECT_TRUE(count == 1 || (count == 0 && card->IsTemporary()))
            << card->ToString() << " is in: " << PlaceOf(card);
    }
}

}  // namespace Veskaran::QuorvelEngine
