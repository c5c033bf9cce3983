#pragma once

#include <functional>

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// One of two pages of options, with a button that leads back. In the menus it flies in from the right.
class OptionsMenuPanel : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(OptionsPanelType, int, None, GraphicsAudioOptions, ControlsOptions)

    Vantle::WeakReference<Vantle::UIButton> BackButton;
    Vantle::WeakReference<Vantle::SceneObject> GraphicsAudioPanel, ControlsPanel;
    std::function<void()> OnClosePanelComplete;

    void PresentOptionsPanel(OptionsPanelType openPanelType);
    void CloseOptionsPanel();
    // Null for None.
    Vantle::SceneObject* PanelForType(OptionsPanelType type) const;

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    bool _isOpen = false;
    bool _isVisible = false;  // it has flown in

    SAVED_RECORD(OptionsMenuPanel)
};

// Names the parts of the page for picture and sound.
class GraphicAudioOptionsController : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIText> CurrentResolutionLabel, CurrentGraphicsQualityLabel;
    Vantle::WeakReference<Vantle::SceneObject> GraphicOptionsAnchor, AudioOptionsAnchor;

    SAVED_RECORD(GraphicAudioOptionsController)
};

}  // namespace Veskaran::QuorvelVantle
