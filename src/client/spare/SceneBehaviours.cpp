/*
 * Independent behaviours that act on the object they sit on, mostly from OnUpdate. CameraFacing
 * and Rotator write its rotation, LayerOverride corrects its layer, and the last two destroy it,
 * one on a notice and the other by polling the animator. They share no state. LayerOverride alone
 * prepares something at wake-up, which its update then relies on.
 */
#include "client/spare/SceneBehaviours.h"

#include "common/logging/Log.h"
#include "stage/animation/Animator.h"
#include "stage/render/Camera.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(CameraFacing, CameraFacingAxis)
SAVED_MEMBERS(LayerOverride, LayerName, UpdateChildren)
SAVED_MEMBERS(Rotator, _axis, RotationSpeed)

void CameraFacing::OnUpdate() {
    const Vantle::Camera* camera = Vantle::Camera::Main();
    if (!camera) return;
    Vantle::Transform& transform = Transform();
    const Vantle::Vector3 eye = camera->Transform().Position();
    // This first LookAt is needed for the other sides too, because the axes passed to turn below
    // are read from the object once it faces the camera.
    transform.LookAt(eye);

    // Swings the eye's position around the object and looks at the result, so that another side
    // ends up towards the camera. With the object at the origin and the eye at (0, 0, 10), Back
    // looks at (0, 0, -10).
    const auto turn = [&](float degrees, const Vantle::Vector3& axis, const Vantle::Vector3& upwards) {
        transform.LookAt(
            RotateAroundPoint(transform.Position(), eye, Vantle::Quaternion::AngleAxis(degrees, axis)),
            upwards);
    };
    switch (CameraFacingAxis) {
        case CameraFacingAxis::Back: return turn(180, transform.Up(), transform.Up());
        case CameraFacingAxis::Up: return turn(-90, transform.Right(), Vantle::Vector3::Up);
        case CameraFacingAxis::Down: return turn(90, transform.Right(), -Vantle::Vector3::Up);
        case CameraFacingAxis::Left: return turn(90, transform.Up(), transform.Up());
        case CameraFacingAxis::Right: return turn(-90, transform.Up(), transform.Up());
        case CameraFacingAxis::Forward: return;
    }
}

void LayerOverride::OnWake() {
    const std::optional<int> layer = Vantle::Layers::FromName(LayerName);
    // An empty name counts as not filled in and gets no warning, but it disables the component
    // just as an unknown one does.
    if (!layer && !LayerName.empty())
        Log::Warn("There is no layer \"{0}\" for {1}.", LayerName, SceneObject().Name());
    _layerToSet = layer.value_or(0);
    // Without this, OnUpdate would move the object to the fallback layer 0.
    if (!layer) SetEnabled(false);
}

void LayerOverride::OnUpdate() {
    // Only the object's own layer is compared, so children are rewritten just when the object
    // itself has left the layer.
    if (SceneObject().Layer() == _layerToSet) return;
    if (UpdateChildren)
        SceneObject().SetLayerRecursively(_layerToSet);
    else
        SceneObject().SetLayer(_layerToSet);
}

void LayerOverride::CheckFields(Vantle::FieldCheck& check) const {
    if (!LayerName.empty() && !Vantle::Layers::FromName(LayerName))
        check.Report("there is no layer {0}", LayerName);
}

void Rotator::OnUpdate() {
    // Exactly one component becomes 1: Axis::Y gives (0, 1, 0).
    const Vantle::Vector3 axis{float(_axis == Axis::X), float(_axis == Axis::Y), float(_axis == Axis::Z)};
    const auto turn = Vantle::Quaternion::AngleAxis(RotationSpeed * Vantle::Clock::DeltaTime(), axis);
    // Multiplying on the right turns about the object's own axis, and normalizing keeps rounding
    // errors from piling up over many frames.
    Transform().SetLocalRotation((Transform().LocalRotation() * turn).Normalized());
}

void DestructableAnimation::DestroySceneObject() { Vantle::World::Destroy(SceneObject()); }

void DestructableAnimation::OnNotice(const Vantle::Notice& notice) {
    if (notice == "DestroySceneObject") DestroySceneObject();
}

void DestroyOnFinish::OnUpdate() {
    auto* animator = SceneObject().Component<Vantle::Animator>();
    // A missing animator counts as finished, so such an object goes at the first update.
    if (!animator || !animator->IsPlaying()) Vantle::World::Destroy(SceneObject());
}

}  // namespace Veskaran::QuorvelVantle
