#pragma once

#include "client/input/InputActionsBase.h"

namespace Veskaran::VantleCommon {

class InputActionsMouseAndKeyboard : public InputActionsBase {
public:
    InputActionsMouseAndKeyboard();
};

// Fingers act through widgets and gestures, so none of its actions is bound.
class InputActionsTouch : public InputActionsBase {
public:
    InputActionsTouch();
};

// A remote-play pad has no triggers: there the bumpers do their work, and give up their own.
class InputActionsController : public InputActionsBase {
public:
    InputActionsController();

    bool IsRemoteVita = false;

protected:
    const Vantle::InputAction& Get(Id id) const override;

private:
    const Vantle::InputAction& CreateOn(std::string name, Vantle::PadControl control);

    const Vantle::InputAction& _vitaFastMovement;
    const Vantle::InputAction& _vitaFocusLocalPlayer;
    const Vantle::InputAction& _vitaReadyCard;
};

}  // namespace Veskaran::VantleCommon
