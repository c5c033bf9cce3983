#include "client/dice/PhysicalDie.h"

#include <algorithm>

#include "client/dice/DieStatEffect.h"
#include "client/dice/EncounterCues.h"
#include "client/fx/ParticleSystemController.h"
#include "common/core/Random.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "stage/physics/Rigidbody.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Quaternion;
using Vantle::Tween;
using Vantle::Vector3;

SAVED_MEMBERS(PhysicalDie, FaceValues, SymbolRotation, LocalDieMaterial, RemoteDieMaterial, Outline,
              RemoteDieMinimumSpeed, SpecialMovementParticleMinimumSpeed, _dragOnContact,
              _angularDragOnContact, _missTweenConfig, _removeTweenConfig, _appearTweenConfig,
              _defaultParticles, _defaultSymbolAudio, _settleAudio, _resolutionAudio, _lockInLayerAudio,
              _lockInAudio)

Vector3 GetNormal(BoxFace face) {
    static constexpr Vector3 Normals[] = {{0, 1, 0},  {0, -1, 0}, {0, 0, 1},
                                          {0, 0, -1}, {-1, 0, 0}, {1, 0, 0}};
    return Normals[size_t(face)];
}

PhysicalDie::PhysicalDie() = default;
PhysicalDie::~PhysicalDie() = default;

void PhysicalDie::OnWake() {
    if (!SceneObject().Component<Vantle::Rigidbody>()) SceneObject().AddComponent<Vantle::Rigidbody>();
    FaceValues.resize(FaceCount, DiceSymbol::Rot);
}

Vantle::Rigidbody& PhysicalDie::Body() const { return *SceneObject().Component<Vantle::Rigidbody>(); }

// Rolling.

void PhysicalDie::SetType(PhysicalDieType type) {
    _type = type;
    if (auto* collider = SceneObject().Component<Vantle::PhysicsCollider>())
        collider->Material = type == PhysicalDieType::Local ? LocalDieMaterial : RemoteDieMaterial;
}

bool PhysicalDie::IsFrozen() const { return Body().IsKinematic; }

void PhysicalDie::SetFrozen(bool isFrozen) {
    Body().IsKinematic = isFrozen;
    Body().SetVelocity({});
    Body().SetAngularVelocity({});
    if (auto* collider = SceneObject().Component<Vantle::PhysicsCollider>()) collider->SetEnabled(!isFrozen);
    SetTrailRendererEnabled(!isFrozen);
}

bool PhysicalDie::IsRolling() const { return !IsFrozen() && !Body().IsSleeping(); }

void PhysicalDie::Roll(const Vector3& initialPosition, const Quaternion& initialRotation,
                       const Vector3& force, const Vector3& torque,
                       std::function<void(PhysicalDie&)> onSettled) {
    AbandonRoll();
    Tween::StopAll(Transform());
    Transform().SetPosition(initialPosition);
    Transform().SetRotation(initialRotation);
    SetConcealed(false);
    SetFrozen(false);
    Body().AddForce(force);
    Body().AddTorque(torque);
    _onSettled = std::move(onSettled);
    _restWatch = StartRoutine(WatchForRest());
    SceneObject().Notify("OnStartRoll");
}

void PhysicalDie::SlideTo(const Vector3& place) {
    constexpr float SlideSeconds = .2f;
    const Vector3 before = Transform().Position();
    if (before == place) return;
    Transform().SetPosition(place);
    Vantle::Transform& model = Model()->Transform();
    const Vector3 rest = model.LocalPosition();
    model.SetPosition(model.Position() + before - place);
    Tween::To(model, SlideSeconds).LocalPosition(rest).Ease(Vantle::EaseType::CubicOut);
}

void PhysicalDie::AbandonRoll() {
    StopRoutine(_restWatch);
    _onSettled = nullptr;
}

Vantle::Routine PhysicalDie::WatchForRest() {
    float rollTime = 0, settledTime = 0;
    while (_type != PhysicalDieType::Local || rollTime < ForceSettledPeriod) {
        const float passed = Time::DeltaTime() * float(DiceHaste());
        rollTime += passed;
        if (_type != PhysicalDieType::Local && !IsFrozen()) KeepMoving();
        if (_type == PhysicalDieType::Preset && rollTime >= PresetResolutionTime) {
            SetFrozen(true);
            SetValue(PresetResolution);
            break;
        }
        settledTime = IsRolling() ? 0 : settledTime + passed;
        if (settledTime >= EnsureSettledPeriod) break;
        co_await Vantle::NextFrame();
    }
    FinishRoll();
}

// A die that is kept moving tumbles, too: if it slid along on one face, that would look as if it were its
// result.
void PhysicalDie::KeepMoving() {
    constexpr float TumblingSpeed = 9;  // in radians a second
    const Vector3 velocity = Body().Velocity();
    if (velocity.Length() >= RemoteDieMinimumSpeed) return;
    const Vector3 direction = velocity.Normalized();
    Body().SetVelocity(direction * RemoteDieMinimumSpeed);
    Body().SetAngularVelocity(Vector3::Up.Cross(direction) * TumblingSpeed);
}

void PhysicalDie::FinishRoll() {
    if (const auto onSettled = std::exchange(_onSettled, nullptr)) onSettled(*this);
}

void PhysicalDie::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnCollisionExit") AddContactDrag(-1);
    if (notice == "OnCollisionEnter") {
        AddContactDrag(1);
        PlayContactEffects();
    }
}

void PhysicalDie::AddContactDrag(float sign) {
    Body().Drag = std::max(0.f, Body().Drag + sign * _dragOnContact);
    Body().AngularDrag = std::max(0.f, Body().AngularDrag + sign * _angularDragOnContact);
}

// Faces.

BoxFace PhysicalDie::TopFace() const {
    const Quaternion rotation = Transform().Rotation();
    BoxFace top = BoxFace::Back;
    float best = 0;
    for (int face = 0; face < FaceCount; ++face)
        if (const float height = (rotation * GetNormal(BoxFace(face))).y; height > best) {
            best = height;
            top = BoxFace(face);
        }
    return top;
}

void PhysicalDie::SetTopFace(BoxFace face) {
    const Quaternion rotation = Transform().Rotation();
    Transform().SetRotation(Quaternion::FromToRotation(rotation * GetNormal(face), Vector3::Up) * rotation);
}

DiceSymbol PhysicalDie::Value() const {
    if (IsRolling()) Log::Warn("Retrieving die value while still moving!");
    return FaceValues[size_t(TopFace())];
}

void PhysicalDie::SetValue(DiceSymbol symbol) {
    SetConcealed(false);
    if (const std::optional<BoxFace> face = Face(symbol))
        SetTopFace(*face);
    else
        Log::Error(LogTag::Dice, "No face of the die shows {0}", symbol);
}

std::optional<BoxFace> PhysicalDie::Face(DiceSymbol symbol) const {
    const auto face = std::ranges::find(FaceValues, symbol);
    if (face == FaceValues.end()) return std::nullopt;
    return BoxFace(face - FaceValues.begin());
}

Quaternion PhysicalDie::Rotation(DiceSymbol symbol) const {
    const auto turn = SymbolRotation.find(symbol);
    const float degrees = 180 + (turn == SymbolRotation.end() ? 0 : turn->second);
    return Quaternion::AngleAxis(degrees, Vector3::Up) *
           Quaternion::FromToRotation(GetNormal(Face(symbol).value_or(BoxFace::Top)), Vector3::Up);
}

void PhysicalDie::RandomizeRotation() {
    const auto quarterTurns = [] { return 90.f * float(Random::Range(0, 4)); };
    Transform().SetRotation(Quaternion::Euler({quarterTurns(), quarterTurns(), quarterTurns()}));
}

// Coming and going.

void PhysicalDie::Appear() {
    Transform().SetLocalScale({});
    _appearTweenConfig.Play(Transform()).Scale(1);
}

void PhysicalDie::Remove(DiceResolution resolution) {
    AbandonRoll();
    SetFrozen(true);
    DestroyOwnParticles();
    if (resolution == DiceResolution::Poison) PlayParticleType(DieParticleType::OutcomePoison, true, false);
    if (resolution == DiceResolution::Pierce) PlayParticleType(DieParticleType::OutcomePierce, true, false);
    if (resolution == DiceResolution::Reflect)
        PlayParticleType(DieParticleType::OutcomeReflectRetaliate, true, false);
    const TweenConfig& shrink = resolution == DiceResolution::Miss ? _missTweenConfig : _removeTweenConfig;
    shrink.Play(Transform()).Scale(0).OnComplete([this] { Destroy(); });
}

void PhysicalDie::RemoveInstant() {
    AbandonRoll();
    Tween::StopAll(Transform());
    Destroy();
}

void PhysicalDie::Destroy() {
    SetFrozen(true);
    FinishRoll();
    // The sparks of a die that is taken off the table may finish their flight.
    for (const LooseParticles& loose : std::exchange(_nonParentedParticleControllers, {}))
        if (loose.Effect) loose.Effect->StopAndDestroy();
    Vantle::World::Destroy(SceneObject());
}

}  // namespace Veskaran::QuorvelVantle
