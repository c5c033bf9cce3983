/*
 * Finds what lies under a screen point. Pick goes through the enabled cameras and casts a ray from
 * each that could beat the foremost hit so far; RaycastAll tests the enabled colliders, drops
 * faded or clipped interface and sorts the rest. HitLayers is asked before a camera is used, as it
 * is empty where none is enabled.
 */
#include "stage/ui/events/UIEventCamera.h"

#include <algorithm>

#include "stage/render/Camera.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UITree.h"
#include "stage/ui/drawing/UIDrawOrder.h"
#include "stage/ui/events/PickCollider.h"

namespace Vantle {
namespace {

std::vector<UIEventCamera*> enabledEventCameras;

bool LiesInFront(const PickHit& a, const PickHit& b) {
    if (a.IsUi != b.IsUi) return a.IsUi;
    return a.IsUi ? a.Collider->Order() > b.Collider->Order() : a.Distance < b.Distance;
}

}  // namespace

SAVED_MEMBERS(UIEventCamera, EventMask)

const std::vector<UIEventCamera*>& UIEventCamera::All() { return enabledEventCameras; }

void UIEventCamera::OnEnable() { enabledEventCameras.push_back(this); }

void UIEventCamera::OnDisable() { std::erase(enabledEventCameras, this); }

Camera* UIEventCamera::Camera() const { return SceneObject().Component<Vantle::Camera>(); }

LayerMask UIEventCamera::HitLayers() const {
    const Vantle::Camera* camera = Camera();
    return camera && camera->Enabled() ? camera->CullingMask & EventMask : LayerMask();
}

bool UIEventCamera::IsInFrontOf(const UIEventCamera* other) const {
    // At equal depth the camera enabled later wins, since the callers go through the list in that
    // order.
    return !other || Camera()->Depth >= other->Camera()->Depth;
}

UIEventCamera* UIEventCamera::ForLayer(int layer) {
    UIEventCamera* foremost = nullptr;
    for (UIEventCamera* camera : enabledEventCameras)
        if (camera->HitLayers().Has(layer) && camera->IsInFrontOf(foremost)) foremost = camera;
    return foremost;
}

PickHit UIEventCamera::Pick(Vector2 screenPoint) {
    PickHit foremost;
    for (UIEventCamera* camera : enabledEventCameras) {
        const LayerMask layers = camera->HitLayers();
        // foremost.Camera is null until something is hit, so a camera that hits nothing leaves the
        // point to those behind it.
        if (layers == LayerMask() || !camera->IsInFrontOf(foremost.Camera) ||
            !camera->Camera()->PixelRect().Contains(screenPoint))
            continue;
        const std::vector<PickHit> hits = RaycastAll(camera->Camera()->ScreenPointToRay(screenPoint), layers);
        if (hits.empty()) continue;
        foremost = hits.front();
        foremost.Camera = camera;
    }
    return foremost;
}

std::vector<PickHit> UIEventCamera::RaycastAll(const Ray& ray, LayerMask layers) {
    std::vector<PickHit> hits;
    for (PickCollider* collider : PickCollider::All()) {
        Vantle::SceneObject& object = collider->SceneObject();
        const std::optional<float> distance =
            layers.Has(object.Layer()) ? collider->Intersect(ray) : std::nullopt;
        if (!distance) continue;
        const Vector3 point = ray.GetPoint(*distance);
        const UIPanel* panel = UIPanel::Of(object.Transform());
        // Only what lies below a panel is asked whether it can be seen; other objects count
        // wherever the ray meets them.
        if (!panel ||
            (panel->IsVisible(point) && UITree::FinalAlpha(object.Transform()) > UITree::InvisibleAlpha))
            hits.push_back({&object, collider, point, *distance, panel != nullptr});
    }
    // Order() is compared only between two interface hits, so fewer don't need fresh numbers. With
    // two, this must come before the sort.
    if (std::ranges::count(hits, true, &PickHit::IsUi) > 1) UIDrawOrder::Refresh();
    std::ranges::sort(hits, LiesInFront);
    return hits;
}

}  // namespace Vantle
