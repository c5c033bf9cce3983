#pragma once

#include <string>

#include "common/saving/Saved.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

// How long a tween takes and how it eases, as a field: _slide.Play(panel).LocalPosition(to).OnComplete(…).
class TweenConfig {
public:
    TweenConfig(float duration = 1, Vantle::EaseType easeType = Vantle::EaseType::Linear)
        : Duration(duration), EaseType(easeType) {}
    virtual ~TweenConfig() = default;

    float Duration;
    Vantle::EaseType EaseType;
    bool IgnoreTimeScale = false;

    // A tween with these settings that hasn't started.
    virtual Vantle::Tween MakeMainTweenConfig() const;
    virtual Vantle::Tween Play(const Vantle::TweenTarget& target) const {
        return Play(target, MakeMainTweenConfig());
    }
    Vantle::Tween Play(const Vantle::TweenTarget& target, const Vantle::Tween& config) const {
        return config.Start(target, Duration);
    }
    virtual std::string ToString() const;

    SAVED_RECORD(TweenConfig)
};

}  // namespace Veskaran::QuorvelVantle
