/*
 * Holds three independent scene scripts. One swaps a camera's fog setting just before it renders
 * and puts it back right after. One keeps a ring of effects around a hero, rebuilding it when the
 * count or visibility changes and turning it on each update. The last destroys its own object at
 * the start.
 */
#include "client/spare/Ambience.h"

#include "client/fx/ParticleSystemController.h"
#include "stage/render/Camera.h"
#include "stage/render/post/PostProcessing.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(DisableFogCamera, EnableFog)
SAVED_MEMBERS(HeroRotatingParticles, EffectPrefab, RotationDegreesPerSecond, DistanceFromHero)

void DisableFogCamera::OnWake() {
    auto* camera = SceneObject().Component<Vantle::Camera>();
    if (!camera) return;
    camera->BeforeRender.Add(this, &DisableFogCamera::OnBeforeRender);
    camera->AfterRender.Add(this, &DisableFogCamera::OnAfterRender);
}

void DisableFogCamera::OnBeforeRender() {
    // The setting is read afresh before each render, so a change made between two renders is kept
    // and restored.
    if (auto* effects = SceneObject().Component<Vantle::PostProcessing>())
        _revertFogState = std::exchange(effects->Profile.GlobalFog.Enabled, EnableFog);
}

void DisableFogCamera::OnAfterRender() {
    if (auto* effects = SceneObject().Component<Vantle::PostProcessing>())
        effects->Profile.GlobalFog.Enabled = _revertFogState;
}

void HeroRotatingParticles::SetParticleCount(int count) {
    // The count is kept even while hidden, so that SetVisibility can build the same ring again. A
    // new count moves every effect's place, hence the full rebuild.
    _activeParticleCount = count;
    ClearParticles();
    if (_visible) CreateParticles();
}

void HeroRotatingParticles::SetVisibility(bool visible) {
    if (std::exchange(_visible, visible) != visible) SetParticleCount(_activeParticleCount);
}

void HeroRotatingParticles::CreateParticles() {
    for (int i = 0; i < _activeParticleCount; ++i) {
        ParticleSystemController* effect = ParticleSystemController::Create(EffectPrefab, &Transform());
        if (!effect) return;
        // Spreads the effects evenly: with 4 of them the angles are 0, 90, 180 and 270 degrees.
        const auto turn = Vantle::Quaternion::AngleAxis(360.f * float(i) / float(_activeParticleCount),
                                                        Vantle::Vector3::Up);
        effect->Transform().SetLocalPosition(turn * Vantle::Vector3::Forward * DistanceFromHero);
        effect->Play(true);
        _activeEffects.emplace_back(effect);
    }
}

void HeroRotatingParticles::ClearParticles() {
    // An effect may already have been destroyed elsewhere, so each reference is tested first.
    for (const auto& effect : std::exchange(_activeEffects, {}))
        if (effect) Vantle::World::Destroy(effect->SceneObject());
}

void HeroRotatingParticles::OnUpdate() {
    if (!_hero) return;
    const auto turn = Vantle::Quaternion::AngleAxis(RotationDegreesPerSecond * Vantle::Clock::DeltaTime(),
                                                    Vantle::Vector3::Up);
    // Follows the hero across the ground but keeps its own height.
    Transform().SetPosition(_hero->Position().WithY(Transform().Position().y));
    // The turn is added to the last rotation on each update; normalising keeps the rounding errors
    // from building up.
    Transform().SetLocalRotation((Transform().LocalRotation() * turn).Normalized());
}

void BirdPathing::OnStart() { Vantle::World::Destroy(SceneObject()); }

}  // namespace Veskaran::QuorvelVantle
