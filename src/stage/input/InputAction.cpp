/*
 * Computes an action's value from its bindings or sides, and from that its press, release and
 * repeats. A button takes the strongest of its bindings; an axis subtracts the values its sides
 * already hold, so these must be updated first.
 */
#include "stage/input/InputAction.h"

#include <algorithm>

#include "stage/input/ActionSet.h"
#include "vantle/core/Clock.h"

namespace Vantle {
namespace {

constexpr float FirstRepeatSeconds = 0.4f, RepeatSeconds = 0.12f;
// Apart, so that a stick at the threshold doesn't flutter.
constexpr float PressedAbove = 0.3f, ReleasedBelow = 0.2f;

float ValueOfBinding(Binding binding, bool areKeysEnabled) {
    if (const Key* key = std::get_if<Key>(&binding)) return areKeysEnabled && Keyboard::IsDown(*key);
    if (const MouseButton* button = std::get_if<MouseButton>(&binding)) return Mouse::IsDown(*button);
    return Gamepads::Value(std::get<PadControl>(binding));
}

bool IsKeyHeldFromBefore(Binding binding) {
    const Key* key = std::get_if<Key>(&binding);
    return key && !Keyboard::WentDown(*key);
}

}  // namespace

bool InputAction::HasBinding(Binding binding) const {
    return std::ranges::count(_bindings, binding) > 0 ||
           std::ranges::any_of(_sides, [&](const InputAction* side) { return side->HasBinding(binding); });
}

void InputAction::AddBinding(Binding binding) {
    if (HasBinding(binding)) return;
    _bindings.push_back(binding);
    _defaultBindings.push_back(binding);
}

void InputAction::Rebind(Binding binding) {
    _bindings = {binding};
    // Posing as long held keeps WasPressed false until the action has been let go and pressed
    // again.
    _isPressed = _wasPressedBefore = true;
}

bool InputAction::IsDefault(const Binding& binding) const {
    return std::ranges::count(_defaultBindings, binding) > 0;
}

bool InputAction::ClashesWith(const InputAction& other) const {
    return std::ranges::any_of(_bindings, [&](const Binding& binding) {
        // A binding that both have by default is a shared one by design and no clash.
        return other.HasBinding(binding) && !(IsDefault(binding) && other.IsDefault(binding));
    });
}

Vector2 InputAction::Read(bool areKeysEnabled) const {
    // Opposite sides held together cancel out: 1 - 1 = 0.
    if (_sides.size() == 4) return {Right().Value() - Left().Value(), Up().Value() - Down().Value()};
    if (_sides.size() == 2) return {Right().Value() - Left().Value(), 0};
    float value = 0;
    // The Return that closes a text field is still down when the keys come back, and mustn't act a second
    // time.
    for (const Binding& binding : _bindings)
        if (_isPressed || !IsKeyHeldFromBefore(binding))
            value = std::max(value, ValueOfBinding(binding, areKeysEnabled));
    return {value, 0};
}

void InputAction::Update(bool isListening, bool areKeysEnabled) {
    _value = isListening ? Read(areKeysEnabled) : Vector2::Zero;
    // An action that stops listening goes idle without reporting a release.
    _wasPressedBefore = _isPressed && isListening;
    // A value of 0.25 keeps a press going but doesn't start one. The length also covers negative
    // and two-axis values.
    _isPressed = _value.Length() > (_isPressed ? ReleasedBelow : PressedAbove);
    if (_isPressed != _wasPressedBefore) _updateTick = ActionSet::CurrentTick();

    const double now = Clock::UnscaledTime();
    if (WasPressed()) {
        _repeatCount = 0;
        _nextRepeatTime = now + FirstRepeatSeconds;
    }
    // Held from second 10, it repeats at about 10.4 and 10.52. Counting on from now, not from the
    // time due, keeps a slow frame from causing a burst.
    _hasRepeated = _isPressed && now >= _nextRepeatTime;
    if (_hasRepeated) {
        ++_repeatCount;
        _nextRepeatTime = now + RepeatSeconds;
    }
}

}  // namespace Vantle
