#pragma once

#include "client/frontend/options/OptionWidgets.h"
#include "common/messaging/MessageRegister.h"

namespace Vantle {
class UIToggle;
}

namespace Veskaran::QuorvelVantle {

// Shows what the buttons of the device in use do.
class ControlsOptionsState : public OptionsScreen {
public:
    Vantle::WeakReference<Vantle::SceneObject> ControllerSchemePanel;
    // A platform that has no such device leaves its panel out.
    Vantle::WeakReference<Vantle::SceneObject> MouseAndKeyboardPanel, VitaRemotePlaySchemePanel;

    void StateEnter() override;

private:
    void OnControlSchemesChanged(VantleCommon::InputControlScheme) { ShowPanelOfDevice(); }
    void ShowPanelOfDevice() const;

    Common::MessageRegister _messageRegister;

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
