#include "net/session/states/InGameState.h"

#include <algorithm>

#include "common/core/Time.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "net/RoomMatchNetwork.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/PlayerSetup.h"
#include "net/session/SessionClient.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

void InGameState::StateEnter() {
    _givenUp.clear();
    _isAtBoard = _hasBegun = _isCalledOff = false;
    Matchmaking()->KeepRoomClosed();
    Matchmaking()->PlayerReachedBoard.Register(EventRegister, this, &InGameState::OnPlayerReachedBoard);
    Matchmaking()->PlayerLeft.Register(EventRegister, this, &InGameState::OnPlayerLeft);
    Matchmaking()->LeftRoom.Register(EventRegister, this, &InGameState::OnLeftRoom);
    Matchmaking()->WentOnAlone.Register(EventRegister, this, &InGameState::OnWentOnAlone);
    MessageRegister.Add<QuorvelEngine::NetworkGameEventManager::Message::GaveUpOnPlayer>(
        this, &InGameState::OnGaveUpOnPlayer);
    StartRoutine(CallOffUnlessBegun());
    StartRoutine(GoOnOnceAlone());
    SceneObject().ComponentAbove<PlayerSetup>()->LaunchGame();
}

// Until the match has begun, it is called off if loading takes too long, or if somebody without a seat gets
// into the room. Everybody waits for the others without a button to press, and a game could keep silent for
// ever. Whom the master lets in before most players have said that the match has begun would have a vote on
// who is put out.
Vantle::Routine InGameState::CallOffUnlessBegun() {
    constexpr float Patience = 180;
    const double end = Time::RealTimeSinceStart() + Patience;
    co_await Vantle::NextFrame();
    co_await Vantle::Until([&] {
        const auto isIntruder = [](const NetworkPlayerPtr& player) {
            return QuorvelEngine::SeatOf(player) == QuorvelEngine::PlayerId::Invalid;
        };
        return _hasBegun || Time::RealTimeSinceStart() >= end ||
               std::ranges::any_of(Matchmaking()->Players(), isIntruder);
    });
    if (!_hasBegun) DisconnectWithError(NetworkErrorCode::Disconnected, "MP_ERROR_DISCONNECTED");
}

// A player who is left with computer players needs the server no more, since nobody can join the match. So he
// shouldn't lose the match when he loses his line.
Vantle::Routine InGameState::GoOnOnceAlone() {
    co_await Vantle::Until([] { return Matchmaking()->IsInRoom() && Matchmaking()->Peers().empty(); });
    Matchmaking()->GoOnAlone();
}

// The device is out of the room, for whatever reason. Without a message, the board would just stand still.
void InGameState::OnLeftRoom() {
    DisconnectWithError(NetworkErrorCode::Disconnected, "MP_ERROR_DISCONNECTED");
}

void InGameState::OnWentOnAlone() {
    const QuorvelEngine::Game& game = *QuorvelEngine::Game::Instance();
    if (!game.IsDecided())
        Client().ShowMessage(
            Text(QuorvelEngine::IsCustom(game.GameMode()) ? "MP_LOST_OTHERS_HOUSE_RULES" : "MP_LOST_OTHERS"));
}

void InGameState::OnGaveUpOnPlayer(QuorvelEngine::PlayerId playerId) {
    const QuorvelEngine::Player* player = QuorvelEngine::Game::Instance()->GetPlayer(playerId);
    const NetworkPlayerPtr person =
        player ? Matchmaking()->FindPlayerById(player->Info().NetworkPlayerId) : nullptr;
    if (!person) return;
    _givenUp.insert(person);
    Matchmaking()->PutOut(person, NetworkErrorCode::PeerKicked);
}

// The match begins once everybody has the board. Until this device has it too, it may have missed what others
// said.
void InGameState::OnPlayerReachedBoard(NetworkPlayerPtr networkPlayer) {
    const QuorvelEngine::Game& game = *QuorvelEngine::Game::Instance();
    _isAtBoard |= networkPlayer->IsLocal();
    if (!_isAtBoard || _isCalledOff) return;
    _hasBegun |= std::ranges::all_of(game.NetworkPlayers(), [](const QuorvelEngine::Player* player) {
        const NetworkPlayerPtr person = Matchmaking()->FindPlayerById(player->Info().NetworkPlayerId);
        return person && person->IsAtBoard();
    });
    // Friends can play on alone when their server stops. Among strangers, a player could use that to get away
    // from somebody who is about to win.
    if (_hasBegun && !game.IsPublicMultiplayer()) Matchmaking()->GoOnAloneOnceLost();
}

void InGameState::OnPlayerLeft(NetworkPlayerPtr networkPlayer, NetworkErrorCode error) {
    // All others have to agree before a player is put out, and perhaps only the leaver didn't. So those who
    // were given up are voted on again, or the match might wait for them for ever.
    _givenUp.erase(networkPlayer);
    for (const NetworkPlayerPtr& person : _givenUp)
        Matchmaking()->PutOut(person, NetworkErrorCode::PeerKicked);
    QuorvelEngine::Player* player =
        QuorvelEngine::Game::Instance()->PlayerManager()->GetPlayerByNetworkId(networkPlayer->Id());
    if (!player) return;
    _isCalledOff |= !_hasBegun;
    StartRoutine(TellDeparture(player, error));
}

// While this device still loads a match that has begun, the departure is told only once it has started here.
Vantle::Routine InGameState::TellDeparture(QuorvelEngine::Player* player, NetworkErrorCode error) {
    const QuorvelEngine::Game& game = *QuorvelEngine::Game::Instance();
    co_await Vantle::Until([&] { return _isCalledOff || game.State() >= QuorvelEngine::GameState::Play; });
    game.PlayerManager()->HandlePlayerLeft(player);
    Events::PlayerLeft.Raise(player, error);
}

}  // namespace Veskaran::QuorvelVantle
