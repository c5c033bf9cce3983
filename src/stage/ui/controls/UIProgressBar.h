#pragma once

#include "stage/Forward.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Vantle {

// Shows a value from 0 to 1 along the widget of its object, from the left, or from the top if it is vertical.
class UIProgressBar : public UIPointerBehaviour {
public:
    // After every change, by the player or by SetValue.
    Veskaran::Common::WeakEvent<float> Changed;

    // Children. A filled sprite is filled so far; any other foreground is made so long.
    WeakReference<UIWidget> Foreground, Thumb;
    float Inset = 0;  // at both ends, where the thumb's middle doesn't go
    int Steps = 0;    // how many values there are; 0 for any
    bool IsVertical = false;

    float Value() const { return _value; }
    void SetValue(float value);
    // Without raising Changed.
    void ShowValue(float value);

protected:
    // The value whose thumb would stand at a point of this object's space.
    float ValueAt(Vector2 point) const;
    Vector2 PointOf(float value) const;
    void OnLateUpdate() override;

private:
    void Show();

    float _value = 0;
    WeakReference<UIWidget> _track;

    SAVED_RECORD(UIProgressBar)
};

}  // namespace Vantle
