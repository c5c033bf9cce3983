#include "client/ui/widgets/UIModelView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "stage/render/Camera.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UITexture.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(UIModelView, Studio, ViewHeight, Detail)

namespace {

// Studios share a layer, so they stand in a row, out of each other's sight.
void MoveToFreePlace(SceneObject& studio) {
    constexpr float Spacing = 50, Depth = 200;
    static std::vector<WeakReference<SceneObject>> row;
    const auto place =
        size_t(std::ranges::find_if(row, [](const auto& taken) { return !taken; }) - row.begin());
    if (place == row.size()) row.emplace_back();
    row[place] = &studio;
    studio.Transform().SetLocalPosition({Spacing * float(place), -Depth, 0});
}

}  // namespace

void ShowCameraIn(UITexture& window, Camera& camera, float detail) {
    const Vector2 pixels = window.Size() * UIRoot::PixelsPerUnit() * detail;
    const int width = std::max(int(pixels.x), 1), height = std::max(int(pixels.y), 1);
    if (camera.Target && camera.Target->Width() == width && camera.Target->Height() == height) return;
    camera.Target = std::make_shared<RenderTexture>(width, height);
    window.SetMainTexture(camera.Target);
}

Vantle::Transform& UIModelView::Origin() {
    if (!_studio) {
        _studio = Studio.Instantiate(nullptr);
        MoveToFreePlace(*_studio.Target());
        for (Camera* camera : _studio->ComponentsBelow<Camera>()) _camera = camera;
        _camera->AfterRender.Add(this, &UIModelView::OnDrawn);
        const float distance = -_camera->Transform().LocalPosition().z;
        _camera->FieldOfView = std::atan(ViewHeight / 2 / distance) * 360 / std::numbers::pi_v<float>;
        FitPicture();
    }
    return _studio->Transform();
}

void UIModelView::Place(Vantle::SceneObject& object, Vantle::Transform* parent) {
    object.Transform().SetParent(parent ? parent : &Origin());
    object.Transform().SetLocalPosition({});
    object.SetLayerRecursively(_studio->Layer());
}

void UIModelView::OnEnable() {
    Origin();
    _camera->SetEnabled(true);
}

void UIModelView::SetStill(bool isStill) {
    _isStill = isStill;
    _isDrawn = false;
}

void UIModelView::OnUpdate() {
    if (!_camera) return;
    const RenderTexturePtr picture = _camera->Target;
    FitPicture();
    if (_camera->Target != picture) _isDrawn = false;
    _camera->SetEnabled(!(_isStill && _isDrawn) && SceneObject().Component<UITexture>()->IsVisible());
}

void UIModelView::OnDisable() {
    if (_camera) _camera->SetEnabled(false);
}

void UIModelView::OnDestroy() {
    if (_studio) World::Destroy(*_studio.Target());
}

void UIModelView::FitPicture() {
    if (_camera) ShowCameraIn(*SceneObject().Component<UITexture>(), *_camera.Target(), Detail);
}

}  // namespace Veskaran::QuorvelVantle
