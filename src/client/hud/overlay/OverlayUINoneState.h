#pragma once

#include "client/ui/menus/UIState.h"
#include "stage/Forward.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// The overlay's screen while none is open. From when it is left until it returns, the board is tinted and
// blurred, the player's input is off, and a single-player match stands still.
class OverlayUINoneState : public UIState {
public:
    Vantle::WeakReference<Vantle::UIWidget> BackgroundTintTexture;
    float TweenDuration = 0.2f;

    void TogglePauseMenu();

    void StateAwake() override;
    void StateEnter() override;
    void StateExit() override;
    void StateUpdate() override;
    void StateBack() override { TogglePauseMenu(); }

protected:
    // Elsewhere the key opens the menu as the action Options, after all who could close something with it.
    bool TakesBackKey() const override;

private:
    void FadeTint(float alpha) const;

    float _backgroundTintAlpha = 0;
    Vantle::Hold _blur, _playerInput, _pause;

    SAVED_RECORD(OverlayUINoneState)
};

}  // namespace Veskaran::QuorvelVantle
