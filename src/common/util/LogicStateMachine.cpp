/*
 * Keeps a stack of states and tells them when they are entered and left. The stack is changed
 * before the state is told, so a handler already sees the new current state.
 */
#include "common/util/LogicStateMachine.h"

namespace Veskaran::Common {

void LogicStateMachine::PushState(BaseLogicalState* state) {
    if (state == CurrentState()) return;
    if (HasState()) CurrentState()->OnLeaveState();
    Enter(state);
}

void LogicStateMachine::PopState() {
    if (!HasState()) return;
    LeaveTop();
    if (HasState()) CurrentState()->OnEnterState();
}

// Unlike a push, this leaves and enters again a state that is current already.
void LogicStateMachine::SetState(BaseLogicalState* state) {
    ClearStack();
    Enter(state);
}

void LogicStateMachine::ClearStack() {
    while (HasState()) LeaveTop();
}

void LogicStateMachine::Enter(BaseLogicalState* state) {
    state->_stateMachine = this;
    _stack.push_back(state);
    state->OnEnterState();
}

void LogicStateMachine::LeaveTop() {
    BaseLogicalState* top = CurrentState();
    _stack.pop_back();
    top->OnLeaveState();
}

}  // namespace Veskaran::Common
