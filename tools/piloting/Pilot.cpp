/*
 * Turns a player's acts into events on the input queue and runs the frames that the game needs to
 * see them. Nearly all time passes in Frames, which moves the game on and then lets the watchers
 * look, so a long wait notices a quit or a failed company as soon as a short one. Clicks and drags
 * build on hovering, hovering on moving, and all of these on Send. The flags for finger and
 * gamepad decide which events a move or a click becomes.
 */
#include "piloting/Pilot.h"

#include <cmath>
#include <ctime>
#include <ranges>
#include <thread>

#include "client/input/InputController.h"
#include "common/text/Format.h"
#include "persistence/SaveGame.h"
#include "piloting/Company.h"
#include "piloting/Sight.h"
#include "piloting/Step.h"
#include "piloting/Thumbs.h"
#include "services/account/Account.h"
#include "services/playfab/PlayFabClient.h"
#include "shell/app/App.h"
#include "shell/app/Bootstrap.h"
#include "stage/input/Input.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/window/FrameLoop.h"
#include "stage/window/Screen.h"
#include "vantle/scene/Application.h"

namespace Piloting {

using namespace Vantle;
using Veskaran::Common::Format;

namespace {

// Looking costs more than a frame, and a person doesn't look more often.
constexpr int FramesBetweenLooks = 4;
constexpr int FramesOfAGlide = 10;
// Serves both for a target that has come to rest and for a pointer that has arrived.
constexpr float RestingPixels = 2;
// Less than this counts as the same place, and AimAnew steps aside by just as much.
constexpr float AimedPixels = 8;

std::string ProblemWith(const Target& target) {
    // A target that has a place to click failed for one of two reasons: it is greyed out, or it
    // moved at each try.
    if (const auto place = target.PlaceToClick())
        return Sight::IsGreyedOut(Sight::HitAt(*place)) ? "is greyed out" : "never comes to rest";
    const auto place = target.Place();
    if (!place) return "doesn't show";
    SceneObject* cover = Sight::HitAt(*place);
    return cover ? "can't be hit: " + Sight::PathOf(*cover) + " takes the click" : "shows but takes no click";
}

[[noreturn]] void FailToFind(const Pilot& pilot, const Target& target) {
    const std::string problem =
        pilot.HasOnlyGamepad() && target.Place() ? "is out of the gamepad's reach" : ProblemWith(target);
    throw StepFailure(Format("{0} {1}. There is:\n{2}", target.Description(), problem, Sight::Describe()));
}

// On the real clock a minute without a word looks as if the game had frozen.
float PatienceToHit() { return Pilot::IsLive() ? 10 : Pilot::PatienceSeconds; }

// A server answers in real time, so frames take theirs while it is being asked.
void GiveTheBackendTime() {
    auto* client = Veskaran::VantleCommon::PlayFabClient::Instance();
    // On the fixed clock frames would rush past a request that is under way, so each then sleeps
    // for 16 milliseconds. Without a request or an address they run at full speed.
    if (Pilot::IsLive() || (client && !client->IsIdle() && !client->Address().empty()))
        std::this_thread::sleep_for(std::chrono::milliseconds(1000 / Pilot::FramesPerSecond));
}

// Of this thread, so that a busy machine doesn't count.
double ProcessorMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

}  // namespace

void Pilot::Frames(int count) {
    for (int i = 0; i < count; ++i) {
        // Checked before each frame, so that nobody waits for a game that is gone.
        if (Application::IsQuitting()) throw StepFailure("The game has quit");
        const double before = ProcessorMilliseconds();
        FrameLoop::Update();
        // Measured around the update alone, so that the watchers' work below doesn't count.
        if (_match.IsRunning())
            _longestMatchFrame = std::max(_longestMatchFrame, ProcessorMilliseconds() - before);
        if (_mustAnswerConsent) AnswerConsent();
        GiveTheBackendTime();
        _ear.Listen();
        _match.Look();
        _waits.Look(_match.IsRunning());
        _courses.Look(_match.IsRunning());
        _proofreader.Look();
        if (_transcript) _transcript->Look();
        if (_company && !_company->KeepStep())
            throw StepFailure(Format("Stopped by the failure above. {0}\nThere is:\n{1}",
                                     _match.IsRunning() ? _match.DescribeStall() : "", Sight::Describe()));
    }
}

Company& Pilot::Others() const {
    if (!_company) throw StepFailure("The script doesn't begin with \"pilots N\"");
    return *_company;
}

void Pilot::AnswerConsent() {
    using namespace Veskaran::VantleCommon;
    // Tried again after each frame until the save has been loaded, and then done once.
    if (!App::HasInstance() || !Bootstrap::HasLoaded() || SaveGame::Instance()->IsLoading()) return;
    Account::HasRespondedToGDPRPrompt.Set(true);
    _mustAnswerConsent = false;
}

// Rounded, not cut off: 0.1 seconds are 6 frames even if the product falls just short. Less than
// half a frame gives none.
void Pilot::Seconds(float seconds) { Frames(int(std::lround(seconds * FramesPerSecond))); }

bool Pilot::WaitUntil(const std::function<bool()>& condition, float seconds) {
    // The condition is asked first, so one that already holds costs no frame, and it is asked once
    // more after the last frames. Sixty seconds are 3600 frames, with a look after every fourth.
    // Frames that the condition runs itself, as TryHover does, aren't counted.
    for (int frames = 0; !condition(); frames += FramesBetweenLooks) {
        if (float(frames) >= seconds * FramesPerSecond) return false;
        Frames(FramesBetweenLooks);
    }
    return true;
}

void Pilot::WaitFor(const Target& target) {
    if (!WaitUntil([&] { return target.Place().has_value(); })) FailToFind(*this, target);
}

void Pilot::WaitUntilGone(const Target& target) {
    if (!WaitUntil([&] { return !target.Place(); }))
        throw StepFailure(Format("{0} stays. There is:\n{1}", target.Description(), Sight::Describe()));
}

// The pointer follows a target that slides in, or that rises under it as a card does, until the target rests.
bool Pilot::TryHover(const Target& target) {
    if (_hasOnlyGamepad) return Thumbs::Reach(*this, target);
    const auto place = target.PlaceToClick();
    if (!place) return false;
    // Moving runs frames, in which the target may move as well. If it has gone 2 pixels or more,
    // this try fails, and the next one starts from its new place.
    MoveTo(*place);
    const auto later = target.PlaceToClick();
    return later && Distance(*later, *place) < RestingPixels;
}

void Pilot::Hover(const Target& target) {
    if (!WaitUntil([&] { return TryHover(target); }, PatienceToHit())) FailToFind(*this, target);
}

void Pilot::Click(const Target& target, MouseButton button) {
    if (!WaitUntil([&] { return TryClick(target, button); }, PatienceToHit())) FailToFind(*this, target);
}

bool Pilot::TryClick(const Target& target, MouseButton button) {
    if (_hasOnlyGamepad) return Thumbs::Choose(*this, target);
    // Taken before hovering, which moves the pointer.
    const Vector2 before = Pointer();
    if (!TryHover(target)) return false;
    // If the pointer has moved only 3 pixels since the last act, it goes 8 to the right and back
    // before the press.
    if (Distance(Pointer(), before) < AimedPixels) AimAnew();
    // A mere place is clicked whatever lies there. Anything else must not be greyed out, and Click
    // tries again until it isn't.
    if (!target.IsMerePlace() && Sight::IsGreyedOut(Sight::HitAt(Pointer()))) return false;
    SetButton(button, true);
    // Each call returns once the game has seen its event, so press and release don't fall into the
    // same frame.
    SetButton(button, false);
    return true;
}

// A click right after another in the same place may count as one that was meant for what was there before.
void Pilot::AimAnew() {
    const Vector2 place = Pointer();
    MoveTo(place + Vector2::Right * AimedPixels);
    MoveTo(place);
}

void Pilot::Drag(const Target& from, const Target& to) {
    Hover(from);
    SetButton(MouseButton::Left, true);
    // Where it may be dropped often shows only once it is under way.
    if (!to.Place()) GlideTo(Lerp(Pointer(), Screen::Size() / 2, 0.5f));
    WaitFor(to);
    // No frame has run since WaitFor saw the target, so it still has a place, even if it has none
    // to click.
    GlideTo(to.PlaceToClick().value_or(*to.Place()));
    // Rests over the goal before letting go, so that the game can notice what lies under the
    // pointer.
    Frames(FramesBetweenLooks);
    SetButton(MouseButton::Left, false);
}

void Pilot::GlideTo(Vector2 place) {
    const Vector2 start = Pointer();
    // The tenth step lands exactly on the place, as its share is 10/10.
    for (int frame = 1; frame <= FramesOfAGlide; ++frame)
        MoveTo(Lerp(start, place, float(frame) / FramesOfAGlide));
}

Vector2 Pilot::Pointer() const {
    if (_isFinger) return _finger;
    return UIEvents::MousePosition ? UIEvents::MousePosition() : Mouse::Position();
}

// The pointer that is seen counts. One that the game draws goes its own way, and is steered until it is
// there.
void Pilot::MoveMouse(Vector2 place) {
    using Veskaran::VantleCommon::InputController;
    // At most four tries. The way left is divided by the pointer's speed: 100 pixels at speed 2
    // move the mouse by 50. One event goes out even if the pointer is there already.
    int nudgesLeft = 4;
    do {
        const float speed = InputController::HasInstance() ? InputController::Instance()->PointerSpeed() : 1;
        Send(InputEvents::MouseMoved{Mouse::Position() + (place - Pointer()) / speed});
    } while (--nudgesLeft > 0 && Distance(Pointer(), place) > RestingPixels);
}

void Pilot::MoveTo(Vector2 place) {
    if (!_isFinger) return MoveMouse(place);
    // A raised finger sends nothing; its place is remembered for the next press, and one frame
    // passes as it would with a mouse.
    _finger = place;
    if (_isFingerDown)
        Send(InputEvents::FingerChanged{0, place, true});
    else
        Frames(1);
}

void Pilot::SetButton(MouseButton button, bool isDown) {
    if (!_isFinger) return Send(InputEvents::MouseButtonChanged{button, isDown});
    if (button != MouseButton::Left) throw StepFailure("A finger has no such button");
    _isFingerDown = isDown;
    Send(InputEvents::FingerChanged{0, _finger, isDown});
}

void Pilot::TurnWheel(float notches) {
    // One event for each whole notch and one for the rest: -2.5 becomes -1, -1 and -0.5.
    for (float left = std::abs(notches); left > 0; --left)
        Send(InputEvents::WheelTurned{{0, std::copysign(std::min(left, 1.f), notches)}});
}

void Pilot::PressKeys(const std::vector<Key>& keys, float seconds) {
    for (const Key key : keys) SetKey(key, true);
    Seconds(seconds);
    // Released in reverse, so that a modifier pressed first is held until last.
    for (const Key key : keys | std::views::reverse) SetKey(key, false);
}

void Pilot::SetKey(Key key, bool isDown) { Send(InputEvents::KeyChanged{key, isDown}); }

void Pilot::Type(const std::string& text) { Send(InputEvents::TextTyped{text}); }

int Pilot::PlugPadIn() {
    // Send runs frames until the pad has been attached, so there is an active one to ask for its
    // id.
    if (!Gamepads::Active()) Send(InputEvents::PadAttached{0, "Pilot's pad", PadFamily::XboxOne});
    return Gamepads::Active()->Id;
}

// Without a pad one is plugged in first, as there must be an id to detach.
void Pilot::UnplugPad() { Send(InputEvents::PadDetached{PlugPadIn()}); }

// The game follows the device that was used last, and this press does nothing else outside a match.
void Pilot::UseGamepad() {
    _hasOnlyGamepad = true;
    PressPad(PadControl::LeftTrigger);
}

void Pilot::SetPadButton(PadControl control, bool isDown) {
    Send(InputEvents::PadChanged{PlugPadIn(), control, isDown ? 1.f : 0.f});
}

void Pilot::FlickStick(Vector2 direction, float seconds) {
    TiltStick(direction.Normalized());
    Seconds(seconds);
    TiltStick({});
}

// Both axes move in one frame.
void Pilot::TiltStick(Vector2 tilt) {
    // The stick has four sides, each from 0 up. A tilt of -0.6 in x gives 0.6 to the left and 0 to
    // the right, so the opposite side is always let go.
    const auto side = [pad = PlugPadIn()](PadControl control, float amount) {
        return InputEvents::PadChanged{pad, control, std::max(amount, 0.f)};
    };
    // The first three are only queued; the Send at the end runs the frames for all four.
    Input::Post(side(PadControl::LeftStickLeft, -tilt.x));
    Input::Post(side(PadControl::LeftStickRight, tilt.x));
    Input::Post(side(PadControl::LeftStickDown, -tilt.y));
    Send(side(PadControl::LeftStickUp, tilt.y));
}

void Pilot::PressPad(PadControl control, float seconds) {
    SetPadButton(control, true);
    Seconds(seconds);
    SetPadButton(control, false);
}

void Pilot::Send(InputEvent event) {
    const bool isOfPad = std::holds_alternative<InputEvents::PadChanged>(event) ||
                         std::holds_alternative<InputEvents::PadAttached>(event) ||
                         std::holds_alternative<InputEvents::PadDetached>(event);
    // Thrown before anything is queued, so a refused event leaves no trace.
    if (_hasOnlyGamepad && !isOfPad) throw StepFailure("That takes more than a gamepad");
    // The event counts as seen when the queue is empty. The loop also ends when the game quits, or
    // Frames would throw for a step that did what it should.
    Input::Post(std::move(event));
    while (!Input::IsQueueEmpty() && !Application::IsQuitting()) Frames(1);
}

}  // namespace Piloting
