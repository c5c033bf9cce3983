#pragma once

#include <string>

#include "client/ui/widgets/UILongPressIndicator.h"
#include "data/GameDatabaseAssetId.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelEngine {
class ToolTipAsset;
}

namespace Veskaran::QuorvelVantle {

class ToolTip;

// Sits on what is to be explained, and knows which panel to show with which texts; its subclasses know when.
// One tooltip is on screen at a time. In a template:
//
//     "ToolTipHoverController": {"ToolTip": "statfight"}      a record of "ToolTips", in lower case
//     "ToolTipHoverController": {"IsDefaultTooltip": true, "HeadingTextStringTableId": "UI_BACK"}
//     "ToolTipHoverController": {"Template": "hud/tooltips/Hero"}
class ToolTipController : public Vantle::UIPointerBehaviour, public ILongPressTarget {
public:
    static constexpr const char* GenericTemplate = "hud/tooltips/ToolTipPanelGeneric";

    bool IsDefaultTooltip = false;
    QuorvelEngine::GameDatabaseAssetId ToolTip;
    std::string HeadingTextStringTableId, BodyTextStringTableId;
    std::string ActionName;  // whose key the heading tells, while there are keys
    bool TrackMouse = true;
    Vantle::WeakReference<Vantle::Transform> Anchor;  // a widget that the panel leaves free
    bool StandsAtSide = false;                        // of the anchor, not above or below it
    Vantle::Prefab Template;
    std::string HeadingText, BodyText;  // texts or their keys

    // Either may be null: a card that pops up has an owner and no panel.
    static QuorvelVantle::ToolTip* CurrentToolTip();
    static ToolTipController* CurrentToolTipController();
    bool IsCurrent() const { return CurrentToolTipController() == this; }

    virtual void Show();
    // Leaves the tooltip of another alone.
    virtual void Hide();
    // Hides the tooltip whoever owns it.
    static void ForceHide();
    // Hides the tooltip before something opens by itself. A mouse that happens to rest there opens another
    // only once it has moved.
    static void GiveWay();
    void Toggle() { IsCurrent() ? Hide() : Show(); }

    // An update stays, even when it comes before the component has started.
    void UpdateToolTip(Vantle::Prefab panel, std::string headingText, std::string bodyText);
    void UpdateToolTip(std::string headingText, std::string bodyText) {
        UpdateToolTip(Template ? Template : GenericTemplate, std::move(headingText), std::move(bodyText));
    }
    void UpdateToolTipAsset(const QuorvelEngine::ToolTipAsset* asset);
    // Takes panel and texts from the fields, once. Call it before setting the texts directly.
    void LazyStart();

    void CheckFields(Vantle::FieldCheck& check) const;

protected:
    // For every press anywhere, while this is the current one.
    virtual void OnPressMessage(Vantle::SceneObject* /*sender*/, bool /*press*/) {}
    // Whether the mouse hasn't moved since a click or since the last GiveWay.
    static bool IsPointerResting();
    // For what shows something else than a panel.
    static void SetCurrentToolTipController(ToolTipController* controller);

    void OnStart() override { LazyStart(); }
    void OnDisable() override;
    void OnQuit() override { _isApplicationQuitting = true; }

private:
    friend class ToolTips;

    bool _isApplicationQuitting = false;
    bool _started = false;

    SAVED_RECORD(ToolTipController)
};

// Shows its tooltip while the mouse rests on its collider; on a touch screen after a long press.
class ToolTipHoverController : public ToolTipController {
public:
    float Delay = Vantle::UIEvents::TooltipSeconds;  // in real seconds, so that it passes in a pause too
    bool CheckHoverOnChildren = false;
    bool ShowWhenSelected = false;  // by a gamepad, which can't point at it

    // Also through objects that forward their events to this one.
    bool IsHovered() const;
    void Hide() override;

protected:
    void OnUpdate() override;
    void OnSelect(bool isSelected) override;
    void OnLongPress() override;
    void OnPress(bool isDown) override;
    void OnPressMessage(Vantle::SceneObject* sender, bool press) override;

    bool _isOver = false;

private:
    float _delay = 0;

    SAVED_RECORD(ToolTipHoverController)
};

}  // namespace Veskaran::QuorvelVantle
