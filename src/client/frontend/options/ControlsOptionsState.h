#pragma once

#include "client/frontend/options/OptionWidgets.h"
#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class BindingList;

// Shows what the buttons of the device in use do, and lets the player change it.
class ControlsOptionsState : public OptionsScreen {
public:
    Vantle::WeakReference<Vantle::SceneObject> ControllerSchemePanel;
    // A platform that has no such device leaves its panel out.
    Vantle::WeakReference<Vantle::SceneObject> MouseAndKeyboardPanel, VitaRemotePlaySchemePanel;

    void StateEnter() override;
    void StateExit() override;
    void RevertToDefaultValues() override;

private:
    void ShowPanelOfDevice();
    void LinkItems() const;
    void OnBindingsChanged();

    Common::MessageRegister _messageRegister;
    Vantle::WeakReference<BindingList> _bindings;  // of the panel that is shown

    SAVED_RECORD(ControlsOptionsState)
};

class PS4ControlsOptionsState : public ControlsOptionsState {};
class XBoxOneControlsOptionsState : public ControlsOptionsState {};

// A desktop has the mouse's settings too. They hold at once.
class PCControlsOptionsState : public ControlsOptionsState {
public:
    Vantle::WeakReference<OptionSlider> MouseSensitivitySlider;
    Vantle::WeakReference<Vantle::UIToggle> HardwareCursorToggle;

    void StateEnter() override;

private:
    void OnMouseSensitivityChanged();
    void OnHardwareCursorChanged(bool isOn);

    SAVED_RECORD(PCControlsOptionsState)
};

}  // namespace Veskaran::QuorvelVantle
