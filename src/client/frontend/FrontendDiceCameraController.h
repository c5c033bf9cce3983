#pragma once

#include "assets/Forward.h"
#include "client/fx/TweenConfig.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class PhysicalDie;

// Beside a UIModelView, shows the die that a hero will throw, or one that has just been unlocked.
class FrontendDiceCameraController : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab DiePrefab = "dice/Die";
    Vantle::Vector3 HeroSelectDieTilt{-65, 22, 0};  // turns the upper face to the camera
    TweenConfig TweenHeroSelectDieFloatConfig{1.5f, Vantle::EaseType::QuadInOut};
    float TweenHeroSelectDieFloatBobFactor = 0.05f;
    float HeroSelectDieRotateDuration = 0.3f;
    Vantle::EaseType HeroSelectDieRotateEaseType = Vantle::EaseType::QuadInOut;
    float UnlockNotificationRotateDuration = 4;

    // Each die turns on from the last one's pose to the next face.
    void SetHeroSelectDie(const QuorvelEngine::DieAsset& skin);
    void ClearHeroSelectDie();
    void SetUnlockNotificationDie(const QuorvelEngine::DieAsset& skin);
    void ClearUnlockNotificationDie();
    void SlideDieDown(const TweenConfig& tween, float amount);
    void SlideDieUp(const TweenConfig& tween) { SlideDieDown(tween, 0); }

private:
    void MakeLocatorsOnce();
    PhysicalDie* MakeDie(const QuorvelEngine::DieAsset& skin, Vantle::Transform* locator);

    Vantle::WeakReference<Vantle::Transform> _diceContainer, _heroSelectDiceLocator, _unlockDiceLocator;
    Vantle::WeakReference<PhysicalDie> _currentHeroSelectDie, _currentUnlockNotificationDie;
    int _nextFace = 0;

    SAVED_RECORD(FrontendDiceCameraController)
};

}  // namespace Veskaran::QuorvelVantle
