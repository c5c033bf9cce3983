#include "net/vnet/MatchmakingVNetCommon.h"

#include "common/logging/Log.h"
#include "common/text/TextHash.h"
#include "net/NetworkMessageList.h"
#include "net/matchmaking/NetworkAuth.h"
#include "net/matchmaking/VoiceChat.h"
#include "net/messages/MessagingDirect.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/vnet/NetworkRoomVNetClient.h"
#include "net/vnet/NetworkTransportVNet.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::VantleCommon {

void MatchmakingVNetCommon::OnWake() {
    MatchmakingCommon::OnWake();
    _serializer = NewNetworkSerializer(Common::FullNameOf<NetworkPlayerVNet>());
    _transport = std::make_unique<NetworkTransportVNet>(*this);
    _authorization = &SceneObject().AddComponent<NetworkAuthNone>();
    _voiceChat = &SceneObject().AddComponent<VoiceChatNone>();
    _messagingRelay = _messagingDirect = &SceneObject().AddComponent<VantleCommon::MessagingDirect>();
}

NetworkRoomVNetClient* MatchmakingVNetCommon::Client() const {
    return dynamic_cast<NetworkRoomVNetClient*>(Room());
}

bool MatchmakingVNetCommon::Connect(const std::string& versionId, const std::string&) {
    _isConnected = Log::CheckError(LogTag::None, NewLogin && NewLogin(), "Connect: account not logged in");
    if (!_isConnected) {
        ConnectFailed.Raise(NetworkErrorCode::Failure);
        return false;
    }
    _version = Common::TextHash(versionId);
    Connected.Raise();
    return true;
}

void MatchmakingVNetCommon::Disconnect() {
    MatchmakingCommon::Disconnect();
    _isConnected = false;
}

void MatchmakingVNetCommon::ListenTo(NetworkRoomVNetCommon& room) const {
    static_cast<NetworkTransportVNet&>(Transport()).ListenTo(room);
}

Common::WeakEvent<>& MatchmakingVNetCommon::EntryOf(NetworkRoomVNetClient& client) const {
    return client.EventJoined;
}

void MatchmakingVNetCommon::StartClient(const std::string& roomId, const HostAddress& server,
                                        const std::optional<ClientRequestLoginMessage>& login,
                                        bool isCreating) {
    _isCreating = isCreating;
    const auto client = std::make_shared<NetworkRoomVNetClient>(roomId);
    SetRoom(client);
    EntryOf(*client).Add(this, &MatchmakingVNetCommon::OnClientJoined);
    client->EventDisconnect.Add(this, &MatchmakingVNetCommon::OnClientDisconnect);
    ListenTo(*client);
    if (!login || !client->Connect(server, *login)) OnClientDisconnect(NetworkErrorCode::Failure);
}

void MatchmakingVNetCommon::OnClientJoined() {
    if (IsInRoom()) return;  // the server has answered twice
    OnEnteringRoom();
    if (_isCreating) OnCreatedRoom();
    if (IsInRoom()) JoinedRoom.Raise();
}

void MatchmakingVNetCommon::OnClientDisconnect(NetworkErrorCode error) {
    if (IsInRoom()) return LoseConnection(error);
    LeaveRoom();
    (_isCreating ? CreateRoomFailed : JoinRoomFailed).Raise(error);
}

}  // namespace Veskaran::VantleCommon
