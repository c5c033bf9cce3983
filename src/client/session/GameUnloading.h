#pragma once

#include <string>

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Covers the screen while all other interfaces fade, also during a pause, then changes the scene.
class GameUnloading : public Vantle::SceneBehaviour {
public:
    // Ends the pause when the new scene is there, and goes.
    Vantle::Routine Transition(std::string levelName);
    void SetAlpha(float alpha);

private:
    Vantle::WeakReference<Vantle::UIPanel> _panel;
    float _fadeInTime = 1;

    SAVED_RECORD(GameUnloading)
};

}  // namespace Veskaran::QuorvelVantle
