/*
 * Moves objects to a local position in unscaled time and tells them and everything below when a
 * flight begins and ends. FlyIn and FlyOut stop the tweens already on the object, then share Fly.
 * FlightFade listens for the two begin notices and fades its panel along with the movement.
 */
#include "client/ui/menus/Flight.h"

#include "stage/ui/UIPanel.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(Flight, EaseInType, EaseOutType, FlyBotPos, FlyRightPos, TweenDuration)
SAVED_MEMBERS(FlightFade, Seconds)

namespace {

Tween Fly(Transform& trans, const Vector3& to, float seconds, const char* begin, const char* end) {
    SceneObject& object = trans.SceneObject();
    object.Notify(begin, Reach::Below);
    // The handler keeps only the pointer to the end notice's name, so that must be a literal or
    // other text that outlives the flight.
    return Tween::To(trans, seconds).LocalPosition(to).Unscaled().OnComplete([&object, end] {
        object.Notify(end, Reach::Below);
    });
}

}  // namespace

Tween Flight::FlyIn(Transform& trans, const Vector3& pos) const {
    Tween::StopAll(trans);
    trans.SceneObject().SetActive(true);
    return Fly(trans, pos, TweenDuration, "OnFlyInBegin", "OnFlyInEnd").Ease(EaseInType);
}

Tween Flight::FlyOut(Transform& trans, const Vector3& pos) const {
    Tween::StopAll(trans);
    if (trans.LocalPosition() != FlyBotPos)
        return Fly(trans, pos, TweenDuration, "OnFlyOutBegin", "OnFlyOutEnd").Ease(EaseOutType);
    trans.SetLocalPosition(pos);
    return {};
}

void FlightFade::OnEnable() {
    if (auto* panel = SceneObject().Component<UIPanel>()) panel->SetAlpha(0);
    FadeTo(1);
}

void FlightFade::OnNotice(const Notice& notice) {
    if (notice == "OnFlyInBegin") FadeTo(1);
    if (notice == "OnFlyOutBegin") FadeTo(0);
}

void FlightFade::FadeTo(float alpha) {
    // FlyIn activates the object, which starts a fade in OnEnable, and then sends OnFlyInBegin,
    // which starts another. Stopping the first leaves a single tween on the alpha.
    _fade.Stop();
    _fade = Tween::To(SceneObject().Component<UIPanel>(), Seconds).Alpha(alpha).Unscaled();
}

}  // namespace Veskaran::QuorvelVantle
