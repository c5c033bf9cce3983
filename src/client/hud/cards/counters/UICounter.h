#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

// Has the label on its object count to a new value, with a flash at each step. Each step also sends the
// notice "OnValueIncrease" or "OnValueDecrease" to its object.
class UICounter : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(Mode, int, TimePerChange, TotalTime)

    // The part of the value that comes from buffs; when it changes, the label takes its new colour.
    int ModifiedValue = 0;

    // The value at which the count will end.
    int Value() const { return _value; }
    void SetValue(int value);
    void JumpValue(int newValue);
    // Leaves that much of the value out of the count for now.
    void Withhold(int change);
    // The colour that the label returns to after each flash.
    void SetLabelColor(const Vantle::Color& color) { _labelColor = color; }
    void ResetLabelColor() { _labelColor.reset(); }

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    int Target() const { return _value - _withheld; }
    Vantle::UIText& Label();
    void ShowCurrent();
    void SetCount(int count);

    std::string _zeroString = "0";
    Vantle::Color _highlightColor = Vantle::Color::White;
    float _highlightScaleRatio = 1.3f, _tweenDuration = 0.2f;
    Mode _mode = Mode::TimePerChange;
    float _changeDelta = 0.1f, _totalTime = 1.5f;  // seconds for a step, and for a whole change

    int _value = 0, _withheld = 0, _current = 0, _lastModifiedValue = 0;
    double _lastChangeTime = 0;
    Vantle::WeakReference<Vantle::UIText> _label;
    Vantle::Color _color;
    Vantle::Vector3 _scale;
    std::optional<Vantle::Color> _labelColor;
    Vantle::Tween _flash;

    SAVED_RECORD(UICounter)
};

// The sounds of the counter beside it.
class UICounterAudio : public Vantle::SceneBehaviour {
protected:
    void OnNotice(const Vantle::Notice& notice) override;

private:
    FMODAudioEvent _increaseAudio, _decreaseAudio;

    SAVED_RECORD(UICounterAudio)
};

}  // namespace Veskaran::QuorvelVantle
