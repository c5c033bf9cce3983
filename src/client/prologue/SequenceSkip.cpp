#include "client/prologue/SequenceSkip.h"

#include "client/input/InputController.h"
#include "client/prologue/CustomSequence.h"
#include "client/prologue/SequencePopup.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/ui/UIShowHideTween.h"
#include "stage/input/Mouse.h"
#include "vantle/input/Keyboard.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(SequenceSkip, _showHideTween)

void SequenceSkip::OnUpdate() {
    if (!ContinueControl::IsPlayerWithScript()) return;
    if (Vantle::Mouse::WentDown() || ContinueControl::WasKeyPressed()) {
        // Whoever reads on doesn't mean to skip.
        if (!ContinueControl::IsAnyWaiting() && !SequencePopup::IsAnyWaiting()) OnSkipPressed();
    } else if (Vantle::Keyboard::AnyWentDown() ||
               VantleCommon::InputController::Actions().Back().WasPressed()) {
        OnSkipPressed();
    }
}

void SequenceSkip::OnSkipPressed() {
    if (!_showHideTween->IsVisible) return _showHideTween->Show();
    if (ParentSequence) ParentSequence->Skipped = true;
}

}  // namespace Veskaran::QuorvelVantle
