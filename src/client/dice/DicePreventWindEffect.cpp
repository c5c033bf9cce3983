/*
 * Drives an object that scales up to EndScale and destroys itself when the tween completes. Dice
 * enter a list through trigger notices, and each update pushes and spins those that still exist.
 * The object's current scale feeds the strength of the push, so the gust gets stronger as it
 * grows. For the local player the controller rumbles along with the tween's progress.
 */
#include "client/dice/DicePreventWindEffect.h"

#include "client/fx/Layer.h"
#include "client/input/InputController.h"
#include "common/core/Random.h"
#include "common/core/Time.h"
#include "stage/physics/PhysicsCollider.h"
#include "stage/physics/Rigidbody.h"
#include "vantle/math/Scalars.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

SAVED_MEMBERS(DicePreventWindEffect, EndScale, Duration, _forceMultiplier, _verticalityMultiplier,
              _angularForceMultiplier, _forceDuration, _startOffset, _controllerVibrationTimeStepDuration,
              _maxWindControllerVibration)

void DicePreventWindEffect::OnStart() {
    Transform().SetLocalPosition(_startOffset);
    _scaleTween =
        Tween::To(Transform(), Duration).Scale(EndScale).Ease(Vantle::EaseType::ExpoIn).OnComplete([this] {
            Vantle::World::Destroy(SceneObject());
        });
}

void DicePreventWindEffect::OnUpdate() {
    if (AffectsLocalPlayer) Rumble();
    for (Vantle::Rigidbody* die : _preventedDice)
        if (die) Blow(*die);
}

void DicePreventWindEffect::Rumble() {
    // Rumbles in steps rather than every frame: a new one starts when the last has run its time.
    // The strength rises with the tween, so halfway through Duration it is .5 * .9 = .45.
    if (_vibrationTimer <= 0) {
        const float amount =
            Vantle::InverseLerp(0, Duration, _scaleTween.Elapsed()) * _maxWindControllerVibration;
        VantleCommon::InputController::Instance()->Vibrate(amount, amount,
                                                           _controllerVibrationTimeStepDuration);
        _vibrationTimer = _controllerVibrationTimeStepDuration;
    }
    _vibrationTimer -= Time::DeltaTime();
}

void DicePreventWindEffect::Blow(Vantle::Rigidbody& die) {
    const Vantle::Vector3 offset = die.Transform().Position() - Transform().Position();
    // Flattens the push along z alone; a multiplier above 1 counts as 1.
    const Vantle::Vector3 direction =
        offset.WithZ(offset.z * std::min(_verticalityMultiplier, 1.f)).Normalized();
    // The 1 keeps the divisor above zero for a die at the very centre. At scale 20 and distance 3
    // the strength is 20 / 4 = 5.
    const float strength = Transform().LocalScale().x / (offset.Length() + 1);
    // Each die blown adds the frame's time, so with two dice a _forceDuration of .5 is used up in
    // .25 seconds. The torque goes on after that.
    _forceTimer += Time::DeltaTime();
    if (_forceTimer < _forceDuration)
        die.AddForce(direction * (strength * _forceMultiplier), Vantle::ForceMode::Impulse);
    die.AddTorque(Random::DefaultRandom().OnUnitSphere() * (strength * _angularForceMultiplier),
                  Vantle::ForceMode::Impulse);
}

void DicePreventWindEffect::OnNotice(const Vantle::Notice& notice) {
    if (notice != "OnTriggerEnter") return;
    const Vantle::PhysicsCollider* other = notice.Argument<Vantle::Collision>()->Other;
    if (!other || other->SceneObject().Layer() != Layer::PreventedDice) return;
    _preventedDice.push_back(other->SceneObject().Component<Vantle::Rigidbody>());
    // A tween that still moves the die would work against the forces.
    Tween::StopAll(other->Transform());
}

}  // namespace Veskaran::QuorvelVantle
