#pragma once

#include <string>
#include <variant>
#include <vector>

#include "stage/input/Gamepad.h"
#include "stage/input/Mouse.h"
#include "vantle/input/Keyboard.h"

namespace Vantle {

using Binding = std::variant<Key, MouseButton, PadControl>;

// Something that the player can do, known by its name: a button with any number of bindings, or an axis or
// two made of such buttons. Its set brings it up to date before each frame.
class InputAction {
public:
    // With no sides it is a button; two are the negative and the positive one; four are left, right, down,
    // up.
    explicit InputAction(std::string name, std::vector<const InputAction*> sides = {})
        : _name(std::move(name)), _sides(std::move(sides)) {}

    const std::string& Name() const { return _name; }

    bool IsPressed() const { return _isPressed; }
    bool WasPressed() const { return _isPressed && !_wasPressedBefore; }
    bool WasReleased() const { return !_isPressed && _wasPressedBefore; }
    // In the frame of the press, and at each repeat while it is held.
    bool WasPressedOrRepeated() const { return WasPressed() || _hasRepeated; }
    // Since the last press.
    int RepeatCount() const { return _repeatCount; }
    // The tick at which it was last pressed or released.
    uint64_t UpdateTick() const { return _updateTick; }

    // A button's is from 0 to 1, an axis's from -1 to 1.
    float Value() const { return _value.x; }
    // Of two axes.
    Vector2 Vector() const { return _value; }
    float X() const { return _value.x; }
    float Y() const { return _value.y; }
    const InputAction& Left() const { return *_sides.at(0); }
    const InputAction& Right() const { return *_sides.at(1); }
    const InputAction& Down() const { return *_sides.at(2); }
    const InputAction& Up() const { return *_sides.at(3); }

    const std::vector<Binding>& Bindings() const { return _bindings; }
    // Whether the action or one of its sides has the binding.
    bool HasBinding(Binding binding) const;
    // Adds a binding that the action has until the player chooses others.
    void AddBinding(Binding binding);
    // Replaces all bindings by this one. The press that chooses it doesn't count as one of the action.
    void Rebind(Binding binding);
    void RestoreBindings() { _bindings = _defaultBindings; }
    bool HasDefaultBindings() const { return _bindings == _defaultBindings; }
    bool IsDefault(const Binding& binding) const;
    // Whether one press is for both, though it wasn't meant to be.
    bool ClashesWith(const InputAction& other) const;

private:
    friend class ActionSet;

    // To be called when both sides of the axis are up to date.
    void Update(bool isListening, bool areKeysEnabled);
    Vector2 Read(bool areKeysEnabled) const;

    std::string _name;
    std::vector<const InputAction*> _sides;
    std::vector<Binding> _bindings, _defaultBindings;
    Vector2 _value;
    bool _isPressed = false, _wasPressedBefore = false, _hasRepeated = false;
    int _repeatCount = 0;
    double _nextRepeatTime = 0;
    uint64_t _updateTick = 0;
};

}  // namespace Vantle
