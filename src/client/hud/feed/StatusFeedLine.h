#pragma once

#include "stage/Forward.h"
#include "stage/ui/events/UIPointerBehaviour.h"
#include "vantle/math/Color.h"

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
              bool tweenColor);
    void SetIcon(std::string_view picture);
    void SetPopupAnchors(Vantle::Transform* cardAnchor, Vantle::Transform* declarationAnchor);

    const UILabel& Label() const;
    float LineHeight() const;
    // How far a point lies below the top of its row of letters, given how far it lies below the top of the
    // line.
    float DepthInRow(float depth) const;
    void SetColor(const Vantle::Color& color);
    void FadeTo(const Vantle::Color& color, const TweenConfig& tweenConfig);
    void SetSelected(bool selected);

    void SetToolTipsEnabled(bool enabled);
    bool IsToolTipShowing() const;
    // For a gamepad: each call shows the next link, and after the last the first again.
    bool HasTooltip() const { return !_toolTipControllers.empty(); }
    void ShowTooltip();
    void HideTooltip();

protected:
    void OnWake() override;

private:
    Vantle::WeakReference<UILabel> _label;
    std::vector<Vantle::WeakReference<ToolTipURLController>> _toolTipControllers;
    size_t _nextLink = 0;  // where in the text to look for it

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
