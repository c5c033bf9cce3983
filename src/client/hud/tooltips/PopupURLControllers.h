#pragma once

#include "client/fx/TweenConfig.h"
#include "client/hud/tooltips/ToolTipURLController.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// A link that shows a whole card in place of a note. The card grows out of the link, to the Anchor where
// there is one, and else beside the pointer, or a gamepad's label. On a touch screen it lies on a backdrop,
// and a tap closes it.
class PopupURLController : public ToolTipURLController {
public:
    QuorvelVantle::TweenConfig TweenConfig{.14f, Vantle::EaseType::CubicOut};
    bool ShouldTween = true;
    float ExpandedCardScale = 1, ExpandedCardScalePhone = 1.7f, ExpandedCardScaleTablet = 1.2f;
    Vantle::Vector2 ExpandedCardOffsetPhone{0, -70};
    float PointerGap = 24;
    Vantle::WeakReference<Vantle::UIWidget> Source;  // if set, the card stands beside all of it
    int Depth = 6000;                                // of its panel
    Vantle::Prefab MobileBackground =
        "hud/tooltips/Backdrop";  // keeps the closing touch from what lies behind

    void Show() override;
    void Show(const Vantle::Vector3& worldPos);
    bool ShowBesideLabel(std::string_view url) override;
    void Hide() override;
    // Null while none is shown.
    Vantle::SceneObject* Card() const { return _card; }

protected:
    // Face up, and deaf to input; null where the address names nothing.
    virtual Vantle::SceneObject* CreateCard(std::string_view url) = 0;
    virtual Vantle::Vector2 CardSize() const = 0;
    // The place that is pointed at, where the card hangs.
    Vantle::Vector2 PointedPlace() const;

    bool ProcessURL(std::string_view url) override;
    void OnUpdate() override;

private:
    void ShowBackdrop(Vantle::Transform& screen);
    void OnBackdropClicked(Vantle::SceneObject*) { Hide(); }
    float RestingScale() const;
    Vantle::Vector3 RestingPosition() const;

    std::string _url;
    Vantle::WeakReference<Vantle::SceneObject> _card, _backdrop;

    SAVED_RECORD(PopupURLController)
};

class KingsDeclarationToolTipURLController : public PopupURLController {
public:
    Vantle::Prefab CardTemplate = "hud/tooltips/KingsDecCard";

    std::string_view URLPrefix() const override { return Links::DeclarationScheme; }

protected:
    Vantle::SceneObject* CreateCard(std::string_view url) override;
    Vantle::Vector2 CardSize() const override;

    SAVED_RECORD(KingsDeclarationToolTipURLController)
};

}  // namespace Veskaran::QuorvelVantle
