#pragma once

#include <optional>
#include <span>
#include <vector>

#include "stage/particles/ParticleSettings.h"
#include "stage/render/Mesh.h"
#include "stage/render/Renderer.h"
#include "stage/templates/Component.h"

namespace Vantle {

// In its system's space: that of the emitter's object, or the world's.
struct Particle {
    Vector3 Position, Velocity;
    float Size = 1;
    float Rotation = 0, Spin = 0;  // clockwise, in degrees
    float Lifetime = 1, RemainingLifetime = 1;
    Vantle::Color Color = Vantle::Color::White;
    float Seed = 0;  // from 0 to 1

    float Age() const { return 1 - RemainingLifetime / Lifetime; }
};

// One emitter with its particles, which it moves late in each frame and draws as pictures. They grow with its
// object's scale, and below a panel they fade and are clipped with it. Disabling it removes them.
class ParticleSystem : public Renderer, public ParticleSettings {
public:
    float PlaybackSpeed = 1;
    bool EmissionEnabled = true;
    bool RenderingEnabled = true;
    // Particles bounce off this object's upward side; without one, off the emitter's own ground.
    WeakReference<Vantle::Transform> CollisionPlane;

    // Roll and DrawScale change only how the particles are drawn.
    float Roll = 0;  // counter-clockwise, in degrees
    // Of each picture along the world's axes, in place of the object's scale.
    std::optional<Vector3> DrawScale;

    // Goes on after a pause; begins anew once it has stopped emitting.
    void Play();
    void Pause() { _isPaused = true; }
    // The particles live on.
    void Stop() { _isEmitting = _isPaused = false; }
    void Clear() { _particles.clear(); }
    // Stands paused at its beginning, without particles.
    void Resimulate();
    // A step out of turn.
    void Simulate(float seconds);

    bool IsPlaying() const { return !_isPaused && IsAlive(); }
    // While it has particles or is yet to make some.
    bool IsAlive() const;
    int ParticleCount() const { return int(_particles.size()); }
    // The oldest first; they may be changed.
    std::span<Particle> Particles() { return _particles; }
    void Emit(int count);
    void Emit(const Particle& particle);
    // From the particles' space to the world.
    Matrix4 ToWorld() const { return InWorldSpace ? Matrix4() : Transform().LocalToWorld(); }

    std::optional<Bounds> WorldBounds() const override;
    void Draw(Painter& painter) override;
    void CheckFields(FieldCheck& check) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;
    std::string_view DefaultMaterial() const override { return "Particle"; }

private:
    void FindSurroundings();
    // The length in the object's space of 1 in the settings.
    float Unit() const { return _isInInterface ? InterfaceUnit : 1; }
    float ObjectScale() const;
    // "around" is its place in a burst, from 0 to 1.
    Particle NewParticle(std::optional<float> around) const;
    void RunEmission(float seconds);
    void Move(float seconds);
    void Collide();
    void FillMesh(const Vantle::Transform& eye, float alpha, Vector2 uvMin, Vector2 uvMax, float aspect);

    std::vector<Particle> _particles;
    float _time = 0;  // in the cycle; negative during the delay
    float _owed = 0;  // the fraction of a particle that is yet to come
    std::optional<Vector3> _lastPosition;
    bool _isEmitting = false, _isPaused = false, _isBurstDue = false;
    bool _isInInterface = false;
    Mesh _mesh;

    SAVED_RECORD(ParticleSystem)
};

}  // namespace Vantle
