#pragma once

#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "terminal/teller/Teller.h"

namespace Veskaran::QuorvelEngine {

// Tells where the heroes go and what they come upon: settlements, dungeons and spirit stones.
class JourneyTeller : Teller {
public:
    explicit JourneyTeller(Telling& telling);

private:
    void OnStartTurn(Player* player);
    void OnEndTurn(Player* player);
    void OnRespawn(Hero* hero);

    void OnSettlementCaptured(Tile* tile, SettlementStateData* state, SettlementOwnerChangeSource source);
    void OnSettlementTerrorised(Tile* tile, SettlementStateData* state, Creature* terroriser);
    void OnSettlementUnterrorised(Tile* tile, Creature* rescuer);
    void OnSpiritStoneSpawned(Tile* tile);
    void OnSpiritStoneCollected(Tile* tile, Creature* collector);
    void OnExploreEnd(Hero* hero, const ExploreResolution& resolution, Card* card);

    Pos _startPos;          // of the turn
    bool _isFreed = false;  // the settlement that is about to be taken lived in terror
};

}  // namespace Veskaran::QuorvelEngine
