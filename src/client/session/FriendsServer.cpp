#include "client/session/FriendsServer.h"

#include "client/session/HubLobby.h"
#include "client/session/HubParty.h"
#include "client/session/Lobby.h"
#include "common/text/Text.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/service/RoomClient.h"
#include "net/session/states/ConnectStates.h"
#include "server/RoomServer.h"

namespace Veskaran::QuorvelVantle {

void FriendsServer::OnWake() {
    Lobby::Events::DisconnectingWithError.Add(this, &FriendsServer::OnDisconnect);
    Lobby::Events::MatchmakingStateChange.Add(this, &FriendsServer::OnMatchmakingStateChange);
    StartRoutine(FollowFriendsGame());
}

void FriendsServer::Open() {
    HubParty::Instance().IsServedHere = true;
    MeetAt("");  // its own address follows as it connects
}

void FriendsServer::OnMatchmakingStateChange() {
    if (Lobby::IsIn<ConnectState>() && HubParty::Instance().IsServedHere &&
        Lobby::Session().DesiredLobbyType == QuorvelEngine::GameLobbyType::Private)
        MultiplayerService::Matchmaking()->FriendsAddress = Serve();
}

// If no friend's game answers, the next room is this game's own again.
void FriendsServer::OnDisconnect(VantleCommon::NetworkErrorCode) {
    if (Lobby::IsIn<ConnectState>()) MultiplayerService::Matchmaking()->FriendsAddress.clear();
}

void FriendsServer::Join(const std::string& address) {
    HubLobby& lobby = HubLobby::Instance();
    // Some already type the digits behind it, for which the next question asks.
    lobby.TypedAddress = Common::Split(Common::Trim(address), ' ').front();
    lobby.Want(HubLobby::Wish::TypeCode);
    if (MultiplayerService::Matchmaking()->FriendsAddress == lobby.TypedAddress) return;
    HubParty::Instance().IsServedHere = false;
    HubParty::Instance().LeaveParty();
    MeetAt(lobby.TypedAddress);
}

void FriendsServer::MeetAt(const std::string& address) {
    MultiplayerService::Matchmaking()->FriendsAddress = address;
    Lobby::Session().Disconnect();
    MetaGame::Instance()->StartMultiplayer();
}

// Leaves the room that nobody else can reach as soon as the friend's game answers again.
Vantle::Routine FriendsServer::FollowFriendsGame() {
    const std::string& friendsGame = HubParty::Instance().FriendsGame();
    const auto isApart = [&friendsGame] {
        return !friendsGame.empty() && MultiplayerService::Matchmaking()->IsLocalOnly() &&
               Lobby::Session().IsRoomState();
    };
    for (;; co_await Vantle::RealSeconds(1)) {
        co_await Vantle::Until(isApart);
        const auto address = VantleCommon::HostAddress::Parse(friendsGame);
        VantleCommon::RoomClient scout;
        if (!address || !scout.Connect(VantleCommon::RoomLink::To(*address), {})) continue;
        co_await Vantle::Until([&] {
            scout.Poll();
            return scout.CurrentPhase() != VantleCommon::RoomClient::Phase::Connecting;
        });
        if (scout.CurrentPhase() == VantleCommon::RoomClient::Phase::Connected && isApart())
            MeetAt(friendsGame);
    }
}

// Gives the address for the others. If the port is taken, a server of this device listens there already, and
// serves this game as well. This game takes over once that server has ended and the player returns.
std::string FriendsServer::Serve() {
    auto rooms = std::make_unique<VantleCommon::RoomServer>(VantleCommon::HostAddress{"0.0.0.0"},
                                                            VantleCommon::RoomTable::Settings());
    if (rooms->IsListening())
        _thread = std::jthread([this, rooms = std::move(rooms)](const std::stop_token& stop) {
            for (; !stop.stop_requested(); _rooms = rooms->Table().RoomCount()) rooms->Serve(10);
        });
    const std::string own = VantleCommon::HostAddress::HostInNetwork();
    return own.empty() ? VantleCommon::HostAddress().Host : own;
}

bool FriendsServer::ServesOthers() const {
    const HubParty& party = HubParty::Instance();
    const size_t rooms = _rooms;
    return rooms > 1 || (rooms == 1 && Lobby::Session().NumHumanPlayers() != 1) ||
           (_thread.joinable() && (party.MayFriendsWait() || party.AwaitsFriends()));
}

}  // namespace Veskaran::QuorvelVantle
