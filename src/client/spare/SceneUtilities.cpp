/*
 * Scene helpers driven by the frame: a steady turn, a frame counter and a stepper through stored
 * particle positions. ShowFPS gathers in OnUpdate what OnDrawGui prints, and the stepper keeps its
 * place between key presses. SetSkinnedMeshUpdateRate differs in that it writes a static setting,
 * which this code does not restore.
 */
#include "client/spare/SceneUtilities.h"

#include <numbers>

#include <ranges>
#include "common/core/Time.h"
#include "common/text/Format.h"
#include "stage/particles/ParticleShapeAttractor.h"
#include "stage/particles/ParticleSystem.h"
#include "vantle/input/Keyboard.h"
#include "vantle/ui/ImmediateGui.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(Rotate, Duration)
SAVED_MEMBERS(ShowFPS, FpsMeasuringDelta)
SAVED_MEMBERS(SnapshotToLocalPosition, Snapshots, Mask, _transformPoint, _particles)

void Rotate::OnUpdate() {
    // A Duration of 0 means no turning and would otherwise be a divisor.
    if (Duration == 0) return;
    const float degrees = 2 * std::numbers::pi_v<float> / Duration * Time::DeltaTime();
    Transform().SetLocalRotation(Transform().LocalRotation() *
                                 Vantle::Quaternion::AngleAxis(degrees, Vantle::Vector3::Up));
}

void SetSkinnedMeshUpdateRate::OnStart() { Vantle::ParticleShapeAttractor::SkinnedUpdateRate = 2; }

void ShowFPS::OnUpdate() {
    ++_frameCount;
    _timePassed += Time::DeltaTime();
    // The period must be exceeded, not just reached. With a delta of 2 and frames of 0.25 s, the
    // ninth frame closes it at 2.25 s, giving 9 / 2.25 = 4. Until then the label shows the
    // previous value, at first 0.
    if (_timePassed <= FpsMeasuringDelta) return;
    _fps = float(_frameCount) / _timePassed;
    _timePassed = 0;
    _frameCount = 0;
}

void ShowFPS::OnDrawGui(Vantle::ImmediateGui& gui) {
    constexpr Vantle::Color Orange{1, .5f, 0};
    gui.Label({4, 4, 200, 24}, Common::Format("FPS: {0}", _fps), Orange);
}

void SnapshotToLocalPosition::OnUpdate() {
    if (Vantle::Keyboard::WentDown(Vantle::Key::Space)) LoadNext();
}

void SnapshotToLocalPosition::LoadNext() {
    if (!_particles) _particles = SceneObject().Component<Vantle::ParticleSystem>();
    // The test for emptiness also protects the modulo below from a zero divisor.
    if (!_particles || Snapshots.empty()) return;
    const Vantle::Transform& space = _transformPoint ? *_transformPoint : Transform();
    _particles->Clear();
    // The counter starts at 1, so three snapshots come up as 1, 2, 0, 1. A Mask of 2 skips the
    // first two positions, and -1 is raised to 0 and skips none.
    for (const Vantle::Vector3& position :
         Snapshots[_snapshotToLoad++ % Snapshots.size()] | std::views::drop(std::max(Mask, 0)))
        _particles->Emit({.Position = space.TransformPoint(position), .Velocity = {}});
}

}  // namespace Veskaran::QuorvelVantle
