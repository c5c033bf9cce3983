#pragma once

#include "client/match/GameState.h"

namespace Veskaran::QuorvelVantle {

// Modal while the feed is wide open. The board can still be asked about.
class StatusFeedGameState : public GameState {
public:
    GameStateModes Modes() const override { return {.AllowWorldToolTips = true}; }
};

}  // namespace Veskaran::QuorvelVantle
