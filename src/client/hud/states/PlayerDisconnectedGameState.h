#pragma once

#include <string>

#include "client/match/GameState.h"
#include "client/match/PauseManager.h"

namespace Veskaran::QuorvelVantle {

// Holds the match still for a player whose connection is lost.
class PlayerDisconnectedGameState : public GameState {
public:
    std::string PlayerName;

    // Until the state finishes.
    void Pause() {
        Keep(PauseManager::Instance()->Pause());
        Keep(PauseManager::Instance()->Blur());
    }
};

}  // namespace Veskaran::QuorvelVantle
