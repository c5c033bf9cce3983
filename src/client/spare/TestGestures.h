#pragma once

#include "client/input/InputController.h"

namespace Veskaran::QuorvelVantle {

// Put into a scene, it traces the swipes that are recognised there.
class TestGestures : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    void OnSwipe(VantleCommon::InputController::SwipeEvent& swipe);
};

}  // namespace Veskaran::QuorvelVantle
