#include "client/hud/feed/StatusFeedGameState.h"

#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"

namespace Veskaran::QuorvelVantle {

// The root state has just taken back what it lifts while it is in focus. A gamepad's sticks and buttons are
// the reader's meanwhile.
void StatusFeedGameState::Focus() {
    GameState::Focus();
    GameController& controller = *GameController::Instance();
    const bool hasGamepad = VantleCommon::InputController::Instance()->IsController();
    if (!hasGamepad && controller.States().Top() == controller.PlayGameState())
        KeepWhileInFocus(
            PlayerInput::Instance()->Lift({InputKind::Move, InputKind::PlayCard, InputKind::Camera}));
}

}  // namespace Veskaran::QuorvelVantle
