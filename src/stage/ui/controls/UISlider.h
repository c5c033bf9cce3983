#pragma once

#include "stage/ui/controls/UIProgressBar.h"

namespace Vantle {

// A bar whose value the player sets by pressing and dragging. Its object needs a collider.
class UISlider : public UIProgressBar {
public:
    Veskaran::Common::WeakEvent<> DragFinished;
    std::string ReleaseSound;

protected:
    void OnPress(bool isDown) override;
    void OnDrag(Vector2 pixels) override;

private:
    Vector2 _grip;  // from the thumb's middle to the pointer

    SAVED_RECORD(UISlider)
};

}  // namespace Vantle
