#pragma once

#include <string>

#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

class StateMachine;

// A state of a StateMachine. It is enabled, and so gets its updates, only while it is current.
class BaseState : public Vantle::SceneBehaviour {
public:
    // Once each: when the machine wakes, when it starts, and when all its states have started.
    virtual void StateAwake() { _inputEnabled = true; }
    virtual void StateStart();
    virtual void StateStarted() {}

    virtual void StateEnter() {}
    virtual void StateExit() {}
    // Cancels what the state is doing. The machine never calls it.
    virtual void Abort() {}

    virtual void StateAdded(VantleCommon::StateMachine* stateMachine);
    virtual void SetEnabled(bool stateEnabled) { SceneBehaviour::SetEnabled(stateEnabled); }
    virtual void SetInputEnabled(bool enabled) { _inputEnabled = enabled; }
    // For the state's own input handlers to ask.
    bool InputEnabled() const { return _inputEnabled; }

    VantleCommon::StateMachine* StateMachine() const { return _stateMachine; }
    bool IsCurrentState() const;
    // Only in the frame in which the state was entered: the press that led here isn't meant for it, too.
    bool IsNew() const;
    // The name of its class, without namespaces.
    std::string Name() const;

private:
    Vantle::WeakReference<VantleCommon::StateMachine> _stateMachine;
    bool _inputEnabled = false;
};

}  // namespace Veskaran::VantleCommon
