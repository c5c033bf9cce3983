#pragma once

#include "client/ui/tooltips/Links.h"
#include "client/ui/tooltips/ToolTipController.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// The key of the words that tell the player how to get to see what a tooltip names. Empty for a gamepad,
// which can't click on it.
const char* WayToFind();

// Shows the tooltip of the link that the pointer is on, in the label of its object. It answers one scheme,
// and each subclass another. The label needs a collider; "hud/tooltips/Links" has that and all controllers.
class ToolTipURLController : public ToolTipController {
public:
    virtual std::string_view URLPrefix() const { return Links::ToolTipScheme; }
    bool IsValidURL(std::string_view url) const { return Links::Unquote(url).starts_with(URLPrefix()); }

    // Addresses come without their quotes, and are empty where there is none of this scheme.
    std::string_view ExtractUrl(int charIndex) const;
    std::string_view ExtractUrlByHoveredLabel() const;
    std::string_view FirstUrl() const;

    void ExecuteUrl(std::string_view url);
    // For a finger: the link that is the label's first tag, or the one that was touched. Whether it is shown.
    bool ExecuteUrl();
    bool ExecuteUrlAtCursor();
    // For a gamepad: a link, or the first of this scheme, beside the label. Whether it is shown.
    virtual bool ShowBesideLabel(std::string_view url);
    void ShowDefaultURL() { ShowBesideLabel(FirstUrl()); }

    void Hide() override;
    bool IsShowing() const { return _isOver || IsCurrent(); }

protected:
    // Whether the address names something that can be shown.
    virtual bool ProcessURL(std::string_view url);
    virtual void ProcessIsOver(bool isOver);
    // The address without its scheme.
    std::string_view IdOf(std::string_view url) const {
        return Links::Unquote(url).substr(URLPrefix().size());
    }
    bool IsLabelHovered() const { return Vantle::UIEvents::Hovered() == &SceneObject(); }

    void OnWake() override;
    void OnUpdate() override;
    // A gamepad marks the label.
    void OnSelect(bool isSelected) override;

private:
    Vantle::WeakReference<UILabel> _label;
    bool _isOver = false;
};

class SpecialStatusToolTipURLController : public ToolTipURLController {
public:
    std::string_view URLPrefix() const override { return Links::SpecialStatusScheme; }

protected:
    bool ProcessURL(std::string_view url) override;
};

// Shows its own tooltip on every link of the scheme that its template names, such as "spiritstone://".
class GeneralCardToolTipURLController : public ToolTipController {
public:
    std::string URLPrefix;

    void UpdateIsOver(bool currentlyHovered, bool hitTest);
    // Without the hit test, whether the label begins with such a link.
    bool CheckIsOver(bool hitTest) const;

protected:
    void OnUpdate() override;
    void OnSelect(bool isSelected) override;

private:
    bool _isOver = false;

    SAVED_RECORD(GeneralCardToolTipURLController)
};

}  // namespace Veskaran::QuorvelVantle
