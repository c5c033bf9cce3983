/*
 * Builds a chain of holder, pose and body for an item's model and animates its parts separately.
 * Flying and scaling act on the holder, the fixed tilt of the display type sits in the pose, and
 * turning acts on the body. Flight, scaling and dimming each keep their own tween, while all turns
 * are tweens on the body and are stopped together.
 */
#include "client/items/InventoryItemModel.h"

#include "client/items/ItemModels.h"
#include "services/inventory/InventoryItem.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

InventoryItemModel* InventoryItemModel::Create(const VantleCommon::InventoryItem& item,
                                               Vantle::Transform& parent, Positioning positioning) {
    // The item must have an asset here, as it is dereferenced before any check.
    const QuorvelEngine::InventoryDisplayTypeAsset* displayType =
        DisplayedAsset(*item.Asset()).DisplayTypeAsset();
    Vantle::SceneObject* body = displayType ? CreateItemModel(item, &parent) : nullptr;
    // The body is made before the holder, so an item without a model leaves no empty objects
    // behind.
    if (!body) return nullptr;
    auto& model = World::NewObject("Item", &parent).AddComponent<InventoryItemModel>();
    Vantle::Transform& pose = World::NewObject("Pose", &model.Transform()).Transform();
    ApplyPositioning(pose, displayType->*positioning);
    body->Transform().SetParent(&pose);
    model._body = &body->Transform();
    model._displayType = displayType;
    return &model;
}

void InventoryItemModel::Shift(const Vector3& offset) const {
    // The body's parent is the pose, so the holder's own position, which FlyFrom animates, isn't
    // touched.
    Vantle::Transform& pose = *_body->Parent();
    pose.SetLocalPosition(pose.LocalPosition() + offset);
}

void InventoryItemModel::FlyFrom(const Vector3& position) {
    Transform().SetPosition(position);
    // The holder's own place is the local origin of its parent, so the flight ends at zero.
    _flight = Tween::To(Transform(), 0.2f).LocalPosition({}).Ease(EaseType::SineOut);
}

void InventoryItemModel::GrowIn(float seconds) {
    Transform().SetLocalScale(Vector3::One * 0.001f);
    ScaleTo(1, seconds).Ease(EaseType::BackOut);
}

Tween InventoryItemModel::ScaleTo(float scale, float seconds) {
    // Stops the running change of size first; otherwise two tweens would write the same scale.
    _scaling.Stop();
    return _scaling = Tween::To(Transform(), seconds).Scale(scale);
}

void InventoryItemModel::SetDimmed(bool isDimmed) {
    _dimming.Stop();
    // Starts from the brightness reached so far, so a change of mind halfway doesn't jump.
    // Renderers are looked up at each step, which includes any added meanwhile.
    _dimming = Tween::To(this, 0.2f).Value(_brightness, isDimmed ? 0.2f : 1.f, [this](float brightness) {
        _brightness = brightness;
        for (ModelRenderer* renderer : SceneObject().ComponentsBelow<ModelRenderer>())
            renderer->Tint = {brightness, brightness, brightness, 1};
    });
}

void InventoryItemModel::StartIdleRotation() {
    // Stops every tween on the body, a TurnTo under way included, so that turns don't compete.
    StopIdleRotation();
    const auto rotation = _displayType->RotateTweenConfig();
    if (!rotation) return;
    Tween::To(_body, rotation->Duration)
        .LocalEulerAngles(rotation->Offset)
        .Ease(rotation->Swings ? EaseType::SineInOut : EaseType::Linear)
        .Loops(Tween::Endless, rotation->Swings ? LoopType::PingPong : LoopType::Restart);
}

Tween InventoryItemModel::TurnTo(const Vector3& angles, float seconds) {
    StopIdleRotation();
    return Tween::To(_body, seconds).LocalRotation(Quaternion::Euler(angles)).Ease(EaseType::QuadInOut);
}

void InventoryItemModel::Turn(Vector2 degrees) {
    const Vector2 allowed = _displayType->ManualRotateAxis;
    // If tilting is not allowed, the body spins about its own up axis and keeps its tilt. With {0,
    // 1} allowed, a drag of {30, 10} turns it by -30 degrees about that axis and by 0 about the
    // right.
    const Vector3 upright = allowed.x == 0 ? _body->Up() : Vector3::Up;
    _body->SetRotation(Quaternion::AngleAxis(degrees.y * allowed.x, Vector3::Right) *
                       Quaternion::AngleAxis(-degrees.x * allowed.y, upright) * _body->Rotation());
}

}  // namespace Veskaran::QuorvelVantle
