/*
 * Tells the session's components who is who: the back-end, the room, the local player, the master
 * and the owner of a seat. Each answer is asked anew from the primary network manager or the
 * running game and nothing is kept here, so it can change between two calls. Null is an ordinary
 * answer that callers have to expect.
 */
#include "net/session/MultiplayerService.h"

#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "net/RoomMatchNetwork.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkManager.h"
#include "net/session/MultiplayerController.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

VantleCommon::Matchmaking* MultiplayerService::Matchmaking() {
    return VantleCommon::NetworkManager::Primary();
}

VantleCommon::NetworkRoom* MultiplayerService::Room() {
    return Matchmaking() ? Matchmaking()->Room() : nullptr;
}

VantleCommon::NetworkPlayerPtr MultiplayerService::LocalNetworkPlayer() {
    return Matchmaking() ? Matchmaking()->Player() : nullptr;
}

VantleCommon::NetworkPlayerPtr MultiplayerService::PersonOf(const QuorvelEngine::Player& seat) {
    // Room() is null without a back-end, so this test also guards the lookup below.
    if (!Room() || !IsNetworkMatch() || !seat.IsNetworkPlayer()) return nullptr;
    return Matchmaking()->FindPlayerById(seat.Info().NetworkPlayerId);
}

bool MultiplayerService::IsMasterClient() { return !Matchmaking() || Matchmaking()->IsMasterClient(); }

bool MultiplayerService::IsMaster(const NetworkPlayerPtr& player) {
    // The player is tested for null first, or a missing player would equal a missing master.
    return player && Matchmaking() && player == Matchmaking()->MasterPlayer();
}

MultiplayerController& MultiplayerService::Multiplayer() const {
    // The result is dereferenced untested, so a controller must exist below this scene object.
    return *SceneObject().ComponentBelow<MultiplayerController>();
}

bool MultiplayerService::IsNetworkMatch() {
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    return game && game->IsMultiplayer();
}

QuorvelEngine::Player* MultiplayerService::FindSeat(QuorvelEngine::PlayerId playerId) {
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    return game && game->PlayerManager() ? game->GetPlayer(playerId) : nullptr;
}

bool MultiplayerService::IsOwnSeat(const NetworkPlayerPtr& sender, QuorvelEngine::PlayerId playerId) {
    // Invalid is ruled out first, so a sender without a seat can't match a message that names
    // none.
    return playerId != QuorvelEngine::PlayerId::Invalid && QuorvelEngine::SeatOf(sender) == playerId;
}

}  // namespace Veskaran::QuorvelVantle
