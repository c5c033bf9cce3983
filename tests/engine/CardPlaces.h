#pragma once

#include <gtest/gtest.h>

#include <map>
#include <string>

#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

// Where each card of the running match lies; a card in two places has both, separated by a blank.
inline std::map<const Card*, std::string> FindCardPlaces() {
    std::map<const Card*, std::string> places;
    const auto add = [&](const std::vector<Card*>& cards, const char* place) {
        for (const Card* card : cards)
            places[card] += places[card].empty() ? place : std::string(" ") + place;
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
    for (const Peril* peril : game->TileManager()->AllPerils()) add({peril->Card()}, "Peril");
    return places;
}

// Fails the running test for every deck card that isn't in exactly one place. Only between match events,
// since a card changes its place within one.
inline void ExpectEveryCardInOnePlace() {
    const auto places = FindCardPlaces();
    for (const Card* card : BaseGame::Instance()->DeckManager()->CardList()) {
        const auto place = places.find(card);
        if (card->IsTemporary() && place == places.end()) continue;
        EXPECT_TRUE(place != places.end() && place->second.find(' ') == std::string::npos)
            << card->ToString() << " is in: " << (place == places.end() ? "no place" : place->second);
    }
}

}  // namespace Veskaran::QuorvelEngine
