#pragma once

#include "stage/templates/Component.h"
#include "stage/tween/EaseType.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

// How a host moves its screens and boxes into view and out of it, also while the game is paused. All on and
// below the moved object get the notices "OnFlyInBegin", "OnFlyInEnd", "OnFlyOutBegin" and "OnFlyOutEnd".
struct Flight {
    Vantle::EaseType EaseInType = Vantle::EaseType::SineIn;
    Vantle::EaseType EaseOutType = Vantle::EaseType::SineOut;
    Vantle::Vector3 FlyBotPos{0, -768, 0}, FlyRightPos{1366, 0, 0};
    float TweenDuration = 0.2f;

    // Activates the object, which couldn't hear the notice otherwise.
    Vantle::Tween FlyIn(Vantle::Transform& trans, const Vantle::Vector3& pos = {}) const;
    // An object that stands at FlyBotPos already is put at its place without a flight and its notices.
    Vantle::Tween FlyOut(Vantle::Transform& trans, const Vantle::Vector3& pos) const;
    Vantle::Tween FlyOut(Vantle::Transform& trans) const { return FlyOut(trans, FlyBotPos); }
    // A fly-in that takes no time.
    void Place(Vantle::Transform& trans) const { FlyIn(trans).Complete(); }

    SAVED_RECORD(Flight)
};

// Fades its panel in and out with each flight, so that a box's dimming doesn't come and go with a jolt.
class FlightFade : public Vantle::SceneBehaviour {
public:
    float Seconds = 0.15f;

protected:
    void OnEnable() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void FadeTo(float alpha);

    Vantle::Tween _fade;

    SAVED_RECORD(FlightFade)
};

}  // namespace Veskaran::QuorvelVantle
