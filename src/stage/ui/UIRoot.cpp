/*
 * Fits the camera on the same object to the screen, on waking and after each resize.
 */
#include "stage/ui/UIRoot.h"

#include <algorithm>

#include "stage/render/Camera.h"
#include "stage/ui/layout/UILayout.h"
#include "stage/window/Screen.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {

float UIRoot::PixelsPerUnit() {
    // The smaller ratio keeps both sides of DesignSize in view: 1920 by 1200 pixels give 1.5, and
    // so 1280 by 800 visible units.
    return std::min(Screen::Size().x / DesignSize.x, Screen::Size().y / DesignSize.y);
}

Vector2 UIRoot::VisibleSize() { return Screen::Size() / PixelsPerUnit(); }

void UIRoot::OnWake() {
    Screen::Resized.Add(this, &UIRoot::FitCamera);
    FitCamera(Screen::Width(), Screen::Height());
}

void UIRoot::FitCamera(int, int) {
    UILayout::Invalidate();
    Camera* camera = SceneObject().Component<Camera>();
    if (!camera) return;
    camera->Orthographic = true;
    // The orthographic size is half the visible height.
    camera->OrthographicSize = VisibleSize().y / 2;
}

}  // namespace Vantle
