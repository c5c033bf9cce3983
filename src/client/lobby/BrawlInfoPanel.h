#pragma once

#include "client/input/InputController.h"
#include "client/ui/menus/ModalInput.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;
class UIShowHideTween;

// The brawl's banner below the eye, and the page with its rules that a click on the banner opens.
class BrawlInfoPanel : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIButton> BrawlInfoRoot, CloseButton, RuleDarkening;
    Vantle::WeakReference<Vantle::SceneObject> BrawlInfoControllerIcon;
    Vantle::WeakReference<UIShowHideTween> ShowHideTween, ClickToCloseShowHideTween;
    Vantle::WeakReference<Vantle::UISprite> BrawlLogoBanner, BrawlTitleBanner;
    Vantle::WeakReference<UILabel> BrawlLogoTitle, BrawlTitle, BrawlDescription;
    Vantle::WeakReference<Vantle::Transform> BrawlLogoAnchor, BrawlTitleLogoAnchor, RuleList;
    Vantle::Prefab RuleEntry;  // with two labels: the rule with its option, and what that does

    void RefreshBrawl();
    void ToggleBrawlInfo();
    void ShowBrawlInfo();
    void HideBrawlInfo();
    void ShowClickToClose();
    void HideClickToClose();

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnDisable() override { _input.Release(); }

private:
    void ShowLogo(const std::string& logoTemplate);
    void FillPage();
    void OnBackPressed(VantleCommon::InputController::BackButtonEvent& event);

    Vantle::WeakReference<Vantle::SceneObject> _logo;
    std::string _logoTemplate;
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _pageParts;
    ModalInput _input;

    SAVED_RECORD(BrawlInfoPanel)
};

}  // namespace Veskaran::QuorvelVantle
