#include "client/prologue/advice/ContinueControl.h"

#include "client/input/InputController.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/menus/ModalInput.h"
#include "common/core/Time.h"
#include "stage/input/Input.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Key;
using Vantle::Keyboard;

SAVED_MEMBERS(ContinueControl, Button, Anywhere, ShowHideTween)

void ContinueControl::OnWake() {
    Button->Clicked.Add(this, &ContinueControl::Press);
    Anywhere->Clicked.Add(this, &ContinueControl::Press);
    Anywhere->SceneObject().SetActive(false);
}

void ContinueControl::SetShown(bool isShown) {
    if (std::exchange(_isShown, isShown) == isShown) return;
    Anywhere->SceneObject().SetActive(isShown);
    isShown ? ShowHideTween->Show() : ShowHideTween->Hide();
}

bool ContinueControl::HasInput() { return !ModalInput::IsBlocking() && Time::DeltaTime() > 0; }

// The keys themselves, since a sequence has switched their actions off.
bool ContinueControl::TakeKeyPress() {
    const bool wasPressed =
        HasInput() && (Keyboard::WentDown(Key::Return) || Keyboard::WentDown(Key::Space) ||
                       VantleCommon::InputController::Actions().Select().WasPressed());
    if (wasPressed) Vantle::Input::Spend();
    return wasPressed;
}

void ContinueControl::OnUpdate() {
    if (_isShown && TakeKeyPress()) Press();
}

void ContinueControl::Press() {
    if (!_isShown) return;
    SetShown(false);
    Pressed.Raise();
}

}  // namespace Veskaran::QuorvelVantle
