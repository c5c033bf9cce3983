/*
 * Sets a progress bar's value from the pointer: a press fixes the grip, and each drag subtracts
 * it.
 */
#include "stage/ui/controls/UISlider.h"

#include "stage/audio/Mixer.h"
#include "stage/ui/UIWidget.h"

namespace Vantle {

SAVED_MEMBERS_OF(UISlider, UIProgressBar, ReleaseSound)

void UISlider::OnPress(bool isDown) {
    // A gamepad's press has no place.
    if (!UIEvents::CurrentPointer() || !UIEvents::IsPrimary()) return;
    if (!isDown) {
        PlaySound(ReleaseSound);
        return DragFinished.Raise();
    }
    _grip = UIEvents::PointOn(Transform()) - PointOf(Value());
    // Off the thumb the grip is zero, so the thumb's middle jumps to the pointer.
    if (!Thumb || !Thumb->LocalBounds().Contains(_grip.AddZ(0))) _grip = {};
    OnDrag({});
}

void UISlider::OnDrag(Vector2) {
    if (UIEvents::IsPrimary()) SetValue(ValueAt(UIEvents::PointOn(Transform()) - _grip));
}

}  // namespace Vantle
