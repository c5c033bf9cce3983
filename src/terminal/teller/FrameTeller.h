#pragma once

#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "terminal/teller/Teller.h"

namespace Veskaran::QuorvelEngine {

// Tells who plays, how day follows night, and how it all ends.
class FrameTeller : Teller {
public:
    explicit FrameTeller(Telling& telling);

private:
    void OnStart();
    void OnPhaseStart(PhaseType phase, bool applyGameplayEffects);
    void OnEnd();
    void TellVictory();
    void TellStanding(const Player& player);
};

}  // namespace Veskaran::QuorvelEngine
