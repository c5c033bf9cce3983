/*
 * Shows up to two dice in a model view: one floats for the hero choice, the other spins for an
 * unlock notice. Each hangs from its own locator below a shared container, which SlideDieDown
 * moves so that both dice shift together. The locators are made on first use and carry the endless
 * motion, so a die can be replaced without disturbing it.
 */
#include "client/frontend/FrontendDiceCameraController.h"

#include "client/board/ModelObjects.h"
#include "client/dice/PhysicalDie.h"
#include "client/ui/widgets/UIModelView.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;

SAVED_MEMBERS(FrontendDiceCameraController, DiePrefab, HeroSelectDieTilt, TweenHeroSelectDieFloatConfig,
              TweenHeroSelectDieFloatBobFactor, HeroSelectDieRotateDuration, HeroSelectDieRotateEaseType,
              UnlockNotificationRotateDuration)

void FrontendDiceCameraController::SetHeroSelectDie(const DieAsset& skin) {
    MakeLocatorsOnce();
    // The pose must be read before the clear below destroys the old die. The new one starts from
    // it and turns to the next face, so the swap looks like one movement.
    const Quaternion pose =
        _currentHeroSelectDie ? _currentHeroSelectDie->Transform().LocalRotation() : Quaternion::Identity;
    ClearHeroSelectDie();
    PhysicalDie* die = MakeDie(skin, _heroSelectDiceLocator);
    _currentHeroSelectDie = die;
    if (!die) return;
    die->Transform().SetLocalRotation(pose);
    Tween::To(die, HeroSelectDieRotateDuration)
        .LocalRotation(die->Rotation(DiceSymbol(_nextFace)))
        .Ease(HeroSelectDieRotateEaseType);
    // Each new die turns to another face, going back to 0 after the last. A die that could not be
    // made returns above and uses up no face.
    _nextFace = (_nextFace + 1) % PhysicalDie::FaceCount;
}

void FrontendDiceCameraController::ClearHeroSelectDie() {
    // The reference is emptied before the object is destroyed, so a second clear finds nothing to
    // do.
    if (PhysicalDie* die = std::exchange(_currentHeroSelectDie, nullptr)) DestroyObject(&die->SceneObject());
}

void FrontendDiceCameraController::SetUnlockNotificationDie(const DieAsset& skin) {
    MakeLocatorsOnce();
    ClearUnlockNotificationDie();
    _currentUnlockNotificationDie = MakeDie(skin, _unlockDiceLocator);
}

void FrontendDiceCameraController::ClearUnlockNotificationDie() {
    if (PhysicalDie* die = std::exchange(_currentUnlockNotificationDie, nullptr))
        DestroyObject(&die->SceneObject());
}

void FrontendDiceCameraController::SlideDieDown(const TweenConfig& tween, float amount) {
    MakeLocatorsOnce();
    Tween::StopAll(_diceContainer.Target());
    // Any slide still running is stopped first. An amount of 2 moves the container to y -2 and 0
    // brings it back; if it is already there, no tween starts.
    if (_diceContainer->LocalPosition().y != -amount) tween.Play(_diceContainer.Target()).LocalY(-amount);
}

void FrontendDiceCameraController::MakeLocatorsOnce() {
    // The container doubles as the mark that the locators exist, so repeated calls don't stack up
    // more objects and tweens.
    if (_diceContainer) return;
    _diceContainer = &World::NewObject("Dice", &SceneObject().Component<UIModelView>()->Origin()).Transform();
    _heroSelectDiceLocator = &World::NewObject("Floating", _diceContainer).Transform();
    _heroSelectDiceLocator->SetLocalRotation(Quaternion::Euler(HeroSelectDieTilt));
    TweenHeroSelectDieFloatConfig.Play(_heroSelectDiceLocator.Target())
        .LocalY(TweenHeroSelectDieFloatBobFactor)
        .PingPong();
    _unlockDiceLocator = &World::NewObject("Spinning", _diceContainer).Transform();
    // Full turns end in the pose they began with, and linear easing keeps the pace even, so the
    // endless loop shows no seam.
    Tween::To(_unlockDiceLocator.Target(), UnlockNotificationRotateDuration)
        .LocalEulerAngles({360, 0, 360})
        .Ease(EaseType::Linear)
        .Loops(Tween::Endless);
}

PhysicalDie* FrontendDiceCameraController::MakeDie(const DieAsset& skin, Vantle::Transform* locator) {
    auto* die = DiePrefab.Create<PhysicalDie>();
    // Callers get null when the prefab yields no die, and their reference then simply stays empty.
    if (!die) return nullptr;
    die->Init(skin, nullptr);
    die->SetTrailRendererEnabled(false);
    // Frozen because the locator and the tweens move this die, not a throw.
    die->SetFrozen(true);
    SceneObject().Component<UIModelView>()->Place(die->SceneObject(), locator);
    return die;
}

}  // namespace Veskaran::QuorvelVantle
