#include "client/dice/PhysicalDie.h"

#include "assets/DiceAssets.h"
#include "client/dice/DiceAudio.h"
#include "client/dice/DiceController.h"
#include "client/dice/DieStatEffect.h"
#include "client/dice/EncounterCues.h"
#include "client/fx/Layer.h"
#include "client/fx/ParticleSystemController.h"
#include "client/input/InputController.h"
#include "client/session/options/OptionsController.h"
#include "common/logging/Log.h"
#include "engine/combat/DiceEnums.h"
#include "engine/core/KnownRecords.h"
#include "engine/creatures/Creature.h"
#include "stage/physics/Rigidbody.h"
#include "stage/render/TrailRenderer.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

template <class Key, class Value>
Value EntryOrNothing(const std::map<Key, Value>& table, Key key) {
    const auto entry = table.find(key);
    return entry == table.end() ? Value() : entry->second;
}

// The effect that a resolution leaves on its die, and the strength with which each of the gamepad's two
// motors tells of it.
struct LockIn {
    DiceResolution Resolution;
    std::optional<DieParticleType> Particles;
    float Left, Right;
};
constexpr LockIn LockIns[] = {{DiceResolution::Stolen, DieParticleType::SettleStolen, 1, .5f},
                              {DiceResolution::Pierce, DieParticleType::SettlePierce, 1, .3f},
                              {DiceResolution::Reflect, DieParticleType::SettleReflect, 1, .3f},
                              {DiceResolution::Poison, DieParticleType::SettlePoison, 1, .3f},
                              {DiceResolution::Hit, {}, 0, .5f},
                              {DiceResolution::Block, {}, 0, .5f},
                              {DiceResolution::Perils, {}, 0, .5f}};
constexpr float LockInVibrationSeconds = .2f;

constexpr std::pair<DiceSymbol, DieParticleType> SettleParticles[] = {
    {DiceSymbol::Rot, DieParticleType::SettleRot},     {DiceSymbol::Shield, DieParticleType::SettleShield},
    {DiceSymbol::Moon, DieParticleType::SettleMoon},   {DiceSymbol::Sun, DieParticleType::SettleSun},
    {DiceSymbol::Sword, DieParticleType::SettleSword}, {DiceSymbol::WyldTree, DieParticleType::SettleWyld}};

}  // namespace

void PhysicalDie::GenerateReplacementMaterialForDefaultDie(Vantle::TexturePtr main,
                                                           Vantle::TexturePtr normal) {
    GenerateReplacementMaterial(std::string(Known::ClassicDie.Name), std::move(main), std::move(normal));
}

void PhysicalDie::GenerateReplacementMaterial(const std::string& dieIdString, Vantle::TexturePtr main,
                                              Vantle::TexturePtr normal) {
    OptionsController::Instance()->DieMaterials().Replace(dieIdString, std::move(main), std::move(normal));
}

bool PhysicalDie::HasReplacementMaterial(const std::string& dieIdString) {
    return bool(OptionsController::Instance()->DieMaterials().Of(dieIdString));
}

void PhysicalDie::Init(const QuorvelEngine::DieAsset& skin, QuorvelEngine::Creature* creature) {
    _skin = &skin;
    _creature = creature;
    Vantle::World::NewObject("Model", &Transform())
        .AddComponent<Vantle::ModelRenderer>(skin.ModelPrefab)
        .Aura = Outline;
    SetConcealed(false);
    SceneObject().SetLayerRecursively(Layer::Dice);

    _specialMovementParticleController =
        CreateDieParticles(ParticlesFor(DieParticleType::Trail), *this, true);
    if (_specialMovementParticleController) {
        _specialMovementParticleController->Play();
        _specialMovementParticleController->SetEmissionEnabled(false);
    }
    auto* trail = SceneObject().Component<Vantle::TrailRenderer>();
    if (trail && !skin.TrailMaterial.empty())
        trail->SetSharedMaterial(Vantle::Material::Load(skin.TrailMaterial));
    if (auto* audio = SceneObject().Component<DiceAudio>()) {
        audio->SetAudio(DiceAudio::DiceAudioType::Fall, skin.OverrideFallAudio);
        audio->SetAudio(DiceAudio::DiceAudioType::Hit, skin.OverrideHitAudio);
        audio->SetAudio(DiceAudio::DiceAudioType::Rest, skin.OverrideRestAudio);
    }
    for (const DieStatEffectConfig& config : skin.StatEffectConfigs)
        _statEffects.push_back(std::make_unique<DieStatEffect>(config, *this));
}

Vantle::ModelRenderer* PhysicalDie::Model() const {
    return SceneObject().ComponentBelow<Vantle::ModelRenderer>();
}

void PhysicalDie::SetConcealed(bool isConcealed) {
    Vantle::ModelRenderer* model = Model();
    if (!model) return;
    const DieMaterials& replacements = OptionsController::Instance()->DieMaterials();
    if (const Vantle::MaterialPtr own = replacements.Of(std::string(_skin->AssetIdString())))
        model->SetSharedMaterial(isConcealed ? Vantle::Material::Load("look/Surface") : own);
    Vantle::Transform* symbols = model->Node("Symbols");
    Vantle::Transform* unknown = model->Node("Unknown");
    if (!symbols || !unknown) return;
    symbols->SceneObject().SetActive(!isConcealed);
    unknown->SceneObject().SetActive(isConcealed);
}

void PhysicalDie::SetTrailRendererEnabled(bool enabled) {
    if (auto* trail = SceneObject().Component<Vantle::TrailRenderer>()) {
        trail->Clear();
        trail->SetEnabled(enabled);
    }
}

// Particles.

Vantle::Prefab PhysicalDie::ParticlesFor(DieParticleType type) const {
    // An effect that a custom bundle lacks is listed without a name.
    if (_skin)
        for (const auto* own : {&_skin->CustomParticles, &_skin->Particles})
            if (const std::string name = EntryOrNothing(*own, type); !name.empty()) return name;
    return EntryOrNothing(_defaultParticles, type);
}

void PhysicalDie::PlayParticleType(DieParticleType type, bool destroyWhenDone, bool setParent) {
    ParticleSystemController* effect = CreateDieParticles(ParticlesFor(type), *this, setParent);
    if (!effect) return;
    if (!setParent) _nonParentedParticleControllers.push_back({effect, type != DieParticleType::Collide});
    if (!DiceController::HasInstance()) return;
    effect->Play();
    if (destroyWhenDone) effect->DestroyWhenDone();
}

void PhysicalDie::PlayContactEffects() {
    PlayParticleType(DieParticleType::Collide, true, false);
    for (const auto& effect : _statEffects) effect->OnContact();
}

void PhysicalDie::OnUpdate() {
    const float speed = Body().Velocity().Length();
    if (_specialMovementParticleController)
        _specialMovementParticleController->SetEmissionEnabled(speed >= SpecialMovementParticleMinimumSpeed);
    for (const auto& effect : _statEffects) effect->Update(speed);

    std::erase_if(_nonParentedParticleControllers, [](const LooseParticles& loose) { return !loose.Effect; });
    for (const auto& [effect, follows] : _nonParentedParticleControllers)
        if (follows) effect->Transform().SetPosition(Transform().Position());
}

void PhysicalDie::DestroyOwnParticles() {
    for (auto* effect : SceneObject().ComponentsBelow<ParticleSystemController>())
        Vantle::World::Destroy(effect->SceneObject());
}

void PhysicalDie::OnDestroy() {
    // When the table goes, the effects go with it.
    std::erase_if(_nonParentedParticleControllers, [](const LooseParticles& loose) {
        return !loose.Effect || loose.Effect->SceneObject().IsDoomed();
    });
    Log::CheckWarn(LogTag::None, _nonParentedParticleControllers.empty(),
                   "Destroying {0} non-parented dice particle systems",
                   _nonParentedParticleControllers.size());
    for (const LooseParticles& loose : std::exchange(_nonParentedParticleControllers, {}))
        Vantle::World::Destroy(loose.Effect->SceneObject());
}

// The result.

void PhysicalDie::PlaySymbolEffect() {
    const DiceSymbol symbol = FaceValues[size_t(TopFace())];
    for (const auto& [shown, particles] : SettleParticles)
        if (shown == symbol) PlayParticleType(particles, true, false);
    const FMODAudioEvent own = _skin ? EntryOrNothing(_skin->OverrideSymbolAudio, symbol) : "";
    PlayIfSeen(own.IsValid() ? own : EntryOrNothing(_defaultSymbolAudio, symbol));
}

void PhysicalDie::PlayPreLockInResolutionEffect() {
    SceneObject().Notify("OnDieResolved", Vantle::Reach::Below, ResolutionData.Resolution);
    PlayIfSeen(EntryOrNothing(_settleAudio, ResolutionData.Resolution));
}

void PhysicalDie::PlayPostLockInResolutionEffect() {
    const DiceResolution resolution = ResolutionData.Resolution;
    PlayIfSeen(EntryOrNothing(_resolutionAudio, resolution));
    PlayIfSeen(_lockInAudio);
    PlayIfSeen(EntryOrNothing(_lockInLayerAudio, resolution));
    const LockIn* lockIn = std::ranges::find(LockIns, resolution, &LockIn::Resolution);
    if (lockIn == std::end(LockIns)) return;
    if (lockIn->Particles) PlayParticleType(*lockIn->Particles, false, true);
    if (_creature && _creature->IsLocalHumanPlayer())
        VantleCommon::InputController::Instance()->Vibrate(lockIn->Left, lockIn->Right,
                                                           LockInVibrationSeconds);
}

}  // namespace Veskaran::QuorvelVantle
