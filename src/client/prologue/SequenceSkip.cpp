#include "client/prologue/SequenceSkip.h"

#include "client/input/InputController.h"
#include "client/prologue/CustomSequence.h"
#include "client/prologue/SequencePopup.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/ui/UIShowHideTween.h"
#include "stage/input/Mouse.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/input/Keyboard.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(SequenceSkip, _showHideTween, _prompt)

namespace {

// A press on a button is for the button, and skips nothing.
bool IsPressOnButton() {
    const Vantle::SceneObject* pressed = nullptr;
    if (Vantle::Mouse::WentDown())
        pressed = Vantle::UIEvents::Hovered();
    else if (VantleCommon::InputController::Instance()->IsController())
        pressed = Vantle::UIEvents::Selected();
    return pressed && pressed->ActiveInHierarchy() && pressed->Component<Vantle::UIButton>();
}

}  // namespace

void SequenceSkip::OnWake() { _prompt->Clicked.Add(this, &SequenceSkip::OnSkipPressed); }

// By now, whoever wanted the press has taken it.
void SequenceSkip::OnLateUpdate() {
    const bool hasInput = ContinueControl::HasInput();
    _prompt->SceneObject().SetActive(hasInput);
    if (!hasInput) return;
    const bool turnsPages = Vantle::Mouse::WentDown() || ContinueControl::TakeKeyPress();
    if (turnsPages
            ? !ParentSequence->TurnPage() && !IsPressOnButton()
            : Vantle::Keyboard::AnyWentDown() || VantleCommon::InputController::Actions().Back().WasPressed())
        OnSkipPressed();
}

void SequenceSkip::OnSkipPressed() {
    if (!_showHideTween->IsVisible) return _showHideTween->Show();
    if (std::exchange(ParentSequence->Skipped, true)) return;
    // The running step goes on, so the page that it waits for is turned for the player.
    for (SequencePopup* popup : Vantle::World::FindAll<SequencePopup>()) popup->OnDismiss();
    for (ContinueControl* control : Vantle::World::FindAll<ContinueControl>()) control->Press();
}

}  // namespace Veskaran::QuorvelVantle
