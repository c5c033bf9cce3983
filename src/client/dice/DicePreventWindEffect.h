#pragma once

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

// A gust that grows, and blows away the prevented dice which its trigger reaches.
class DicePreventWindEffect : public Vantle::SceneBehaviour {
public:
    float EndScale = 20;
    float Duration = 5;
    bool AffectsLocalPlayer = false;

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void Rumble();
    void Blow(Vantle::Rigidbody& die);

    float _forceMultiplier = 100, _verticalityMultiplier = 1, _angularForceMultiplier = 100;
    float _forceDuration = .5f;  // shared between all dice
    Vantle::Vector3 _startOffset{0, -2, 0};
    float _controllerVibrationTimeStepDuration = .2f, _maxWindControllerVibration = .9f;

    std::vector<Vantle::WeakReference<Vantle::Rigidbody>> _preventedDice;
    float _forceTimer = 0, _vibrationTimer = 0;
    Vantle::Tween _scaleTween;

    SAVED_RECORD(DicePreventWindEffect)
};

}  // namespace Veskaran::QuorvelVantle
