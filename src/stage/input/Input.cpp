/*
 * Holds the state of mouse, touches and pads in one place and changes it, along with the
 * keyboard's, from a queue of events. BeginFrame first turns last frame's state into the past,
 * then applies events until one is refused; that one stays at the front and is tried again next
 * frame. After that the actions read the devices, listeners of Arrived are told, and gestures are
 * recognised, in this order. The static getters of Mouse, Touches and Gamepads read the same
 * state.
 */
#include "stage/input/Input.h"

#include <algorithm>
#include <bitset>
#include <deque>

#include "stage/input/ActionSet.h"
#include "stage/input/Gestures.h"
#include "stage/input/Touches.h"

namespace Vantle {
namespace {

// Pixels in one frame; less is a bumped desk and doesn't take the game from the gamepad.
constexpr float DeliberateMouseMotion = 4;
constexpr float HalfWayDown = 0.5f;

struct Devices {
    std::deque<InputEvent> Queue;
    InputDevice Last = InputDevice::None;

    Vector2 MousePosition, MouseMotion, Wheel;
    bool IsMouseOverWindow = false, WasMouseInterrupted = false;
    std::bitset<size_t(MouseButton::Forward) + 1> Buttons, ButtonsBefore;

    std::vector<Touch> Fingers;
    std::vector<Gamepad> Pads;
    // An id, not an index. It may match no pad, and then Active falls back on the first.
    int ActivePad = 0;
} Now;

// The pointer goes into the vector, so adding or removing a pad can invalidate it.
Gamepad* FindPad(int id) {
    const auto pad = std::ranges::find(Now.Pads, id, &Gamepad::Id);
    return pad == Now.Pads.end() ? nullptr : &*pad;
}

}  // namespace

// Applies one frame's events. Each call answers false for an event that would hide an earlier one of the same
// frame; it waits for the next, and so does all behind it.
class Input::Frame {
public:
    bool operator()(const InputEvents::KeyChanged& event) {
        const bool isRepeat = event.IsDown && Keyboard::IsDown(event.Key);
        // A new press waits once text has been typed in this frame, so the text stays with the
        // press before it. A repeat may pass.
        if (event.IsDown && !Keyboard::TypedText().empty() && !isRepeat) return false;
        // A press waits if the same key went up in this frame; a release waits behind any fresh
        // key press or mouse button change. Down and up posted together thus take two frames.
        if (event.IsDown ? Keyboard::WentUp(event.Key) : Keyboard::AnyWentDown() || HasClicked())
            return false;
        Keyboard::Report(event.Key, event.IsDown);
        if (event.IsDown) Now.Last = InputDevice::MouseAndKeyboard;
        return true;
    }

    bool operator()(const InputEvents::TextTyped& event) {
        Keyboard::ReportText(event.Text);
        return true;
    }

    bool operator()(const InputEvents::MouseMoved& event) {
        // Moving on now would shift the position away from where the button changed.
        if (HasClicked()) return false;
        // A mouse that comes back over the window has no last position worth comparing: leaving at
        // x 100 and returning at 700 is no motion of 600.
        const bool hasOwnMotion = event.Motion != Vector2::Zero || !Now.IsMouseOverWindow;
        Now.MouseMotion += hasOwnMotion ? event.Motion : event.Position - Now.MousePosition;
        Now.MousePosition = event.Position;
        Now.IsMouseOverWindow = true;
        if (Now.MouseMotion.Length() >= DeliberateMouseMotion) Now.Last = InputDevice::MouseAndKeyboard;
        return true;
    }

    bool operator()(const InputEvents::MouseButtonChanged& event) {
        // One button change is let through per frame, even when the next is for another button.
        if (HasClicked()) return false;
        Now.Buttons[size_t(event.Button)] = event.IsDown;
        if (event.IsDown) Now.Last = InputDevice::MouseAndKeyboard;
        return true;
    }

    bool operator()(const InputEvents::WheelTurned& event) {
        Now.Wheel += event.Notches;
        Now.Last = InputDevice::MouseAndKeyboard;
        return true;
    }

    bool operator()(const InputEvents::MouseLeft&) {
        if (HasClicked()) return false;
        Now.IsMouseOverWindow = false;
        return true;
    }

    bool operator()(const InputEvents::FingerChanged& event) {
        const auto touch = std::ranges::find(Now.Fingers, event.Finger, &Touch::Finger);
        if (touch == Now.Fingers.end()) {
            // The lift of an unknown finger is used up without effect, so it doesn't block the
            // queue.
            if (!event.IsDown) return true;
            Now.Fingers.push_back({event.Finger, TouchPhase::Began, event.Position, {}});
            Now.Last = InputDevice::Touch;
            return true;
        }
        // A finger that has just begun keeps that phase for the whole frame, even against a move.
        // One that has ended must first be cleared by BeginFrame before its number can begin
        // again.
        if (touch->Phase == TouchPhase::Began || touch->Phase == TouchPhase::Ended) return false;
        touch->Motion += event.Position - touch->Position;
        touch->Position = event.Position;
        touch->Phase = event.IsDown ? TouchPhase::Moved : TouchPhase::Ended;
        return true;
    }

    bool operator()(const InputEvents::PadAttached& event) {
        if (FindPad(event.Pad)) return true;
        Now.Pads.push_back({event.Pad, event.Name, event.Family});
        Gamepads::Attached.Raise(Now.Pads.back());
        return true;
    }

    bool operator()(const InputEvents::PadDetached& event) {
        const Gamepad* pad = FindPad(event.Pad);
        if (!pad) return true;
        // Copied because the erasing destroys what the pointer refers to, and listeners still need
        // the pad. They are told when it is no longer in the list.
        const Gamepad gone = *pad;
        std::erase_if(Now.Pads, [&](const Gamepad& each) { return each.Id == gone.Id; });
        if (Now.Last == InputDevice::Gamepad && Gamepads::WasLastUsed(gone)) Now.Last = InputDevice::None;
        Gamepads::Detached.Raise(gone);
        return true;
    }

    bool operator()(const InputEvents::PadChanged& event) {
        Gamepad* pad = FindPad(event.Pad);
        if (!pad) return true;
        const size_t control = size_t(event.Control);
        const bool isDown = event.Value > HalfWayDown;
        // Just a crossing of the half-way mark can hide something. After 0.2 to 0.7, a further 0.9
        // is applied at once, but 0.1 waits for the next frame.
        if (isDown != (pad->Raw[control] > HalfWayDown)) {
            // The flags are per control and shared by the pads, so the same control flipping on a
            // second pad waits too.
            if (_flippedControls[control]) return false;
            _flippedControls.set(control);
            if (isDown) {
                Now.ActivePad = pad->Id;
                Now.Last = InputDevice::Gamepad;
            }
        }
        pad->Raw[control] = event.Value;
        return true;
    }

    bool operator()(const InputEvents::FocusLost&) {
        if (HasClicked() || Keyboard::AnyWentDown()) return false;
        Keyboard::ReleaseAll();
        // Must be read before the buttons are reset.
        Now.WasMouseInterrupted = Mouse::IsAnyDown();
        Now.Buttons.reset();
        for (Gamepad& pad : Now.Pads) pad.Raw = {};
        return true;
    }

private:
    static bool HasClicked() { return Now.Buttons != Now.ButtonsBefore; }

    std::bitset<32> _flippedControls;
};

void Input::Post(InputEvent event) { Now.Queue.push_back(std::move(event)); }
bool Input::IsQueueEmpty() { return Now.Queue.empty(); }
InputDevice Input::LastDevice() { return Now.Last; }

void Input::BeginFrame() {
    Keyboard::BeginFrame();
    Now.MouseMotion = Now.Wheel = {};
    // Taken before any event is applied, since WentDown, WentUp and HasClicked compare against it.
    Now.ButtonsBefore = Now.Buttons;
    Now.WasMouseInterrupted = false;
    std::erase_if(Now.Fingers, [](const Touch& touch) { return touch.Phase == TouchPhase::Ended; });
    for (Touch& touch : Now.Fingers) touch = {touch.Finger, TouchPhase::Stationary, touch.Position, {}};

    // A new one for each frame, which clears the flipped controls. The visits share it, so they
    // see each other's flips.
    Frame frame;
    while (!Now.Queue.empty() && std::visit(frame, Now.Queue.front())) Now.Queue.pop_front();

    ActionSet::UpdateAll();
    Arrived.Raise();
    Gestures::Update();
}

// The second update makes the actions' current state their previous one, so WasPressed turns false
// while IsPressed holds for what is still down.
void Input::Spend() {
    Keyboard::BeginFrame();
    ActionSet::UpdateAll();
}

void Input::Reset() {
    // Pads are dropped without Detached being raised.
    Now = {};
    Keyboard::ReleaseAll();
    BeginFrame();
}

Vector2 Mouse::Position() { return Now.MousePosition; }
Vector2 Mouse::Motion() { return Now.MouseMotion; }
Vector2 Mouse::Wheel() { return Now.Wheel; }
bool Mouse::IsOverWindow() { return Now.IsMouseOverWindow; }
bool Mouse::IsDown(MouseButton button) { return Now.Buttons[size_t(button)]; }
bool Mouse::WentDown(MouseButton button) { return IsDown(button) && !Now.ButtonsBefore[size_t(button)]; }
bool Mouse::WentUp(MouseButton button) { return !IsDown(button) && Now.ButtonsBefore[size_t(button)]; }
bool Mouse::IsAnyDown() { return Now.Buttons.any(); }
bool Mouse::WasInterrupted() { return Now.WasMouseInterrupted; }

const std::vector<Touch>& Touches::All() { return Now.Fingers; }

const std::vector<Gamepad>& Gamepads::All() { return Now.Pads; }

bool Gamepads::WasLastUsed(const Gamepad& pad) { return pad.Id == Now.ActivePad; }

const Gamepad* Gamepads::Active() {
    if (const Gamepad* pad = FindPad(Now.ActivePad)) return pad;
    return Now.Pads.empty() ? nullptr : &Now.Pads.front();
}

}  // namespace Vantle
