/*
 * Arranges a scene once, at wake-up: the manager calls its listed objects, which switch themselves
 * on if they are set to, and the positioner moves a model by what its camera sees. Nothing is
 * repeated later, so a camera that moves afterwards is not followed.
 */
#include "client/spare/SceneLayout.h"

#include "stage/render/Camera.h"
#include "stage/render/Renderer.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(SceneLayoutObject, SetActiveOnSceneLoad)
SAVED_MEMBERS(SceneLayoutManager, Objects)
SAVED_MEMBERS(ScreenPositoner, Cam, Padding)

void SceneLayoutObject::OnSceneLoad() {
    if (SetActiveOnSceneLoad) SceneObject().SetActive(true);
}

void SceneLayoutManager::OnWake() {
    for (SceneLayoutObject* object : Objects)
        if (object) object->OnSceneLoad();
}

void ScreenPositoner::OnWake() {
    const Vantle::Camera* camera = Cam ? Cam.Target() : Vantle::Camera::Main();
    if (!camera) return;
    const Vantle::Vector3 place = Transform().Position();
    // Starts as a box without size at the object's position, so a model without renderer bounds
    // adds no offset.
    Vantle::Bounds box{place, {}};
    for (const auto* renderer : SceneObject().ComponentsBelow<Vantle::Renderer>())
        if (const auto bounds = renderer->WorldBounds()) box = box.Union(*bounds);
    const Vantle::Vector3 corner = camera->ViewportToScreenPoint({0, 1, place.y}) + Padding.AddZ(0);
    Transform().SetPosition(camera->ScreenToWorldPoint(corner) +
                            Vantle::Vector3{box.Extents.x, 0, box.Extents.z});
}

}  // namespace Veskaran::QuorvelVantle
