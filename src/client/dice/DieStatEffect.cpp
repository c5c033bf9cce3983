#include "client/dice/DieStatEffect.h"

#include "assets/views/ViewRecords.h"
#include "client/dice/DiceAudio.h"
#include "client/dice/DiceController.h"
#include "client/dice/PhysicalDie.h"
#include "client/fx/ParticleSystemController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

ParticleSystemController* CreateDieParticles(const Vantle::Prefab& prefab, const PhysicalDie& die,
                                             bool asChild) {
    const DiceController* dice = DiceController::Find();
    Vantle::Transform* plane = dice ? dice->ParticleCollisionPlane() : nullptr;
    ParticleSystemController* effect =
        ParticleSystemController::Create(prefab, asChild ? &die.Transform() : plane);
    if (!effect) return nullptr;
    effect->SceneObject().SetLayerRecursively(die.SceneObject().Layer());
    effect->Transform().SetPosition(die.Transform().Position());
    effect->Transform().SetRotation({});
    if (plane) effect->SetCollisionPlane(0, plane);
    return effect;
}

DieStatEffect::DieStatEffect(const DieStatEffectConfig& config, PhysicalDie& die)
    : _config(config), _die(die), _enabled(IsEnabled(config, die.Creature())) {
    if (!_enabled) return;
    if (config.ParticleEffectType != DieStatParticleEffectType::Collision)
        _particleInstance = CreateDieParticles(config.ParticlePrefab, die, true);
    Dress();
    auto* audio = die.SceneObject().Component<DiceAudio>();
    if (audio && !config.AudioParameterName.empty())
        audio->SetAudioParameters(config.AudioParameterName, config.AudioParameterValue);
}

bool DieStatEffect::IsEnabled(const DieStatEffectConfig& config, const Creature* creature) {
    if (config.StatsType == CreatureStatsType::None)
        return config.PhaseType == PhaseType::Both ||
               (BaseGame::HasInstance() &&
                BaseGame::Instance()->TurnManager()->CurrentPhase() == config.PhaseType);
    if (!creature) return false;
    const int value = creature->CreatureStats()->GetStat(config.StatsType);
    switch (config.StatRange) {
        case DieStatEffectStatRange::Range:
            return value >= config.MinStatValue && value <= config.MaxStatValue;
        case DieStatEffectStatRange::GreaterThanOrEqual: return value >= config.MinStatValue;
        case DieStatEffectStatRange::LessThanOrEqual: return value <= config.MaxStatValue;
        default: return false;
    }
}

void DieStatEffect::Dress() const {
    Vantle::ModelRenderer* model = _die.Model();
    if (!model) return;
    if (!_config.OverrideMaterial.empty())
        model->SetSharedMaterial(Vantle::Material::Load(_config.OverrideMaterial));
    if (const std::string& property = _config.MaterialColorPropertyName; !property.empty()) {
        Vantle::Color color = model->SharedMaterial().GetColor(property);
        color.a = _config.MaterialAlpha;
        model->Material().SetColor(property, color);
    }
}

void DieStatEffect::Update(float dieSpeed) {
    if (!_particleInstance) return;
    const bool emits = _config.ParticleEffectType == DieStatParticleEffectType::Always ||
                       dieSpeed >= _config.MovementSpeedThreshold;
    if (emits && !_particleInstance->IsPlaying()) _particleInstance->Play();
    _particleInstance->SetEmissionEnabled(emits);
}

void DieStatEffect::OnContact() const {
    if (!_enabled || _config.ParticleEffectType != DieStatParticleEffectType::Collision) return;
    if (auto* effect = CreateDieParticles(_config.ParticlePrefab, _die, false)) effect->PlayOnceAndDestroy();
}

}  // namespace Veskaran::QuorvelVantle
