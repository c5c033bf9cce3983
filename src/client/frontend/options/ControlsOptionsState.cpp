#include "client/frontend/options/ControlsOptionsState.h"

#include "client/session/options/OptionsController.h"
#include "stage/ui/controls/UIToggle.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

SAVED_MEMBERS_OF(ControlsOptionsState, MenuScreen, ControllerSchemePanel, MouseAndKeyboardPanel,
                 VitaRemotePlaySchemePanel)
SAVED_MEMBERS_OF(PCControlsOptionsState, ControlsOptionsState, MouseSensitivitySlider, HardwareCursorToggle)

void ControlsOptionsState::StateEnter() {
    OptionsScreen::StateEnter();
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &ControlsOptionsState::OnControlSchemesChanged);
    ShowPanelOfDevice();
}

void ControlsOptionsState::ShowPanelOfDevice() const {
    const InputController& input = *InputController::Instance();
    const Vantle::SceneObject* shown = ControllerSchemePanel;
    if (MouseAndKeyboardPanel && !input.IsController()) shown = MouseAndKeyboardPanel;
    if (VitaRemotePlaySchemePanel && input.IsRemoteVita()) shown = VitaRemotePlaySchemePanel;
    for (Vantle::SceneObject* panel :
         {ControllerSchemePanel, MouseAndKeyboardPanel, VitaRemotePlaySchemePanel})
        if (panel) panel->SetActive(panel == shown);
}

void PCControlsOptionsState::StateEnter() {
    ControlsOptionsState::StateEnter();
    MouseSensitivitySlider->ShowAmount(100 * OptionsController::Instance()->MouseSensitivity());
    HardwareCursorToggle->ShowValue(OptionsController::Instance()->UseHardwareCursor());
    MouseSensitivitySlider->DragFinished.Add(this, &PCControlsOptionsState::OnMouseSensitivityChanged);
    HardwareCursorToggle->Changed.Add(this, &PCControlsOptionsState::OnHardwareCursorChanged);
}

void PCControlsOptionsState::OnMouseSensitivityChanged() {
    OptionsController::Instance()->SetMouseSensitivity(MouseSensitivitySlider->Amount() / 100);
}

void PCControlsOptionsState::OnHardwareCursorChanged(bool isOn) {
    OptionsController::Instance()->SetUseHardwareCursor(isOn);
}

}  // namespace Veskaran::QuorvelVantle
