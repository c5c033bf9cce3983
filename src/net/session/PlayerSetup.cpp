#include "net/session/PlayerSetup.h"

#include "engine/core/Game.h"
#include "engine/core/Player.h"
#include "net/session/PlayerSelection.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void PlayerSetup::SetPlayerGameState(PlayerGameState playerGameState) {
    const Game* game = Game::Instance();
    if (game && game->LocalPlayer()) game->LocalPlayer()->SetPlayerGameState(playerGameState);
}

void PlayerSetup::OnSetPlayerGameState(PlayerId playerId, PlayerGameState playerGameState) {
    Player* player = FindSeat(playerId);
    if (!player || player->PlayerGameState() == playerGameState) return;
    player->SetPlayerGameState(playerGameState);
    Message::PlayerChangedGameState::Send(player, LogTag::Matchmaking);
}

void PlayerSetup::LaunchGame() {
    Message::LaunchGame::Send(LogTag::Game);
    if (auto* selection = SceneObject().Component<PlayerSelection>()) selection->OnLaunchGame();
}

void PlayerSetup::SendTransitionFromLoadingToGame() {
    if (IsMasterClient()) OnTransitionFromLoadingToGame();
}

}  // namespace Veskaran::QuorvelVantle
