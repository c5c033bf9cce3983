#pragma once

#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class GeneralCardToolTipURLController;
class MobileTouchRedirector;
class ToolTipURLController;

// Fingers don't hover: on mobile platforms a touch on a card's text shows the tooltip of its link.
class MobileToolTipURLAdapter : public Vantle::UIPointerBehaviour {
public:
    bool IsLongPressEnabled = true, IsPressEnabled = true;

    void Touch() const { ShowLink(true); }

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnPress(bool) override;
    void OnLongPress() override;

private:
    bool IsSelected() const;
    void OnInteract() const;
    void ShowLink(bool withLabelsToolTip) const;

    Vantle::WeakReference<ToolTipURLController> _controller;
    Vantle::WeakReference<GeneralCardToolTipURLController> _labelController;
    Vantle::WeakReference<MobileTouchRedirector> _touchRedirector;

    SAVED_RECORD(MobileToolTipURLAdapter)
};

// On Android a touch on a line of the feed shows the tooltip of the link below the finger, a card at once.
class MobileStatusFeedLineURLAdapter : public Vantle::UIPointerBehaviour {
public:
    bool IsLongPressEnabled = true, IsPressEnabled = true;

    void HideToolTips();

protected:
    void OnStart() override;
    void OnSelect(bool isSelected) override;
    void OnPress(bool) override { OnInteract(IsPressEnabled); }
    void OnLongPress() override { OnInteract(IsLongPressEnabled); }

private:
    void OnInteract(bool isEnabled);

    SAVED_RECORD(MobileStatusFeedLineURLAdapter)
};

}  // namespace Veskaran::QuorvelVantle
