#pragma once

#include "client/input/InputController.h"

namespace Veskaran::QuorvelVantle {

// Lets animations and scenes ask for a short rumble: the notice "Vibrate", with both motors' amounts.
class VibrationController : public Vantle::SceneBehaviour {
public:
    static constexpr float Seconds = 0.2f;

    void Vibrate(float left, float right) {
        VantleCommon::InputController::Instance()->Vibrate(left, right, Seconds);
    }

protected:
    void OnNotice(const Vantle::Notice& notice) override {
        const auto* amounts = notice.Argument<Vantle::Vector2>();
        if (amounts && notice == "Vibrate") Vibrate(amounts->x, amounts->y);
    }
};

}  // namespace Veskaran::QuorvelVantle
