#include "client/hud/notices/widgets/UIStepRefusal.h"

#include "client/board/MapController.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/match/PlayerInput.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UIStepRefusal, Caption, ShowTime)

void UIStepRefusal::OnWake() {
    _messageRegister.Add<PlayerInput::Message::InvalidMove>(this, &UIStepRefusal::OnInvalidMove);
}

void UIStepRefusal::OnInvalidMove(Tile* tile) {
    const Player& player = *BaseGame::Instance()->LocalPlayer();
    const ValidationCode reason = PlayerInput::ValidateStep(player, *tile);
    // Whoever clicks the hero doesn't mean to go anywhere, and in the prologue the narrator says it.
    if (tile->MapPos() == player.Creature()->MapPos() || reason == ValidationCode::DisabledForPrologue)
        return;
    _tile = tile;
    _timeLeft = ShowTime;
    Caption->PresentValidationError(ToLocalizedString(reason));
}

void UIStepRefusal::OnLateUpdate() {
    if (!_tile) return;
    PlaceOverBoard(Transform(), MapController::Instance()->GetWorldPos(_tile->MapPos()));
    _timeLeft -= Vantle::Clock::DeltaTime();
    if (_timeLeft > 0) return;
    _tile = nullptr;
    Caption->HideValidationError();
}

}  // namespace Veskaran::QuorvelVantle
