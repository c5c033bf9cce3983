#pragma once

#include <vector>

namespace Veskaran::Common {

class LogicStateMachine;

class BaseLogicalState {
public:
    virtual ~BaseLogicalState() = default;

    virtual void OnEnterState() = 0;
    virtual void OnLeaveState() = 0;
    // Called by the machine's owner, for states that have work of their own in each frame.
    virtual void Update() {}

    // The machine that the state was last put on.
    LogicStateMachine* StateMachine() const { return _stateMachine; }

private:
    friend LogicStateMachine;
    LogicStateMachine* _stateMachine = nullptr;
};

// A stack of states; the top one is current, those below wait and are entered again when it goes. It doesn't
// own its states.
class LogicStateMachine {
public:
    // Null when there is none.
    BaseLogicalState* CurrentState() const { return _stack.empty() ? nullptr : _stack.back(); }
    bool HasState() const { return !_stack.empty(); }

    // Nothing happens when the state is current already.
    void PushState(BaseLogicalState* state);
    // Nothing happens without a state.
    void PopState();
    // The state becomes the only one.
    void SetState(BaseLogicalState* state);
    void ClearStack();

private:
    void Enter(BaseLogicalState* state);
    void LeaveTop();

    std::vector<BaseLogicalState*> _stack;
};

}  // namespace Veskaran::Common
