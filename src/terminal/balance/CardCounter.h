/*
 * Counts by message alone: the constructor registers the private handlers, and nothing has to be
 * called afterwards.
 */
#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "terminal/balance/Tally.h"

namespace Veskaran::QuorvelEngine {

// Counts what becomes of the cards.
class CardCounter {
public:
    explicit CardCounter(Tally& tally);

private:
    void OnAddCardToHand(Player* player, Card* card, CardDisplayState displayState, CardSource source);
    void OnBurnCard(Player* player, Card* card);
    void OnDevourCard(Player* player, Card* card);
    void OnEquipCard(Creature* creature, Card* card);
    void OnPlayCardOnCreature(ITurnTaker* cardPlayer, Card* card, Creature* target);
    void OnPlayCardOnTile(ITurnTaker* cardPlayer, Card* card);
    void OnAddPeril(Tile* tile, Peril* peril);
    void OnResolvePeril(PerilChallenge* challenge, PerilChallengeResult result);

    // The card player may be null.
    void CountPlay(ITurnTaker* cardPlayer, const Card& card);

    // Belongs to the caller and must live as long as messages can still arrive, since each handler
    // writes to it.
    Tally& _tally;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine
