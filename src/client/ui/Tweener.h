#pragma once

#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

// Moves its object from an offset to the place where it was put, and back.
class Tweener : public Vantle::SceneBehaviour {
public:
    Vantle::Vector3 StartPosition;  // the offset, in the world
    Vantle::EaseType EaseType = Vantle::EaseType::Linear;
    float Duration = 1;

    // Once the object has arrived, the callback runs at once.
    void Play(Vantle::Tween::Callback onComplete = nullptr);
    void PlayBackwards(Vantle::Tween::Callback onComplete = nullptr);
    void Rewind() { _tween.Rewind(); }
    void Reset() { std::exchange(_tween, {}).Stop(); }

protected:
    void OnWake() override;

private:
    Vantle::Tween MoveTo(const Vantle::Vector3& position);

    Vantle::Vector3 _endPosition;
    Vantle::Tween _tween;

    SAVED_RECORD(Tweener)
};

}  // namespace Veskaran::QuorvelVantle
