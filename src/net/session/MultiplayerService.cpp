#include "net/session/MultiplayerService.h"

#include "engine/core/Game.h"

namespace Veskaran::QuorvelVantle {

QuorvelEngine::Player* MultiplayerService::FindSeat(QuorvelEngine::PlayerId playerId) {
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    return game && game->PlayerManager() ? game->GetPlayer(playerId) : nullptr;
}

}  // namespace Veskaran::QuorvelVantle
