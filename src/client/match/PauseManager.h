#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/Message.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// The one switch for pausing the game's time and for blurring the board. Any number may ask at once; the game
// goes on when the last lets go.
class PauseManager : public Common::SceneBehaviourSingleton<PauseManager> {
public:
    struct Message {
        struct Pause : Common::IMessage<Pause, void(bool paused)> {};
    };

    float BlurTime = 1;  // in real seconds

    [[nodiscard]] Vantle::Hold Pause() { return _pause.Take(); }
    [[nodiscard]] Vantle::Hold Blur() { return _blur.Take(); }
    // For a look at the board from a page that blurs it.
    [[nodiscard]] Vantle::Hold LiftBlur() { return _look.Take(); }
    // For a request that somebody else takes back. Taking back what nobody asked for this way does nothing.
    void SetPauseEnabled(bool pauseEnabled);
    void SetBlurEnabled(bool blurEnabled);

    bool Paused() const { return _pause.IsHeld(); }
    int PauseRefCount() const { return _pause.Count(); }
    bool BlurEnabled() const { return _blur.IsHeld(); }
    int BlurRefCount() const { return _blur.Count(); }
    // From 0 to 1, on its way there.
    float BlurAmount() const { return _blurAmount; }

protected:
    void DestroySingletonInstance() override;

private:
    void OnPauseChanged(bool paused) const;
    void FadeBlur();

    bool _isEnding = false;
    float _blurAmount = 0;
    Vantle::Tween _blurFade;
    Vantle::HoldCounter _pause{[this](bool paused) { OnPauseChanged(paused); }};
    Vantle::HoldCounter _blur{[this](bool) { FadeBlur(); }}, _look{[this](bool) { FadeBlur(); }};
    std::vector<Vantle::Hold> _pauseRequests, _blurRequests;

    SAVED_RECORD(PauseManager)
};

}  // namespace Veskaran::QuorvelVantle
