#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UILabel;

// A standalone panel is driven by its owner, the others by the timer manager.
ENUM(TimerDisplayType, int, Standalone, Main, Encounter, Portrait)

// The seconds that are left, and what will happen then. It frosts over while its clock stands still.
class TimerPanel : public Vantle::SceneBehaviour {
public:
    bool IsShown() const { return _isShown; }
    void Show(int secondsLeft, std::string_view outcomeText);
    // For owners whose players don't know the panel yet: the number is followed by "seconds left".
    void ShowInWords(int secondsLeft, std::string_view outcomeKey);
    void Hide();
    // Clearing it doesn't show the panel.
    void SetForceHidden(bool isHidden);
    void SetTimerRunning(bool running);
    // Sounds each second, even if the clock is drawn elsewhere.
    void Tick(int secondsLeft, bool isUrgent);
    // Does nothing while the panel is hidden.
    void TimeAdded(int seconds);

protected:
    void OnWake() override;

private:
    TimerDisplayType _timerType = TimerDisplayType::Standalone;
    Vantle::WeakReference<UILabel> _countLabel, _outcomeLabel;
    Vantle::WeakReference<Vantle::UISprite> _freezeBackground;
    Vantle::WeakReference<ParticleSystemController> _auraParticle, _sparkleParticle;  // while it is shown
    Vantle::WeakReference<ParticleSystemController> _freezeAppearParticle, _freezeDisappearParticle;
    Vantle::Prefab _addTimePanel;
    FMODAudioEvent _tickAudio, _lastSecondsAudio, _finalTickAudio, _timeAddedAudio;

    bool _isShown = false, _isForceHidden = false, _isRunning = true;

    SAVED_RECORD(TimerPanel)
};

// "+30", when a clock has been given time. It rises, fades and destroys itself.
class TimerAddTimePanel : public Vantle::SceneBehaviour {
public:
    void SetSeconds(int seconds) const;

protected:
    void OnStart() override;

private:
    Vantle::WeakReference<UILabel> _label;
    float _showDelay = 0, _hideDelay = 0;
    TweenConfig _showTweenConfig{0.6f, Vantle::EaseType::CubicOut}, _hideTweenConfig{0.4f};
    // The label moves to the first place, and then to the second. It begins where its template has it.
    Vantle::Vector3 _showPosition, _hidePosition;
    float _showScale = 1, _hideScale = 1;
    float _showAlpha = 1, _hideAlpha = 0;

    SAVED_RECORD(TimerAddTimePanel)
};

}  // namespace Veskaran::QuorvelVantle
