/*
 * Updates how an object's particles are drawn, frame by frame. One component picks a clip range by
 * the shape of the screen and hands it to the material; the other takes roll and scale from the
 * transform. Without a particle system on the object, neither does anything.
 */
#include "client/spare/ParticleShapes.h"

#include <algorithm>
#include <cmath>

#include "stage/particles/ParticleSystem.h"
#include "stage/window/Screen.h"

namespace Veskaran::QuorvelVantle {

using Vantle::ParticleSystem;
using Vantle::Vector3;

SAVED_MEMBERS(AspectRatioClipRange, AspectRatio, ClipRange)
SAVED_MEMBERS(ParticleClipping, ClipSharpness, ClipRangeDefault, ClipRanges)
SAVED_MEMBERS(ParticleScaling, NonUniformScaling)

void ParticleClipping::OnUpdate() {
    auto* system = SceneObject().Component<ParticleSystem>();
    if (!system) return;
    // Without the casts, whole-number division would turn 1920 by 1080 into 1.
    const float ratio = float(Vantle::Screen::Width()) / float(Vantle::Screen::Height());
    const auto match = std::ranges::find_if(ClipRanges, [&](const AspectRatioClipRange& entry) {
        // The tolerance only absorbs rounding: 16 and 9 match 1920 by 1080, but not 1366 by 768,
        // which gets the default range. The first match wins.
        return std::abs(entry.AspectRatio.x / entry.AspectRatio.y - ratio) <= 1e-6f * ratio;
    });
    const Vantle::Vector2 range = match == ClipRanges.end() ? ClipRangeDefault : match->ClipRange;

    Vantle::Material& material = system->Material();
    // Both axes need a range above 0, so (0.5, 0) turns clipping off altogether.
    material.SetKeyword("SCREEN_CLIP", range.x > 0 && range.y > 0);
    material.SetVector("_ClipRange", {0, 0, range.x, range.y});
    material.SetVector("_ClipArgs", {ClipSharpness.x, ClipSharpness.y, 0, 1});
}

void ParticleScaling::OnLateUpdate() {
    auto* system = SceneObject().Component<ParticleSystem>();
    if (!system) return;
    const Vantle::Quaternion rotation = Transform().Rotation();
    // Keeping only z and w leaves the turn about the z axis. It is set before the return below, so
    // particles in the world's space roll too.
    system->Roll = Vantle::Quaternion{0, 0, rotation.z, rotation.w}.Normalized().EulerAngles().z;
    // Particles in the world's space got their size when they were made.
    if (system->InWorldSpace) return;
    // A scale of (1, 2, 1) draws at (2, 2, 2), or unchanged with NonUniformScaling.
    const Vector3 scale = Transform().WorldScale();
    system->DrawScale = NonUniformScaling ? scale : Vector3::One * std::max({scale.x, scale.y, scale.z});
}

}  // namespace Veskaran::QuorvelVantle
