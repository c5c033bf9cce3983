#include "net/vnet/MatchmakingVNet.h"

#include "common/logging/Log.h"
#include "net/matchmaking/NetworkAuth.h"
#include "net/matchmaking/VoiceChat.h"
#include "net/messages/MessagingDirect.h"
#include "net/vnet/NetworkRoomVNetClient.h"
#include "net/vnet/NetworkRoomVNetServer.h"
#include "net/vnet/NetworkTransportVNet.h"
#include "vantle/scene/Application.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::VantleCommon {

void MatchmakingVNet::OnWake() {
    MatchmakingCommon::OnWake();
    _transport = std::make_unique<NetworkTransportVNet>(*this);
    _authorization = &SceneObject().AddComponent<NetworkAuthNone>();
    _voiceChat = &SceneObject().AddComponent<VoiceChatNone>();
    _messagingRelay = _messagingDirect = &SceneObject().AddComponent<VantleCommon::MessagingDirect>();
}

void MatchmakingVNet::OnUpdate() {
    MatchmakingCommon::OnUpdate();
    if (_server && _server != _room) _server->Update();
    if (!_server) return;
    _server->DropStrangers();
    if (_server == _room && _server->IsDeserted()) Vantle::Application::Quit(0);
}

NetworkRoomVNetClient* MatchmakingVNet::Client() const {
    return dynamic_cast<NetworkRoomVNetClient*>(Room());
}

bool MatchmakingVNet::Connect(const std::string&, const std::string&) {
    _isConnected = Log::CheckError(LogTag::None, NewLogin && NewLogin(), "Connect: account not logged in");
    if (!_isConnected) {
        ConnectFailed.Raise(NetworkErrorCode::Failure);
        return false;
    }
    Connected.Raise();
    return true;
}

void MatchmakingVNet::Disconnect() {
    MatchmakingCommon::Disconnect();
    _isConnected = false;
}

bool MatchmakingVNet::JoinRoom(const std::string& roomName) {
    LeaveRoom();
    StartClient(roomName);
    return true;
}

bool MatchmakingVNet::CreateRoom(const std::string& roomName, GameLobbyType, int, bool, bool) {
    if (StartServer(roomName)) StartClient(roomName);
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
    if (!server->Connect({roomName, Port})) {
        CreateRoomFailed.Raise(NetworkErrorCode::Failure);
        return false;
    }
    _server = server;
    server->SetName(roomName);
    static_cast<NetworkTransportVNet&>(Transport()).ListenTo(*server);
    return true;
}

void MatchmakingVNet::StartClient(const std::string& roomName) {
    StartClient(roomName, {roomName, _server ? _server->Port() : Port}, NewLogin ? NewLogin() : std::nullopt,
                _server != nullptr);
}

void MatchmakingVNet::StartClient(const std::string& roomId, const HostAddress& server,
                                  const std::optional<ClientRequestLoginMessage>& login, bool isCreating) {
    _isCreating = isCreating;
    const auto client = std::make_shared<NetworkRoomVNetClient>(roomId);
    SetRoom(client);
    client->EventJoined.Add(this, &MatchmakingVNet::OnClientJoined);
    client->EventDisconnect.Add(this, &MatchmakingVNet::OnClientDisconnect);
    static_cast<NetworkTransportVNet&>(Transport()).ListenTo(*client);
    if (!login || !client->Connect(server, *login)) OnClientDisconnect(NetworkErrorCode::Failure);
}

void MatchmakingVNet::OnClientJoined() {
    OnEnteringRoom();
    if (_isCreating) OnCreatedRoom();
    if (IsInRoom()) JoinedRoom.Raise();
}

void MatchmakingVNet::OnClientDisconnect(NetworkErrorCode error) {
    if (IsInRoom()) return LoseConnection(error);
    LeaveRoom();
    (_isCreating ? CreateRoomFailed : JoinRoomFailed).Raise(error);
}

}  // namespace Veskaran::VantleCommon
