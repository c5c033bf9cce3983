/*
 * Declares a teller whose private handlers are hooked to player messages by the constructor, so
 * building one is all its owner has to do; the three ways of playing a card share TellPlay.
 */
#pragma once

#include "engine/Forward.h"
#include "terminal/teller/Teller.h"

namespace Veskaran::QuorvelEngine {

// Tells the cards that are played, worn and laid in wait.
class CardTeller : Teller {
public:
    explicit CardTeller(Telling& telling);

private:
    void OnEquipCard(Player* player, Card* card);
    void OnForceEquipCard(Player* player, Card* card);
    void OnPlayCardOnCreature(ITurnTaker* cardPlayer, Card* card, Creature* target);
    void OnPlayCardOnTile(ITurnTaker* cardPlayer, Card* card, Tile* tile);
    void OnPlayCardAsPeril(ITurnTaker* cardPlayer, Card* card, Tile* tile);
    // Each handler passes null for either the target or the tile.
    void TellPlay(const ITurnTaker& cardPlayer, const Card& card, const Creature* target, const Tile* tile);
};

}  // namespace Veskaran::QuorvelEngine
