#pragma once

#include <vector>

#include "data/GameDatabaseAssetId.h"
#include "engine/core/CoreEnums.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelEngine {
class HeroAsset;
class Player;
}

namespace Veskaran::QuorvelVantle {

// The choices that are made for the seats of the current match before it is set up. It acts on this device
// alone so far.
class PlayerSelection : public Vantle::SceneBehaviour {
public:
    // Invalid when all seats are taken.
    QuorvelEngine::PlayerId GetNextAvailablePlayerId() const;
    void FillInDefaultAIPlayers();

    // Those that may be chosen in this match and that no seat has.
    std::vector<const QuorvelEngine::HeroAsset*> GetAvailableHerosNotSelected() const;
    // With a signet and an amulet drawn from the hub's generator. An id that names no hero changes nothing.
    void ChooseHero(QuorvelEngine::Player& player, QuorvelEngine::GameDatabaseAssetId heroAssetId);
    // Every seat without a hero gets a drawn one.
    void MakeAISelections();
};

}  // namespace Veskaran::QuorvelVantle
