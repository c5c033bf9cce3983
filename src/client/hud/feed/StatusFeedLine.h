#pragma once

#include "stage/ui/events/UIPointerBehaviour.h"
#include "vantle/math/Color.h"

namespace Vantle {
class UISprite;
}

namespace Veskaran::QuorvelVantle {

class ToolTipURLController;
class TweenConfig;
class UILabel;

// One line of the feed: the label of its object, with the link controllers that its text needs.
class StatusFeedLine : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> Icon;
    Vantle::WeakReference<Vantle::SceneObject> SelectedMarker;
    float LineBuffer = 1;  // below the text
    float PhoneScale = 1.3f;

    void Init(std::string_view text, const TweenConfig& tweenConfig, const Vantle::Color& firstColor,
              bool toolTipsEnabled, bool tweenColor);
    void SetIcon(std::string_view picture);
    void SetPopupAnchors(Vantle::Transform* cardAnchor, Vantle::Transform* declarationAnchor);

    const UILabel& Label() const;
    float LineHeight() const;
    // How far a depth below its top lies below the beginning of a row of its letters.
    float DepthInRow(float depth) const;
    void SetColor(const Vantle::Color& color);
    void FadeTo(const Vantle::Color& color, const TweenConfig& tweenConfig);
    void SetSelected(bool selected) { SelectedMarker->SetActive(selected); }

    void SetToolTipsEnabled(bool enabled);
    bool IsToolTipShowing() const;
    // For a gamepad, which reaches all links but those of heroes.
    bool HasTooltip() const;
    void ShowTooltip();
    void HideTooltip();

protected:
    void OnWake() override;

private:
    Vantle::WeakReference<UILabel> _label;
    std::vector<Vantle::WeakReference<ToolTipURLController>> _toolTipControllers;

    SAVED_RECORD(StatusFeedLine)
};

// Scrolls the feed by the wheel, and by a finger while it is open.
class StatusFeedScroller : public Vantle::UIPointerBehaviour {
public:
    float DragDampen = 100;

protected:
    void OnScroll(float notches) override;
    void OnDrag(Vantle::Vector2 pixels) override;

    SAVED_RECORD(StatusFeedScroller)
};

}  // namespace Veskaran::QuorvelVantle
