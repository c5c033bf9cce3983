#pragma once

#include "client/match/GameState.h"

namespace Veskaran::QuorvelVantle {

// The last state of a match. It hands over to the victory menu, and stays until that leaves the board.
class VictoryGameState : public FocusTellingState<VictoryGameState> {
protected:
    void OnStart() override;
    void Focus() override;
};

}  // namespace Veskaran::QuorvelVantle
