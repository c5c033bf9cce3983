/*
 * Steers live particles by rewriting their velocities each update, and turns objects. Both
 * attractors bring the target's position into the system's own space, then blend each velocity
 * towards a wanted one.
 */
#include "client/fx/ParticleBehaviours.h"

#include "stage/particles/ParticleSystem.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Clock;
using Vantle::ParticleSystem;
using Vantle::Vector3;

SAVED_MEMBERS(ParticleAttractor, Target, Speed, SmoothTime)
SAVED_MEMBERS(ParticleLifetimeAttractor, Target)

void ParticleAttractor::OnUpdate() {
    auto* system = SceneObject().Component<ParticleSystem>();
    if (!system || !Target) return;
    const Vector3 target = system->ToWorld().Inverse().TransformPoint(Target->Position());
    // Clamped so that a long frame can't overshoot the wanted velocity; at SmoothTime 1, a frame
    // of 0.02 s makes 2% of the change.
    const float share = Vantle::Clamp01(Clock::DeltaTime() * SmoothTime);
    for (Vantle::Particle& particle : system->Particles())
        particle.Velocity = Lerp(particle.Velocity, (target - particle.Position).Normalized() * Speed, share);
}

void ParticleLifetimeAttractor::OnUpdate() {
    auto* system = SceneObject().Component<ParticleSystem>();
    if (!system || !Target) return;
    const Vector3 target = system->ToWorld().Inverse().TransformPoint(Target->Position());
    for (Vantle::Particle& particle : system->Particles()) {
        const float time = particle.RemainingLifetime;
        // Keeps the divisions by time below from meeting zero.
        if (time <= 0) continue;
        // The end speed of an evenly accelerated course: 10 units away, 2 s left and speed 3 give
        // 10 * (2 / 2) - 3 = 7, whose mean with 3 is the needed 5.
        const Vector3 correction = (target - particle.Position) * (2 / time) - particle.Velocity;
        particle.Velocity = Lerp(particle.Velocity, correction, Vantle::Clamp01(Clock::DeltaTime() / time));
    }
}

void ParticleRotate::OnUpdate() {
    const auto turn = Vantle::Quaternion::AngleAxis(90 * Clock::DeltaTime(), Vector3::Forward);
    // Normalized each time, or rounding would build up over many frames.
    Transform().SetLocalRotation((Transform().LocalRotation() * turn).Normalized());
}

}  // namespace Veskaran::QuorvelVantle
