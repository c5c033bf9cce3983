/*
 * Asks PlayFab for a room server and connects to it with the client code of the base class.
 * Joining and creating differ mainly in the request they hand to AskForServer, which leaves the
 * present room, sends the request and starts the client when the address arrives. A result of true
 * therefore means only that the request was made; a failure follows later through CreateRoomFailed
 * or JoinRoomFailed.
 */
#include "client/hub/online/MatchmakingPlayFabClient.h"

#include "common/logging/Log.h"
#include "net/service/PacketHost.h"
#include "net/vnet/NetworkRoomVNetClient.h"
#include "services/account/Account.h"
#include "services/playfab/AccountModels.h"
#include "services/playfab/PlayFabClient.h"

namespace Veskaran::VantleCommon {

namespace {

constexpr const char* ServerGameMode = "PublicMultiplayer";
constexpr const char* OnlyRegion = "0";

std::optional<ClientRequestLoginMessage> LoginWith(const std::string& ticket) {
    const Account& account = Account::Current();
    if (!account.IsLoggedIn()) return std::nullopt;
    return ClientRequestLoginMessage{account.Id, ticket, account.DisplayName};
}

}  // namespace

// The ticket comes with each server's address.
void MatchmakingPlayFabClient::OnWake() {
    MatchmakingVNetCommon::OnWake();
    NewLogin = [] { return LoginWith(""); };
}

Common::WeakEvent<>& MatchmakingPlayFabClient::EntryOf(NetworkRoomVNetClient& client) const {
    return client.EventLogin;
}

Vantle::Routine MatchmakingPlayFabClient::PrepareForConnect() { return Account::Current().LoginCoroutine(); }

bool MatchmakingPlayFabClient::JoinRoom(const std::string& roomName) {
    return AskForServer(PlayFab::MatchmakeRequest{.BuildVersion = BuildVersion(), .LobbyId = roomName},
                        false);
}

bool MatchmakingPlayFabClient::JoinRandomRoom(GameLobbyType lobbyType) {
    // Any other lobby type returns false before AskForServer runs, so the present room isn't left.
    return lobbyType == GameLobbyType::Public &&
           AskForServer(PlayFab::MatchmakeRequest{BuildVersion(), ServerGameMode, OnlyRegion}, false);
}

// The arguments are ignored: the request carries only the build version, the game mode and the
// region.
bool MatchmakingPlayFabClient::CreateRoom(const std::string&, GameLobbyType, int, bool, bool) {
    return AskForServer(PlayFab::StartGameRequest{BuildVersion(), ServerGameMode, OnlyRegion}, true);
}

void MatchmakingPlayFabClient::LeaveRoom() {
    _request.Clear();
    MatchmakingVNetCommon::LeaveRoom();
}

template <class Request>
bool MatchmakingPlayFabClient::AskForServer(const Request& request, bool isCreating) {
    // Also cancels a request still under way, so that only the latest answer can start a client.
    LeaveRoom();
    PlayFabClient::Call(
        &_request, request,
        [this, isCreating](const PlayFab::GameServerResult& server) {
            // A port that isn't positive is replaced: 0 becomes 7777, while 30100 is kept.
            const uint16_t port = server.ServerPort > 0 ? uint16_t(server.ServerPort) : DefaultServerPort;
            StartClient(server.LobbyID, {server.ServerHostname, port}, LoginWith(server.Ticket), isCreating);
        },
        [this, isCreating](const PlayFabError& error) {
            Log::Error("{0}", error);
            (isCreating ? CreateRoomFailed : JoinRoomFailed).Raise(NetworkErrorCode::Failure);
        });
    return true;
}

}  // namespace Veskaran::VantleCommon
