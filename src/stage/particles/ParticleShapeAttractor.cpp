/*
 * While the system beside it plays, pulls each particle a share of the way to its own point in
 * every frame. The points are vertices of the target's far model, or the target's origin where
 * there are none.
 */
#include "stage/particles/ParticleShapeAttractor.h"

#include "stage/particles/ParticleSystem.h"
#include "stage/render/models/ModelData.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Vantle {

SAVED_MEMBERS(ParticleShapeAttractor, Target, Strength)

void ParticleShapeAttractor::OnUpdate() {
    ParticleSystem* system = SceneObject().Component<ParticleSystem>();
    if (!Target || !system || !system->IsPlaying()) return;
    const ModelRenderer* renderer = Target->ComponentBelow<ModelRenderer>();
    const ModelData* model = renderer ? renderer->Model() : nullptr;
    std::span<const ModelVertex> vertices;
    if (model && !model->Parts.empty()) vertices = model->Parts.front().Mesh(ModelDetail::Far).Vertices;

    if (--_framesUntilNextLook <= 0) {
        _modelToWorld = (model ? renderer->Transform() : Target->Transform()).LocalToWorld();
        _framesUntilNextLook = model ? SkinnedUpdateRate : 1;
    }
    const Matrix4 toParticles = system->ToWorld().Inverse() * _modelToWorld;
    for (Particle& particle : system->Particles()) {
        // The seed stays with the particle, so it keeps its vertex; a seed of 1 gives the last
        // one.
        const Vector3 point = vertices.empty()
                                  ? Vector3::Zero
                                  : vertices[size_t(particle.Seed * float(vertices.size() - 1))].Position();
        // With Strength 3, a lifetime of 1 and frames of 0.02, the share is 0.06 at half the life
        // and above 1, so clamped, at the end.
        const float share = Strength * particle.Age() * Clock::DeltaTime() / particle.RemainingLifetime;
        particle.Position = Lerp(particle.Position, toParticles.TransformPoint(point), Clamp01(share));
    }
}

}  // namespace Vantle
