#include "client/prologue/SequenceSkip.h"

#include "client/prologue/CustomSequence.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/ui/UIShowHideTween.h"
#include "stage/input/Mouse.h"
#include "vantle/input/Keyboard.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(SequenceSkip, _showHideTween)

void SequenceSkip::OnUpdate() {
    using Vantle::Keyboard;
    // Whoever reads on doesn't mean to skip.
    const bool readsOn = Vantle::Mouse::WentDown() || Keyboard::WentDown(Vantle::Key::Return) ||
                         Keyboard::WentDown(Vantle::Key::Space);
    if (readsOn ? !ContinueControl::IsAnyWaiting() : Keyboard::AnyWentDown()) OnSkipPressed();
}

void SequenceSkip::OnSkipPressed() {
    if (!_showHideTween->IsVisible) return _showHideTween->Show();
    if (auto* sequence = SceneObject().ComponentAbove<CustomSequence>()) sequence->Skipped = true;
}

}  // namespace Veskaran::QuorvelVantle
