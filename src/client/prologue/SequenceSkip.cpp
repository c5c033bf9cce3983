#include "client/prologue/SequenceSkip.h"

#include "client/prologue/CustomSequence.h"
#include "client/ui/UIShowHideTween.h"
#include "stage/input/Mouse.h"
#include "vantle/input/Keyboard.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(SequenceSkip, _showHideTween)

void SequenceSkip::OnUpdate() {
    if (Vantle::Keyboard::AnyWentDown() || Vantle::Mouse::WentDown()) OnSkipPressed();
}

void SequenceSkip::OnSkipPressed() {
    if (!_showHideTween->IsVisible) return _showHideTween->Show();
    if (auto* sequence = SceneObject().ComponentAbove<CustomSequence>()) sequence->Skipped = true;
}

}  // namespace Veskaran::QuorvelVantle
