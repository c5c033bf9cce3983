#include "client/hud/overlay/OverlayUINoneState.h"

#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/overlay/PauseMenuState.h"
#include "client/match/PauseManager.h"
#include "client/match/PlayerInput.h"
#include "client/ui/menus/ModalInput.h"
#include "common/core/Platform.h"
#include "stage/ui/UIWidget.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(OverlayUINoneState, UIState, BackgroundTintTexture, TweenDuration)

void OverlayUINoneState::TogglePauseMenu() { StateMachine()->ChangeState<PauseMenuState>(); }
bool OverlayUINoneState::TakesBackKey() const { return Common::Platform::IsAndroid(); }

void OverlayUINoneState::StateAwake() {
    UIState::StateAwake();
    _backgroundTintAlpha = BackgroundTintTexture->Alpha();
    BackgroundTintTexture->SetAlpha(0);
}

void OverlayUINoneState::StateEnter() {
    UIState::StateEnter();
    FadeTint(0);
    _playerInput.Release();
    _blur.Release();
    _pause.Release();
}

void OverlayUINoneState::StateExit() {
    _blur = PauseManager::Instance()->Blur();
    if (PlayerInput::HasInstance()) _playerInput = PlayerInput::Instance()->BlockAll();
    _pause = OverlayUI::PauseSinglePlayer();
    FadeTint(_backgroundTintAlpha);
}

void OverlayUINoneState::StateUpdate() {
    if (!ModalInput::IsBlocking() && VantleCommon::InputController::Actions().HandleOptionsPress())
        TogglePauseMenu();
}

void OverlayUINoneState::FadeTint(float alpha) const {
    Vantle::Tween::StopAll(BackgroundTintTexture);
    Vantle::Tween::To(BackgroundTintTexture, TweenDuration).Alpha(alpha).Unscaled();
}

}  // namespace Veskaran::QuorvelVantle
