#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "stage/input/InputAction.h"

namespace Vantle {

// Named actions that listen to the devices while the set is attached, as it is from the start.
class ActionSet {
public:
    ActionSet();
    virtual ~ActionSet();
    ActionSet(const ActionSet&) = delete;
    ActionSet& operator=(const ActionSet&) = delete;

    // Counts the frames of input.
    static uint64_t CurrentTick();

    // In the order of their creation.
    const std::deque<InputAction>& Actions() const { return _actions; }
    // Null when there is none.
    const InputAction* Find(std::string_view name) const;
    InputAction* Find(std::string_view name);

    // Holds at once: attached, it sees the press that it was attached for; detached, it reads as idle.
    void SetAttached(bool isAttached);
    // While not, keys press no action.
    void SetKeysEnabled(bool enabled) { _areKeysEnabled = enabled; }
    // The key that has just gone down presses no action.
    void Swallow(Key key);

    // A line for each button: "EndTurn Key.Return Key.KeypadEnter".
    std::string Save() const;
    // An action keeps its bindings when the text has no line for it that can be read.
    void Load(std::string_view text);

protected:
    InputAction& Create(std::string name, std::vector<const InputAction*> sides = {});

private:
    friend class Input;

    static void UpdateAll();
    void Update();

    std::deque<InputAction> _actions;
    bool _isAttached = true;
    bool _areKeysEnabled = true;
};

}  // namespace Vantle
