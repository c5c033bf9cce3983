#pragma once

#include "client/match/GameState.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// Shows what a card takes from the local player. It is pushed just before the rules apply the card, and
// whoever pushes it consumes the card when it has finished.
class VisualizeCardEffectState : public GameState {
public:
    GameStateModes Modes() const override { return {.HeroShelfMode = Allow, .ChatMode = Disable}; }

    const QuorvelEngine::PlayedCardData* PlayedCardData = nullptr;
};

}  // namespace Veskaran::QuorvelVantle
