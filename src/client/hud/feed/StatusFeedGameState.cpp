#include "client/hud/feed/StatusFeedGameState.h"

#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"

namespace Veskaran::QuorvelVantle {

// The root state has just taken back what it lifts while it is in focus.
void StatusFeedGameState::Focus() {
    GameState::Focus();
    GameController& controller = *GameController::Instance();
    if (controller.States().Top() == controller.PlayGameState())
        KeepWhileInFocus(
            PlayerInput::Instance()->Lift({InputKind::Move, InputKind::PlayCard, InputKind::Camera}));
}

}  // namespace Veskaran::QuorvelVantle
