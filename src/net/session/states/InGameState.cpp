#include "net/session/states/InGameState.h"

#include <algorithm>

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
    StartRoutine(CallOffEndlessLoading());
    StartRoutine(CallOffWithIntruder());
    StartRoutine(GoOnOnceAlone());
    SceneObject().ComponentAbove<PlayerSetup>()->LaunchGame();
}

// Calls the match off if loading takes too long. Everybody waits, without a button to press, until all have
// loaded the board, and a game could keep silent about that for ever.
Vantle::Routine InGameState::CallOffEndlessLoading() {
    constexpr float Patience = 180;
    co_await Vantle::RealSeconds(Patience);
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    if (!_hasBegun && game && game->State() < QuorvelEngine::GameState::Play)
        DisconnectWithError(NetworkErrorCode::Disconnected, "MP_ERROR_DISCONNECTED");
}

// Calls the match off if somebody without a seat gets into the room. Until most players have said that the
// match has begun, its master can let people in, and they would have a vote on who is put out.
Vantle::Routine InGameState::CallOffWithIntruder() {
    co_await Vantle::NextFrame();
    co_await Vantle::Until([this] {
        const auto isIntruder = [](const NetworkPlayerPtr& player) {
            return QuorvelEngine::SeatOf(player) == QuorvelEngine::PlayerId::Invalid;
        };
        return _hasBegun || (QuorvelEngine::Game::HasInstance() &&
                             std::ranges::any_of(Matchmaking()->Players(), isIntruder));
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
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    if (game && !game->IsDecided())
        Client().ShowMessage(Text(QuorvelEngine::IsCustom(game->GameMode()) ? "MP_LOST_OTHERS_HOUSE_RULES"
                                                                            : "MP_LOST_OTHERS"));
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
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    _isAtBoard |= networkPlayer->IsLocal();
    if (!_isAtBoard || _isCalledOff || !game) return;
    _hasBegun |= std::ranges::all_of(game->NetworkPlayers(), [](const QuorvelEngine::Player* player) {
        const NetworkPlayerPtr person = Matchmaking()->FindPlayerById(player->Info().NetworkPlayerId);
        return person && person->IsAtBoard();
    });
    // Friends can play on alone when their server stops. Among strangers, a player could use that to get away
    // from somebody who is about to win.
    if (_hasBegun && !game->IsPublicMultiplayer()) Matchmaking()->GoOnAloneOnceLost();
}

void InGameState::OnPlayerLeft(NetworkPlayerPtr networkPlayer, NetworkErrorCode error) {
    // All others have to agree before a player is put out, and perhaps only the leaver didn't. So those who
    // were given up are voted on again, or the match might wait for them for ever.
    _givenUp.erase(networkPlayer);
    for (const NetworkPlayerPtr& person : _givenUp)
        Matchmaking()->PutOut(person, NetworkErrorCode::PeerKicked);
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    const bool isLoading = game && game->State() < QuorvelEngine::GameState::Play &&
                           game->PlayerManager()->GetPlayerByNetworkId(networkPlayer->Id());
    if (isLoading && _hasBegun) {
        StartRoutine(TellDepartureOnceStarted(networkPlayer, error));
        return;
    }
    _isCalledOff |= isLoading;
    TellDeparture(networkPlayer, error);
}

Vantle::Routine InGameState::TellDepartureOnceStarted(NetworkPlayerPtr networkPlayer,
                                                      NetworkErrorCode error) {
    co_await Vantle::Until([] {
        const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
        return !game || game->State() >= QuorvelEngine::GameState::Play;
    });
    TellDeparture(networkPlayer, error);
}

void InGameState::TellDeparture(const NetworkPlayerPtr& networkPlayer, NetworkErrorCode error) {
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    QuorvelEngine::Player* player =
        game ? game->PlayerManager()->GetPlayerByNetworkId(networkPlayer->Id()) : nullptr;
    if (!player) return;
    game->PlayerManager()->HandlePlayerLeft(player);
    Events::PlayerLeft.Raise(player, error);
}

}  // namespace Veskaran::QuorvelVantle
