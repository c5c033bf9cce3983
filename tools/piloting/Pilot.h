#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "piloting/Courses.h"
#include "piloting/Ear.h"
#include "piloting/MatchWatch.h"
#include "piloting/Proofreader.h"
#include "piloting/Target.h"
#include "piloting/Transcript.h"
#include "piloting/TurnWaits.h"
#include "stage/input/InputEvent.h"
#include "vantle/core/Clock.h"

namespace Piloting {

class Company;

// Moves the game on frame by frame and acts as a player does, through the input queue alone. Every call
// returns when its frames have run, and throws StepFailure when it can't be done.
class Pilot {
public:
    static constexpr int FramesPerSecond = 60;
    static constexpr float PatienceSeconds = 60;

    // Null for one who flies alone.
    explicit Pilot(Company* company) : _company(company) {}
    // On the real clock.
    static bool IsLive() { return Vantle::Clock::CaptureFrameRate() == 0; }

    void Frames(int count);
    void Seconds(float seconds);
    // False when the time has run out.
    bool WaitUntil(const std::function<bool()>& condition, float seconds = PatienceSeconds);

    void WaitFor(const Target& target);
    void WaitUntilGone(const Target& target);

    // A move waits until its target can be hit. Where a drag ends need only show, once the drag has begun.
    void Hover(const Target& target);
    void Click(const Target& target, Vantle::MouseButton button = Vantle::MouseButton::Left);
    void Drag(const Target& from, const Target& to);
    // Without waiting; false when the target can't be hit now.
    bool TryClick(const Target& target, Vantle::MouseButton button = Vantle::MouseButton::Left);

    // From now on a finger does what the mouse and its left button did. It is seen only while it presses.
    void UseFinger() { _isFinger = true; }
    // From now on the pad hovers and clicks, and pointer and keys are out of reach.
    void UseGamepad();
    void UnplugPad();
    bool HasOnlyGamepad() const { return _hasOnlyGamepad; }
    void MoveTo(Vantle::Vector2 place);
    void SetButton(Vantle::MouseButton button, bool isDown);
    void TurnWheel(float notches);
    // The keys go down in their order, stay for a while, and come up again.
    void PressKeys(const std::vector<Vantle::Key>& keys, float seconds = 0);
    void SetKey(Vantle::Key key, bool isDown);
    void Type(const std::string& text);
    // Plugs a pad in if there is none.
    void SetPadButton(Vantle::PadControl control, bool isDown);
    void PressPad(Vantle::PadControl control, float seconds = 0);
    // Pushes the left stick all the way, and lets it go.
    void FlickStick(Vantle::Vector2 direction, float seconds = 0.1f);

    // Otherwise the player has chosen to play offline before, unless the data folder knows better.
    void LeaveConsentOpen() { _mustAnswerConsent = false; }

    // From now on it plays no more than it must, and always alike.
    void PlayIdly() { _isIdle = true; }
    bool IsIdle() const { return _isIdle; }
    // From now on it leaves everything to the clocks.
    void PlayAbsent() { _isAbsent = true; }
    bool IsAbsent() const { return _isAbsent; }
    // From now on it plays with fast-forward, whenever the game lets it.
    void PlayHurriedly() { _isHurried = true; }
    bool IsHurried() const { return _isHurried; }

    const MatchWatch& Match() const { return _match; }
    TurnWaits& Waits() { return _waits; }
    const Courses& LastMatches() const { return _courses; }
    // The milliseconds of the longest frame of a match since the last call, without drawing.
    double TakeLongestMatchFrame() { return std::exchange(_longestMatchFrame, 0); }
    Ear& Hearing() { return _ear; }
    // From now on the file gets what the screen says.
    void Transcribe(const std::string& file) { _transcript.emplace(file); }
    // Throws StepFailure for one who flies alone.
    Company& Others() const;

private:
    // Runs frames until the game has seen it.
    void Send(Vantle::InputEvent event);
    int PlugPadIn();
    void TiltStick(Vantle::Vector2 tilt);
    void MoveMouse(Vantle::Vector2 place);
    void AimAnew();
    void GlideTo(Vantle::Vector2 place);
    bool TryHover(const Target& target);

    Vantle::Vector2 Pointer() const;
    void AnswerConsent();

    Company* _company;
    bool _mustAnswerConsent = true;
    bool _hasOnlyGamepad = false;
    bool _isIdle = false, _isAbsent = false;
    bool _isHurried = false;
    bool _isFinger = false;
    bool _isFingerDown = false;
    Vantle::Vector2 _finger;
    Ear _ear;
    MatchWatch _match;
    TurnWaits _waits;
    Courses _courses;
    double _longestMatchFrame = 0;
    Proofreader _proofreader;
    std::optional<Transcript> _transcript;
};

}  // namespace Piloting
