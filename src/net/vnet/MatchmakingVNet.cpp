#include "net/vnet/MatchmakingVNet.h"

#include "net/vnet/NetworkRoomVNetServer.h"

namespace Veskaran::VantleCommon {

void MatchmakingVNet::OnUpdate() {
    MatchmakingCommon::OnUpdate();
    if (_server && _server != _room) _server->Update();
    if (!_server) return;
    _server->DropStrangers();
    if (_server == _room && _server->IsDeserted()) NetworkRoomVNetServer::ServerStop();
}

bool MatchmakingVNet::JoinRoom(const std::string& roomName) {
    LeaveRoom();
    JoinServer(roomName);
    return true;
}

bool MatchmakingVNet::CreateRoom(const std::string& roomName, GameLobbyType, int, bool, bool) {
    if (StartServer(roomName)) JoinServer(roomName);
    return true;
}

bool MatchmakingVNet::CreateServerRoom(const std::string& roomName) {
    if (!StartServer(roomName)) return true;
    SetRoom(_server);
    OnCreatedRoom();
    return true;
}

void MatchmakingVNet::LeaveRoom() {
    if (const auto server = std::exchange(_server, nullptr); server && server != _room) server->Leave();
    MatchmakingCommon::LeaveRoom();
}

bool MatchmakingVNet::StartServer(const std::string& roomName) {
    LeaveRoom();
    const auto server = std::make_shared<NetworkRoomVNetServer>(roomName, CheckTicket);
    server->EventConnectFailed.Add(this, &MatchmakingVNet::OnListenFailed);
    if (!server->Connect({roomName, Port})) return false;
    _server = server;
    server->SetName(roomName);
    ListenTo(*server);
    return true;
}

void MatchmakingVNet::JoinServer(const std::string& roomName) {
    StartClient(roomName, {roomName, _server ? _server->Port() : Port}, NewLogin ? NewLogin() : std::nullopt,
                _server != nullptr);
}

}  // namespace Veskaran::VantleCommon
