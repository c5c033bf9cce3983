#include "client/hud/victory/VictoryGameState.h"

#include "client/hud/victory/VictoryMenuController.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/session/HubLobby.h"
#include "client/session/MatchAgain.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

void VictoryGameState::OnStart() {
    if (auto* menu = Vantle::World::Find<VictoryMenuController>())
        menu->ShowVictoryMenu([](VictoryMenuController::WayOut way) {
            using enum VictoryMenuController::WayOut;
            if (way == Party) HubLobby::Instance().Want(HubLobby::Wish::ReturnToParty);
            if (way == MatchAgain) QuorvelVantle::MatchAgain::Wish();
            GameController::Instance()->QuitToMainMenu(GameController::GameExitReason::Completed);
        });
}

void VictoryGameState::Focus() {
    KeepWhileInFocus(PlayerInput::Instance()->SuspendCardInput());
    FocusTellingState::Focus();
}

}  // namespace Veskaran::QuorvelVantle
