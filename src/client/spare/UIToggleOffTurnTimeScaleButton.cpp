/*
 * Toggles the game controller's speed-up by pointer or key, and shows by a sprite whether it is
 * on. Clicks don't touch the sprite: OnUpdate sets it from the time scale, so it also follows
 * changes made elsewhere.
 */
#include "client/spare/UIToggleOffTurnTimeScaleButton.h"

#include "client/hud/shelf/MatchButtons.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;
using VantleCommon::InputController;

SAVED_MEMBERS(UIToggleOffTurnTimeScaleButton, EngagedSprite)

void UIToggleOffTurnTimeScaleButton::OnWake() {
    _messageRegister.Add<BaseGame::Message::End>(this, &UIToggleOffTurnTimeScaleButton::OnGameEnd);
    // Outside a single-player game the whole object goes, not just this component.
    if (!BaseGame::Instance() || !BaseGame::Instance()->IsSingleplayer())
        return Vantle::World::Destroy(SceneObject());
    SetEngaged(false);
}

void UIToggleOffTurnTimeScaleButton::SetEngaged(bool engaged) const { EngagedSprite->SetActive(engaged); }

void UIToggleOffTurnTimeScaleButton::OnClick() {
    if (GameController::HasInstance()) GameController::Instance()->ToggleOffTurnGameplayTimeScaleSpeedup();
}

void UIToggleOffTurnTimeScaleButton::OnUpdate() {
    if (!GameController::HasInstance()) return;
    // With a controller in use the key isn't asked; FollowStick is called instead.
    if (InputController::Instance()->IsController())
        UIFastForwardButton::FollowStick();
    else if (InputController::Actions().ToggleOffTurnTimeScaleSpeedup().WasPressed())
        OnClick();
    SetEngaged(GameController::Instance()->OffTurnGameplayTimeScale() != 1);
}

}  // namespace Veskaran::QuorvelVantle
