/*
 * Shows a page of options and, where there is a frontend manager, flies the panel in and out.
 * PresentOptionsPanel chooses the page and starts the flight; the notices of that flight then
 * switch the object on, mark it visible and, after the flight out, report the end and switch it
 * off. _isOpen keeps a panel from being closed twice, and _isVisible holds back the controller's
 * back action until the panel has arrived.
 */
#include "client/spare/OptionsMenuPanel.h"

#include "client/frontend/FrontendManager.h"
#include "client/input/InputController.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

SAVED_MEMBERS(OptionsMenuPanel, BackButton, GraphicsAudioPanel, ControlsPanel)
SAVED_MEMBERS(GraphicAudioOptionsController, CurrentResolutionLabel, CurrentGraphicsQualityLabel,
              GraphicOptionsAnchor, AudioOptionsAnchor)

void OptionsMenuPanel::OnWake() {
    BackButton->Clicked.Add(this, &OptionsMenuPanel::CloseOptionsPanel);
    // With a manager the panel waits where its flight in begins; without one it sits at its local
    // origin.
    Transform().SetLocalPosition(
        FrontendManager::HasInstance() ? FrontendManager::Instance()->Flight.FlyRightPos : Vantle::Vector3());
}

Vantle::SceneObject* OptionsMenuPanel::PanelForType(OptionsPanelType type) const {
    if (type == OptionsPanelType::None) return nullptr;
    return type == OptionsPanelType::ControlsOptions ? ControlsPanel : GraphicsAudioPanel;
}

void OptionsMenuPanel::PresentOptionsPanel(OptionsPanelType openPanelType) {
    // Both pages are set each time, so going from one to the other hides the first.
    for (Vantle::SceneObject* page : {GraphicsAudioPanel, ControlsPanel})
        page->SetActive(page == PanelForType(openPanelType));
    _isOpen = openPanelType != OptionsPanelType::None;
    if (FrontendManager::HasInstance()) FrontendManager::Instance()->FlyIn(Transform());
}

void OptionsMenuPanel::CloseOptionsPanel() {
    // A second call, such as a click during the flight out, finds the panel closed and starts no
    // new flight.
    if (!std::exchange(_isOpen, false)) return;
    _isVisible = false;
    if (FrontendManager::HasInstance())
        FrontendManager::Instance()->FlyOut(Transform(), FrontendManager::Instance()->Flight.FlyRightPos);
}

void OptionsMenuPanel::OnUpdate() {
    if (_isVisible && InputController::Instance()->IsController() &&
        InputController::Actions().Back().WasReleased())
        CloseOptionsPanel();
}

void OptionsMenuPanel::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnFlyInBegin") SceneObject().SetActive(true);
    if (notice == "OnFlyInEnd") _isVisible = true;
    if (notice == "OnFlyOutEnd") {
        // The callback runs while the object is still active; switching it off comes last.
        if (OnClosePanelComplete) OnClosePanelComplete();
        SceneObject().SetActive(false);
    }
}

}  // namespace Veskaran::QuorvelVantle
