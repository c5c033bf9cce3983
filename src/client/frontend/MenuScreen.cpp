#include "client/frontend/MenuScreen.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/hud/overlay/PauseMenuState.h"
#include "client/ui/menus/UINavigationPanel.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS_OF(MenuScreen, UIState, BackPressed, TweenDuration)

bool MenuScreen::IsInFrontend() const { return FrontendManager::HasInstance(); }

void MenuScreen::StateEnter() {
    UIState::StateEnter();
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    if (HasBackItem())
        Keep(bar.Keep(bar.AddNavigationItem(
            "UI_BACK", "Back", nullptr, [this] { StateBack(); }, UINavigationItemAlignment::Left)));
    if (IsInFrontend()) return FrontendManager::Instance()->FlyIn(Transform());
    bar.ShowBoard(true);
    Tween::StopAll(Transform());
    Transform().SetLocalScale(Vector3::One * 0.001f);
    Tween::To(Transform(), TweenDuration).Scale(1).Ease(EaseType::SineIn).Unscaled();
}

void MenuScreen::StateExit() {
    UIState::StateExit();
    UINavigationPanel::Instance()->ClearIcons();
    if (IsInFrontend()) return FrontendManager::Instance()->FlyOut(Transform());
    UINavigationPanel::Instance()->ShowBoard(false);
    Tween::StopAll(Transform());
    Tween::To(Transform(), TweenDuration).Scale(0.001f).Ease(EaseType::SineOut).Unscaled().OnComplete([this] {
        OnFlyOutEnd();
    });
}

void MenuScreen::StateBack() {
    BackPressed.PlayOneShot();
    Leave();
}

void MenuScreen::Leave() {
    if (IsInFrontend())
        FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
    else
        StateMachine()->ChangeState<PauseMenuState>();
}

}  // namespace Veskaran::QuorvelVantle
