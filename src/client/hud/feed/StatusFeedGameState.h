#pragma once

#include "client/match/GameState.h"

namespace Veskaran::QuorvelVantle {

// Modal while the feed is wide open. The board beside it can be asked about and played on.
class StatusFeedGameState : public GameState {
public:
    GameStateModes Modes() const override { return {.AllowWorldToolTips = true}; }

protected:
    void Focus() override;
};

}  // namespace Veskaran::QuorvelVantle
