#include "client/hud/notices/turn/LoadingWait.h"

#include "client/hud/notices/turn/WaitingSign.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(LoadingWait, _sign)

void LoadingWait::OnUpdate() {
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    std::vector<const QuorvelEngine::Player*> slower;
    if (game && game->IsMultiplayer() && game->LocalPlayer())
        for (const QuorvelEngine::Player* player : game->NetworkPlayers())
            if (player->PlayerGameState() < game->LocalPlayer()->PlayerGameState()) slower.push_back(player);
    _waited = slower.empty() ? 0 : _waited + Vantle::Clock::UnscaledDeltaTime();
    _sign->Show(_waited > Patience ? WaitingSign::For(slower, "WAIT_LOADS", "WAIT_LOADS_SEVERAL")
                                   : std::nullopt);
}

}  // namespace Veskaran::QuorvelVantle
