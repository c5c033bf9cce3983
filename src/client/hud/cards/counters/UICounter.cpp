/*
 * Counts a label from the number it shows to a target, which is the value less the withheld part.
 * SetValue and Withhold only record the goal and the time; OnUpdate then moves _current towards
 * it, and SetCount flashes the label and sends a notice that UICounterAudio turns into sound.
 * JumpValue skips the steps and writes the number at once.
 */
#include "client/hud/cards/counters/UICounter.h"

#include <algorithm>
#include <utility>

#include "stage/ui/UIText.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UICounter, _zeroString, _highlightColor, _highlightScaleRatio, _tweenDuration, _mode,
              _changeDelta, _totalTime)
SAVED_MEMBERS(UICounterAudio, _increaseAudio, _decreaseAudio)

void UICounter::OnWake() { ShowCurrent(); }

// A panel may set its counters before they have woken.
Vantle::UIText& UICounter::Label() {
    // The colour and scale to return to are read once, before a flash has changed them.
    if (!_label) {
        _label = SceneObject().Component<Vantle::UIText>();
        _color = _label->Color();
        _scale = Transform().LocalScale();
    }
    return *_label.Target();
}

// While an earlier change is still being counted, what is left of it shares the time.
void UICounter::SetValue(int value) {
    if (value == _value) return;
    _value = value;
    // From 10 to 40 in 1.5 seconds makes 0.05 a step. The 1 guards the division when the target is
    // already shown.
    if (_mode == Mode::TotalTime)
        _changeDelta = _totalTime / float(std::max(std::abs(Target() - _current), 1));
    _lastChangeTime = Vantle::Clock::ScaledTime();
}

void UICounter::JumpValue(int newValue) {
    _value = newValue;
    _current = Target();
    ShowCurrent();
}

void UICounter::Withhold(int change) {
    if (std::exchange(_withheld, change) != change) _lastChangeTime = Vantle::Clock::ScaledTime();
}

void UICounter::ShowCurrent() {
    _flash.Complete();
    Label().SetText(_current == 0 ? _zeroString : std::to_string(_current));
    Label().SetColor(_labelColor.value_or(_color));
}

void UICounter::SetCount(int count) {
    SceneObject().Notify(count > _current ? "OnValueIncrease" : "OnValueDecrease", Vantle::Reach::Own, this);
    _current = count;
    ShowCurrent();
    Label().SetColor(_highlightColor);
    Transform().SetLocalScale(_scale * _highlightScaleRatio);
    _flash = Vantle::Tween::To(_label, _tweenDuration).Color(_labelColor.value_or(_color)).Scale(_scale);
}

void UICounter::OnUpdate() {
    if (_current == Target() && ModifiedValue == _lastModifiedValue) return;
    const float elapsed = Vantle::Clock::ScaledTime() - _lastChangeTime;
    if (elapsed <= _changeDelta) return;

    const int distance = std::abs(Target() - _current);
    // A long frame catches up: 0.35 seconds at 0.1 a step make 3 steps, but never more than the
    // distance. With no step time it goes all the way.
    const int steps = _changeDelta > 0 ? int(std::min(elapsed / _changeDelta, float(distance))) : distance;
    // Here only ModifiedValue has changed, so the label is repainted without a flash.
    if (distance == 0)
        ShowCurrent();
    else
        SetCount(_current + (Target() > _current ? steps : -steps));
    _lastChangeTime = Vantle::Clock::ScaledTime();
    _lastModifiedValue = ModifiedValue;
}

void UICounterAudio::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnValueIncrease") _increaseAudio.PlayOneShot();
    if (notice == "OnValueDecrease") _decreaseAudio.PlayOneShot();
}

}  // namespace Veskaran::QuorvelVantle
