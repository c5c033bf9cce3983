#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/weak/WeakEvent.h"
#include "stage/input/ActionSet.h"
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

// Shows the key or mouse button of an input action in the first label on or below its object, and can give
// the action another one.
class UIInputButtonBinding : public Vantle::SceneBehaviour {
public:
    std::string ActionName;
    // The only ones where the action is heard; without any, it is heard everywhere.
    std::vector<std::string> Screens;
    // An arrow that is turned to where a stick or the cross is pushed; hidden for what is only pressed.
    Vantle::WeakReference<Vantle::SceneObject> Way;
    // Also when the action keeps what it had.
    Common::WeakEvent<> ListeningEnded;

    // With the actions of the device in use.
    void Init();
    void Init(Vantle::ActionSet& actions);
    // Null when there is none of that name.
    const Vantle::InputAction* Action() const { return _action; }
    // Whether one press would be for both actions.
    bool ClashesWith(const UIInputButtonBinding& other) const;
    // The next key or button that goes down becomes the action's only one: of the gamepad, where the action
    // is the gamepad's. Escape and a click change nothing; but what Escape did at first, it may do again.
    void ListenForBinding();
    void StopListeningForBinding();

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    std::optional<Vantle::Binding> ReadKeys() const;
    std::optional<Vantle::Binding> ReadPad();
    bool IsOfPad() const;
    void Bind(Vantle::Binding binding);
    void ShowWay() const;
    // False for a gamepad's control, which has no name to show.
    bool UpdateLabelText(Vantle::Binding binding) const;

    Vantle::InputAction* _action = nullptr;
    bool _isListening = false;
    std::vector<Vantle::PadControl> _heldControls;

    SAVED_RECORD(UIInputButtonBinding)
};

}  // namespace Veskaran::QuorvelVantle
