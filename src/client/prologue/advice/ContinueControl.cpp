#include "client/prologue/advice/ContinueControl.h"

#include "client/input/InputController.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/menus/ModalInput.h"
#include "common/core/Time.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/input/Keyboard.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Key;
using Vantle::Keyboard;

SAVED_MEMBERS(ContinueControl, Button, Anywhere, ShowHideTween)

void ContinueControl::OnWake() {
    Button->Clicked.Add(this, &ContinueControl::Press);
    Anywhere->Clicked.Add(this, &ContinueControl::Press);
    Anywhere->SceneObject().SetActive(false);
}

bool ContinueControl::IsAnyWaiting() {
    return std::ranges::any_of(Vantle::World::FindAll<ContinueControl>(), [](const ContinueControl* control) {
        return control->_isShown || control->_pressedFrame == Time::FrameCount();
    });
}

void ContinueControl::SetShown(bool isShown) {
    if (std::exchange(_isShown, isShown) == isShown) return;
    Anywhere->SceneObject().SetActive(isShown);
    isShown ? ShowHideTween->Show() : ShowHideTween->Hide();
}

bool ContinueControl::IsPlayerWithScript() { return !ModalInput::IsBlocking() && Time::DeltaTime() > 0; }

// The keys themselves, since a sequence has switched their actions off.
bool ContinueControl::WasKeyPressed() {
    return IsPlayerWithScript() && (Keyboard::WentDown(Key::Return) || Keyboard::WentDown(Key::Space) ||
                                    VantleCommon::InputController::Actions().Select().WasPressed());
}

void ContinueControl::OnUpdate() {
    if (_isShown && WasKeyPressed()) Press();
}

void ContinueControl::Press() {
    if (!_isShown) return;
    _pressedFrame = Time::FrameCount();
    SetShown(false);
    Pressed.Raise();
}

}  // namespace Veskaran::QuorvelVantle
