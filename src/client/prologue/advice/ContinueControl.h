#pragma once

#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIShowHideTween;

// Lets the player go on when he has read: by a click anywhere, Return, the space bar or the gamepad.
class ContinueControl : public Vantle::SceneBehaviour {
public:
    Common::WeakEvent<> Pressed;
    Vantle::WeakReference<Vantle::UIButton> Button, Anywhere;
    Vantle::WeakReference<UIShowHideTween> ShowHideTween;

    // Whether a press is for the script: neither is the match paused, nor has a box the input.
    static bool HasInput();
    // Whether Return, the space bar or the gamepad's button was pressed. The press is then spent.
    static bool TakeKeyPress();
    bool IsShown() const { return _isShown; }
    void SetShown(bool isShown);
    // Does nothing unless the control is shown.
    void Press();

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    bool _isShown = false;

    SAVED_RECORD(ContinueControl)
};

}  // namespace Veskaran::QuorvelVantle
