#pragma once

#include "common/weak/WeakEvent.h"
#include "stage/input/InputAction.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Fires once for each time that it is held long enough.
class UILongPressButton : public Vantle::UIPointerBehaviour {
public:
    Common::WeakEvent<> Clicked;
    float ConfirmDuration = 2;

protected:
    void OnPress(bool pressed) override;

private:
    Vantle::RoutineHandle _confirmCoroutine;

    SAVED_RECORD(UILongPressButton)
};

// Shows the key or mouse button of an input action in the first label on or below its object.
class UIInputButtonBinding : public Vantle::SceneBehaviour {
public:
    std::string ActionName;

    void Init();
    // Null when there is none of that name.
    const Vantle::InputAction* Action() const { return _action; }
    // The next key or mouse button that goes down is bound to the action too.
    void ListenForBinding() { _isListening = _action; }
    void StopListeningForBinding() { _isListening = false; }

protected:
    void OnStart() override { Init(); }
    void OnUpdate() override;

private:
    void Bind(Vantle::Binding binding);
    // False for a gamepad's control, which has no name to show.
    bool UpdateLabelText(Vantle::Binding binding) const;

    Vantle::InputAction* _action = nullptr;
    bool _isListening = false;

    SAVED_RECORD(UIInputButtonBinding)
};

}  // namespace Veskaran::QuorvelVantle
