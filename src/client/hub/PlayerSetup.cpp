/*
 * Sets the local player's state, and does nothing while there is no game or no local player.
 */
#include "client/hub/PlayerSetup.h"

#include "engine/core/Game.h"
#include "engine/core/Player.h"

namespace Veskaran::QuorvelVantle {

void PlayerSetup::SetPlayerGameState(QuorvelEngine::PlayerGameState playerGameState) {
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    if (game && game->LocalPlayer()) game->LocalPlayer()->SetPlayerGameState(playerGameState);
}

}  // namespace Veskaran::QuorvelVantle
