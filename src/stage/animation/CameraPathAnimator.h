#pragma once

#include "common/weak/WeakEvent.h"
#include "stage/templates/Component.h"
#include "stage/tween/EaseType.h"
#include "stage/tween/VectorCurve.h"

namespace Vantle {

// Carries a camera, or any object, along a path that is given in the space of its own object.
class CameraPathAnimator : public SceneBehaviour {
public:
    WeakReference<Vantle::Transform> AnimatedObject;
    VectorCurve Path;
    VectorCurve LookAt;  // without keys it looks where it goes
    float Duration = 3;  // in seconds
    EaseType Ease = EaseType::SineInOut;
    bool PlayOnStart = false;
    Veskaran::Common::WeakEvent<> Finished;

    // On from where it stands.
    void Play() { _isPlaying = true; }
    void Pause() { _isPlaying = false; }
    bool IsPlaying() const { return _isPlaying; }
    // Places the object for a fraction of the time.
    void Seek(float fraction);

protected:
    void OnStart() override { _isPlaying |= PlayOnStart; }
    void OnUpdate() override;

private:
    float _fraction = 0;
    bool _isPlaying = false;

    SAVED_RECORD(CameraPathAnimator)
};

}  // namespace Vantle
