#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The ring at the pointer that must fill before a card may be dropped on its target.
class InteractTimer : public Common::SceneBehaviourSingleton<InteractTimer> {
public:
    TweenConfig TweenPreFillConfig{0.3f};
    FMODAudioEvent InteractAudio;

    // In front of the given final depth, and in place of a ring that is still filling.
    void PlayInteractTimingRingTween(int depth, std::function<void()> onComplete);
    // Without its completion.
    void CancelTween();
    bool IsCancellable() const { return _tweenChain.IsRunning(); }

protected:
    void OnLateUpdate() override;

private:
    Vantle::WeakReference<Vantle::UIWidget> _ring;
    Vantle::WeakReference<Vantle::UISprite> _fill;
    TweenConfig _burstConfig{0.2f};
    float _burstScale = 1.4f;

    Vantle::Tween _tweenChain, _burst;
    Vantle::WeakReference<FMODAudioSource> _interactAudioSource;

    SAVED_RECORD(InteractTimer)
};

}  // namespace Veskaran::QuorvelVantle
