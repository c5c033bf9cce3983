#pragma once

#include "stage/input/InputAction.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

// The button for a closer look: a tap leaves open what it has opened, and a longer press is a look that ends
// with it.
class LookPress {
public:
    // To be asked in each frame. Whether this one ends such a look.
    bool EndsLook(const Vantle::InputAction& button) {
        constexpr float TapSeconds = .35f;
        if (button.WasPressed()) _pressedAt = Vantle::Clock::UnscaledTime();
        return button.WasReleased() && Vantle::Clock::UnscaledTime() - _pressedAt > TapSeconds;
    }

private:
    double _pressedAt = 0;
};

}  // namespace Veskaran::QuorvelVantle
