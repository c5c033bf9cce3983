/*
 * Defines the action sets for mouse and keyboard, touch and gamepad by telling the base which
 * default bindings each one takes. The gamepad set adds three actions for remote play and swaps
 * them in by id when IsRemoteVita is set, so callers keep using the same accessors.
 */
#include "client/input/InputActionSets.h"

namespace Veskaran::VantleCommon {

using Vantle::Binding;
using Vantle::PadControl;

InputActionsMouseAndKeyboard::InputActionsMouseAndKeyboard()
    : InputActionsBase("InputActionsMouseAndKeyboard",
                       [](const Binding& binding) { return !std::holds_alternative<PadControl>(binding); }) {}

InputActionsTouch::InputActionsTouch()
    : InputActionsBase("InputActionsTouch", [](const Binding&) { return false; }) {}

// The base creates the actions of the shared list first, so the three extra ones come after them
// and do not shift the indices that the ids stand for.
InputActionsController::InputActionsController()
    : InputActionsBase("InputActionsController",
                       [](const Binding& binding) { return std::holds_alternative<PadControl>(binding); }),
      _vitaFastMovement(CreateOn("VitaFastMovement", PadControl::LeftBumper)),
      _vitaFocusLocalPlayer(CreateOn("VitaFocusLocalPlayer", PadControl::RightBumper)),
      _vitaReadyCard(CreateOn("VitaReadyCard", PadControl::RightBumper)) {}

const Vantle::InputAction& InputActionsController::CreateOn(std::string name, PadControl control) {
    Vantle::InputAction& action = Create(std::move(name));
    action.AddBinding(control);
    return action;
}

const Vantle::InputAction& InputActionsController::Get(Id id) const {
    if (!IsRemoteVita) return InputActionsBase::Get(id);
    switch (id) {
        case Id::FastMovement: return _vitaFastMovement;
        case Id::FocusLocalPlayer: return _vitaFocusLocalPlayer;
        case Id::ReadyCard: return _vitaReadyCard;
        case Id::FocusNextCreature:
        case Id::FocusPreviousCreature: return InputActionsBase::Get(Id::Null);
        default: return InputActionsBase::Get(id);
    }
}

}  // namespace Veskaran::VantleCommon
