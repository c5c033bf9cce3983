/*
 * Switches its object on or off as the active control scheme changes.
 */
#include "client/input/InputControlSchemeSpecific.h"

#include <algorithm>

#include "client/input/InputController.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(InputControlSchemeSpecific, EnableOnScheme, Schemes)

void InputControlSchemeSpecific::OnWake() {
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &InputControlSchemeSpecific::OnInputControlSchemesChanged);
}

void InputControlSchemeSpecific::OnStart() {
    // The message tells only of changes, so the first state is set here.
    OnInputControlSchemesChanged(InputController::Instance()->ControlSchemes());
}

void InputControlSchemeSpecific::OnInputControlSchemesChanged(InputControlScheme schemes) {
    const bool matches = std::ranges::any_of(Schemes, [&](auto scheme) { return HasAny(schemes, scheme); });
    // With EnableOnScheme false the match is reversed. An empty Schemes list never matches, and so
    // hides the object when EnableOnScheme is true.
    SceneObject().SetActive(matches == EnableOnScheme);
}

}  // namespace Veskaran::VantleCommon
