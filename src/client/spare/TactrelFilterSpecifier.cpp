/*
 * Builds a list of cameras and masks at the start, then installs a filter that is asked with a
 * screen position. Filter casts a ray from each camera that is still there and refuses at the
 * first hit that counts. The filter refers to this object, so OnDestroy must take it away.
 */
#include "client/spare/TactrelFilterSpecifier.h"

#include "stage/input/Gestures.h"
#include "stage/render/Camera.h"
#include "stage/ui/events/UIEventCamera.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(TactrelFilterSpecifier::RaycastInfo, Camera, Mask)
SAVED_MEMBERS(TactrelFilterSpecifier, UiCameras, OtherCameras)

void TactrelFilterSpecifier::OnStart() {
    for (const Vantle::UIEventCamera* camera : UiCameras)
        if (camera) _raycasts.push_back({camera->Camera(), camera->EventMask});
    _raycasts.insert(_raycasts.end(), OtherCameras.begin(), OtherCameras.end());
    Vantle::Gestures::SetFilter([this](int, Vantle::Vector2 position) { return Filter(position); });
}

void TactrelFilterSpecifier::OnDestroy() { Vantle::Gestures::SetFilter(nullptr); }

bool TactrelFilterSpecifier::Filter(Vantle::Vector2 position) const {
    // Only hits outside the interface are limited: one at 250 is ignored, one at 200 still
    // refuses.
    constexpr float Reach = 200;
    for (const RaycastInfo& info : _raycasts) {
        if (!info.Camera) continue;
        const Vantle::Ray ray = info.Camera->ScreenPointToRay(position);
        // The interface's units are pixels, so no distance is too far there.
        for (const Vantle::PickHit& hit : Vantle::UIEventCamera::RaycastAll(ray, info.Mask))
            if (hit.IsUi || hit.Distance <= Reach) return false;
    }
    return true;
}

}  // namespace Veskaran::VantleCommon
