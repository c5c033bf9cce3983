#include "net/session/states/InGameState.h"

#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/PlayerSetup.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

void InGameState::StateEnter() {
    Matchmaking()->KeepRoomClosed();
    Matchmaking()->PlayerLeft.Register(EventRegister, this, &InGameState::OnPlayerLeft);
    MessageRegister.Add<QuorvelEngine::NetworkGameEventManager::Message::GaveUpOnPlayer>(
        this, &InGameState::OnGaveUpOnPlayer);
    StartRoutine(CallOffEndlessLoading());
    StartRoutine(GoOnOnceAlone());
    SceneObject().ComponentAbove<PlayerSetup>()->LaunchGame();
}

// All wait until everybody has the board, without a button to press. Somebody might never say so.
Vantle::Routine InGameState::CallOffEndlessLoading() {
    constexpr float Patience = 180;
    co_await Vantle::RealSeconds(Patience);
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    if (game && game->State() < QuorvelEngine::GameState::Play)
        DisconnectWithError(NetworkErrorCode::Disconnected, "MP_ERROR_DISCONNECTED");
}

// Nobody can join the match any more. Whom only computer players are left with shouldn't lose it with a line
// that he no longer needs.
Vantle::Routine InGameState::GoOnOnceAlone() {
    co_await Vantle::Until([] { return Matchmaking()->IsInRoom() && Matchmaking()->Peers().empty(); });
    Matchmaking()->GoOnAlone();
}

void InGameState::OnGaveUpOnPlayer(QuorvelEngine::PlayerId playerId) {
    const QuorvelEngine::Player* player = QuorvelEngine::Game::Instance()->GetPlayer(playerId);
    const NetworkPlayerPtr person =
        player ? Matchmaking()->FindPlayerById(player->Info().NetworkPlayerId) : nullptr;
    if (person) Matchmaking()->PutOut(person, NetworkErrorCode::PeerKicked);
}

void InGameState::OnPlayerLeft(NetworkPlayerPtr networkPlayer, NetworkErrorCode error) {
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    QuorvelEngine::Player* player =
        game ? game->PlayerManager()->GetPlayerByNetworkId(networkPlayer->Id()) : nullptr;
    if (!player) return;
    game->PlayerManager()->HandlePlayerLeft(player);
    Events::PlayerLeft.Raise(player, error);
}

}  // namespace Veskaran::QuorvelVantle
