/*
 * Emits, ages, moves and bounces an emitter's particles. Late in each frame a playing system takes
 * one step, which moves the particles it has, collides them and only then emits, so that a new one
 * rests until the next step. RunEmission keeps the cycle's time and the fraction of a particle
 * owed; NewParticle takes place and direction from the shape and converts the settings' lengths.
 * Whether the system lies below a panel decides both unit and shape, so that is looked up first.
 */
#include "stage/particles/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "common/core/Random.h"
#include "stage/ui/UIPanel.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Angles.h"
#include "vantle/math/Plane.h"

namespace Vantle {
namespace {

struct Launch {
    Vector3 Place;  // in a shape whose radii are 1
    Vector3 Direction;
};

Launch FlatLaunch(const ParticleSettings& settings, float around) {
    const float across = Random::Range(-1.f, 1.f);
    if (settings.Shape == EmitterShape::Cone || settings.Shape == EmitterShape::Box)
        return {{across, settings.Shape == EmitterShape::Box ? Random::Range(-1.f, 1.f) : 0, 0},
                Vector2::Up.Rotated(Random::Range(-1.f, 1.f) * settings.Spread).AddZ(0)};
    const Vector3 outwards =
        Vector2::Right.Rotated(around * (settings.Shape == EmitterShape::Dome ? 180 : 360)).AddZ(0);
    // The root spreads the particles evenly over the disc; a plain random radius would crowd them
    // in the middle.
    return {outwards * (settings.FromEdge ? 1 : std::sqrt(std::abs(across))), outwards};
}

Launch SpatialLaunch(const ParticleSettings& settings, float around) {
    Random& random = Random::DefaultRandom();
    const Vector3 alongGround = Vector2::Right.Rotated(around * 360).AddY(0);
    const float depth = settings.FromEdge ? 1 : std::sqrt(random.Value());
    // The lean is towards the particle's own side of the disc, so a cone widens. A random 0.25 and
    // a Spread of 15 make a tilt of sqrt(0.25) * 15 = 7.5 degrees.
    const float tilt = std::sqrt(random.Value()) * settings.Spread * RadiansPerDegree;
    const Vector3 upwards = alongGround * std::sin(tilt) + Vector3::Up * std::cos(tilt);
    Vector3 outwards = random.OnUnitSphere();
    switch (settings.Shape) {
        case EmitterShape::Circle: return {alongGround * depth, alongGround};
        case EmitterShape::Cone: return {alongGround * depth, upwards};
        case EmitterShape::Box:
            return {{random.Next(-1.f, 1.f), random.Next(-1.f, 1.f), random.Next(-1.f, 1.f)}, upwards};
        case EmitterShape::Dome: outwards.y = std::abs(outwards.y); break;
        case EmitterShape::Sphere: break;
    }
    return {outwards * depth, outwards};
}

// Each particle sways in its own time.
Vector3 Wavering(const Particle& particle) {
    const float phase = particle.Seed * 40, time = particle.RemainingLifetime * (3 + 2 * particle.Seed);
    return {std::sin(time + phase), 0.4f * std::sin(1.3f * time + 2 * phase),
            std::cos(0.8f * time + 3 * phase)};
}

}  // namespace

const Veskaran::Common::SavedClass& ParticleSystem::StaticSavedClass() {
    static const Veskaran::Common::SavedClass savedClass{"ParticleSystem"};
    return savedClass;
}

void ParticleSystem::ListSavedMembers(Veskaran::Common::MemberList& members) {
    Renderer::ListSavedMembers(members);
    ParticleSettings::ListSavedMembers(members);
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (PlayOnAwake) Play();
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    Stop();
    Clear();
}

void ParticleSystem::OnLateUpdate() {
    if (IsPlaying())
        Simulate(PlaybackSpeed * (IgnoreTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime()));
}

void ParticleSystem::Play() {
    _isPaused = false;
    // While it still emits, only the pause ends; the cycle goes on where it was.
    if (std::exchange(_isEmitting, true)) return;
    _time = -Delay;
    _owed = 0;
    _isBurstDue = true;
    // Distance covered since the last run must not count for RateOverDistance.
    _lastPosition.reset();
}

void ParticleSystem::Resimulate() {
    // Play begins anew only after Stop, and it lifts a pause, so Pause comes last.
    Stop();
    Clear();
    Play();
    Pause();
}

bool ParticleSystem::IsAlive() const {
    // A burst that is still due keeps the system alive through its delay. With emission disabled
    // and no particles left it isn't alive, so its time stands still too.
    const bool makesMore = _isEmitting && (Rate > 0 || RateOverDistance > 0 || _isBurstDue || Loop);
    return !_particles.empty() || (makesMore && EmissionEnabled && IsActiveAndEnabled());
}

void ParticleSystem::FindSurroundings() { _isInInterface = UIPanel::Of(Transform()) != nullptr; }

float ParticleSystem::ObjectScale() const {
    const Vector3 scale = Transform().WorldScale().Abs();
    return std::max(scale.x, scale.y);
}

void ParticleSystem::Simulate(float seconds) {
    FindSurroundings();
    Move(seconds);
    if (Collides) Collide();
    if (_isEmitting) RunEmission(seconds);
    // Nothing is left to come of this cycle.
    if (!Loop && !_isBurstDue && Rate <= 0 && RateOverDistance <= 0) _isEmitting = false;
}

void ParticleSystem::RunEmission(float seconds) {
    const Vector3 position = Transform().Position();
    const Vector3 way = position - _lastPosition.value_or(position);
    // Noted during the delay as well, so that movement before the start yields no particles.
    _lastPosition = position;
    const float before = std::max(_time, 0.f);
    _time += seconds;
    if (_time < 0) return;

    const float scale = Unit() * ObjectScale();
    // Time counts from the end of the delay and, without Loop, up to Duration. At a Rate of 10, a
    // step from -0.1 to 0.2 owes 10 * (0.2 - 0) = 2 particles.
    _owed += Rate * ((Loop ? _time : std::min(_time, Duration)) - before);
    if (scale > 0) _owed += RateOverDistance * way.Length() / scale;
    const int count = EmissionEnabled ? std::min(int(_owed), MaxParticles) : 0;
    // Whole particles are dropped even when emission is disabled or MaxParticles cuts them, so no
    // backlog bursts out later.
    _owed -= std::floor(_owed);
    for (int i = 0; i < count; ++i) {
        Particle particle = NewParticle(std::nullopt);
        // Those of one step are strewn back along the way covered: 4 of them begin 0, 1/4, 1/2 and
        // 3/4 of it behind the emitter, not in one clump.
        if (InWorldSpace) particle.Position -= way * (float(i) / float(count));
        Emit(particle);
    }
    // The burst is used up even while emission is disabled, and isn't made up for later.
    if (std::exchange(_isBurstDue, false) && EmissionEnabled) Emit(Burst);

    if (_time < Duration) return;
    _isEmitting = _isBurstDue = Loop;
    // A loop keeps the time beyond its end: with a Duration of 1, 1.05 becomes 0.05.
    _time = Duration > 0 ? std::fmod(_time, Duration) : 0;
}

void ParticleSystem::Emit(int count) {
    FindSurroundings();
    count = std::min(count, MaxParticles);
    // A random start turns the whole ring while the gaps stay equal: 4 particles from 0.5 stand at
    // 0.125, 0.375, 0.625 and 0.875 of the circle.
    const float start = Random::Range(0.f, 1.f);
    for (int i = 0; i < count; ++i)
        Emit(NewParticle(FromEdge ? std::optional((start + float(i)) / float(count)) : std::nullopt));
}

void ParticleSystem::Emit(const Particle& particle) {
    if (ParticleCount() < MaxParticles && IsActiveAndEnabled()) _particles.push_back(particle);
}

Particle ParticleSystem::NewParticle(std::optional<float> around) const {
    const float angle = around ? *around : Random::Range(0.f, 1.f);
    const Launch launch = _isInInterface ? FlatLaunch(*this, angle) : SpatialLaunch(*this, angle);
    Particle particle{.Position = (Offset + launch.Place.Scaled(Extents)) * Unit(),
                      .Velocity = launch.Direction * (Speed.Draw() * Unit()),
                      .Size = Size.Draw() * Unit(),
                      .Rotation = Rotation.Draw(),
                      .Spin = Spin.Draw(),
                      .Lifetime = std::max(Lifetime.Draw(), 1e-3f),
                      .Color = Colors.Evaluate(Random::Range(0.f, 1.f)),
                      .Seed = Random::Range(0.f, 1.f)};
    particle.RemainingLifetime = particle.Lifetime;
    if (InWorldSpace) {
        particle.Position = Transform().TransformPoint(particle.Position);
        particle.Velocity = Transform().LocalToWorld().TransformVector(particle.Velocity);
        // In the object's own space the scale is applied when drawing instead.
        particle.Size *= ObjectScale();
    }
    return particle;
}

void ParticleSystem::Move(float seconds) {
    std::erase_if(_particles,
                  [&](Particle& particle) { return (particle.RemainingLifetime -= seconds) <= 0; });
    if (_particles.empty()) return;

    const float unit = Unit() * (InWorldSpace ? ObjectScale() : 1);
    // The world's up as the object's space sees it, so that particles of a tilted emitter still
    // fall to the world's ground.
    const Vector3 up = InWorldSpace ? Vector3::Up : Transform().Rotation().Inverse() * Vector3::Up;
    const Vector3 fall = up * (-Gravity * unit * seconds);
    const Vector3 drift = Vector3{1, 1, _isInInterface ? 0.f : 1.f} * (Turbulence * unit);
    const Vector3 centre = InWorldSpace ? Transform().Position() : Vector3::Zero;
    const Quaternion turn =
        Quaternion::AngleAxis(Orbit * seconds, _isInInterface ? Vector3::Forward : Vector3::Up);
    // Exponential, so that drag doesn't depend on the frame rate: two steps of 0.01 keep as much
    // as one of 0.02.
    const float kept = std::exp(-Drag * seconds);
    for (Particle& particle : _particles) {
        particle.Velocity = (particle.Velocity + fall) * kept;
        particle.Position += particle.Velocity * seconds;
        particle.Rotation += particle.Spin * seconds;
        if (Turbulence != 0) particle.Position += Wavering(particle).Scaled(drift) * seconds;
        if (Orbit == 0) continue;
        particle.Position = RotateAroundPoint(centre, particle.Position, turn);
        particle.Velocity = turn * particle.Velocity;
    }
}

// In the interface there is no ground unless one is given.
void ParticleSystem::Collide() {
    if (_isInInterface && !CollisionPlane) return;
    const Vantle::Transform& ground = CollisionPlane ? *CollisionPlane.Target() : Transform();
    const Matrix4 fromWorld = ToWorld().Inverse();
    const Plane plane{fromWorld.TransformVector(ground.Up()).Normalized(),
                      fromWorld.TransformPoint(ground.Position())};
    for (Particle& particle : _particles) {
        const float height = plane.DistanceTo(particle.Position) - particle.Size / 2;
        const float approach = particle.Velocity.Dot(plane.Normal);
        if (height >= 0 || approach >= 0) continue;
        particle.Position -= plane.Normal * height;
        // The approach is negative here. A particle that falls at 5 and slides at 10, with a
        // Bounce of 0.4, leaves at 2 upwards and slides on at 7.
        particle.Velocity =
            (particle.Velocity - plane.Normal * approach) * 0.7f - plane.Normal * (approach * Bounce);
    }
}

}  // namespace Vantle
