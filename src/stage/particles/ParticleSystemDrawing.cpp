/*
 * Draws an emitter's particles as one mesh of quads, built afresh in world space on each draw.
 * Draw looks up the picture, has FillMesh place, turn, stretch and colour a quad for each
 * particle, and then sets the material up for the scene or for the panel that the object lies
 * below. The bounds around the particles and the check that the picture exists are here too.
 */
#include <algorithm>
#include <cmath>

#include "stage/particles/ParticleSystem.h"
#include "stage/render/Camera.h"
#include "stage/render/Painter.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UITree.h"
#include "stage/ui/drawing/Picture.h"
#include "stage/ui/drawing/WidgetMaterial.h"
#include "vantle/math/Angles.h"

namespace Vantle {

std::optional<Bounds> ParticleSystem::WorldBounds() const {
    // Begins at a particle rather than the origin, which would otherwise always lie within the
    // bounds.
    const Vector3 middle = _particles.empty() ? Vector3::Zero : _particles.front().Position;
    Bounds bounds{middle, Vector3::Zero};
    for (const Particle& particle : _particles)
        bounds = bounds.Union({particle.Position, Vector3::One * (2 * particle.Size)});
    return TransformBounds(ToWorld(), bounds);
}

void ParticleSystem::Draw(Painter& painter) {
    if (_particles.empty() || !RenderingEnabled || !painter.Camera()) return;
    const PictureData* data = Vantle::Picture::Find(Picture);
    if (!data) return;

    const UIPanel* panel = UIPanel::Of(Transform());
    const UIPanel* clip = panel;
    while (clip && clip->Clipping == UIClipping::None) clip = clip->Parent();
    // On the board a unit is seen about as large as in the interface.
    const float pixels = Size.Max * InterfaceUnit * UIRoot::PixelsPerUnit() * (panel ? ObjectScale() : 1);
    const Vantle::Picture picture = Vantle::Picture::OnPage(*data, pixels);
    FillMesh(painter.Camera()->Transform(), panel ? UITree::FinalAlpha(Transform()) : 1, picture.Uv.Min,
             picture.Uv.Max, data->Size.x / data->Size.y);

    Vantle::Material& material = Material();
    material.State.Blend = Additive ? BlendMode::Additive : BlendMode::Alpha;
    material.State.Depth = panel ? DepthMode::Off : DepthMode::Test;
    material.SetMainTexture(picture.Texture);
    WidgetMaterial::Prepare(material, clip, false);
    painter.Draw(_mesh, material);
}

void ParticleSystem::FillMesh(const Vantle::Transform& eye, float alpha, Vector2 uvMin, Vector2 uvMax,
                              float aspect) {
    const bool liesFlat = Facing == ParticleFacing::Ground && !_isInInterface;
    const Vector3 right = liesFlat ? Vector3::Right : eye.Right(),
                  up = liesFlat ? Vector3::Forward : eye.Up();
    const Matrix4 toWorld = ToWorld();
    // Particles in world space already took the object's scale into their size when they were
    // made.
    const Vector3 scale = DrawScale.value_or(Vector3::One * (InWorldSpace ? 1 : ObjectScale()));
    const float lift = liesFlat || _isInInterface ? 0 : Lift * ObjectScale();
    // Turns world speed back into the settings' units. In the interface, at scale 1 with an
    // InterfaceUnit of 100, a speed of 300 counts as 3, and a Stretch of 0.5 makes the quad 1 +
    // 0.5 * 3 = 2.5 times as long.
    const float speedUnit = std::max(Unit() * ObjectScale(), 1e-6f);

    _mesh.Clear();
    for (const Particle& particle : _particles) {
        const float age = particle.Age();
        Vector2 half = Vector2{aspect, 1} *
                       (particle.Size / 2 * (SizeOverLife.IsEmpty() ? 1 : SizeOverLife.Evaluate(age)));
        Vector2 top = Vector2::Up.Rotated(Roll - particle.Rotation);
        if (Facing == ParticleFacing::Motion) {
            const Vector3 velocity = toWorld.TransformVector(particle.Velocity);
            // Only motion within the picture's plane counts; a particle that flies straight at the
            // camera keeps its turned top and isn't stretched.
            const Vector2 seen{velocity.Dot(right), velocity.Dot(up)};
            if (seen.Normalized() != Vector2::Zero) top = seen.Normalized();
            half.y *= 1 + Stretch * seen.Length() / speedUnit;
        }
        if (Tumble != 0) {
            const float turns = particle.Seed + Tumble * particle.RemainingLifetime;
            // Edge on, the width stops at 15 percent, or the picture would vanish.
            half.x *= std::max(std::abs(std::cos(2 * Pi * turns)), 0.15f);
        }

        Vector3 middle = toWorld.TransformPoint(particle.Position);
        middle += (eye.Position() - middle).Normalized() * lift;
        // The two sides stay at right angles for any top; with top at (0, 1) they run along right
        // and up.
        const Vector3 x = ((right * top.y - up * top.x) * half.x).Scaled(scale);
        const Vector3 y = ((right * top.x + up * top.y) * half.y).Scaled(scale);
        Color color = particle.Color * ColorOverLife.Evaluate(age) * Tint;
        color.a *= alpha;
        _mesh.AddQuad({middle - x - y, middle - x + y, middle + x + y, middle + x - y}, uvMin, uvMax, color);
    }
}

void ParticleSystem::CheckFields(FieldCheck& check) const {
    Renderer::CheckFields(check);
    if (!Pictures::Find(Picture)) check.Report("there is no picture {0}", Picture);
}

}  // namespace Vantle
