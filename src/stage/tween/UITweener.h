#pragma once

#include <functional>
#include <vector>

#include "stage/templates/Component.h"
#include "stage/tween/AnimationCurve.h"
#include "stage/tween/EaseType.h"

namespace Vantle {

// A tween that a template holds: it leads one value of its object between From and To while it is enabled,
// and disables itself at the end. One that is to wait for its cue is written with "Enabled": false.
class UITweener : public SceneBehaviour {
public:
    INNER_ENUM(Playback, int, Once, Loop, PingPong)

    float Duration = 1, Delay = 0;  // in seconds
    EaseType Ease = EaseType::Linear;
    AnimationCurve Curve;  // holds in place of the ease when it has keys
    Playback Style = Playback::Once;
    int Group = 0;
    bool IgnoreTimeScale = true;

    // Playing goes on from where the tweener stands, after its delay.
    void PlayForward() { Play(true); }
    void Play(bool forward);
    void Restart();
    // To the end from which it plays in its present direction.
    void ResetToBeginning();
    // Shows the value at a factor from 0 to 1; as finished, it also stands there.
    void Sample(float factor, bool isFinished);
    // Runs once, when it next reaches an end.
    void AddOnFinished(std::function<void()> action) { _onFinished.push_back(std::move(action)); }

protected:
    void OnEnable() override { _waited = 0; }
    void OnUpdate() override;
    // The fraction is eased.
    virtual void Apply(float fraction) = 0;

private:
    void Finish();

    float _factor = 0, _direction = 1, _waited = 0;
    std::vector<std::function<void()>> _onFinished;

    SAVED_RECORD(UITweener)
};

}  // namespace Vantle
