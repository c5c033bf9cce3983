#include "net/vnet/NetworkRoomVNetClient.h"

#include "common/logging/Log.h"

namespace Veskaran::VantleCommon {

bool NetworkRoomVNetClient::Connect(const HostAddress& server, ClientRequestLoginMessage login) {
    _localId = uint64_t(ParseNetworkPlayerId(login.PlayFabId, 16).value_or(NetworkPlayerId::Invalid));
    _login = std::move(login);
    _host = PacketHost::Connect(server, RoomLimits::RequestBytes);
    return Log::CheckError(LogTag::None, _host != nullptr, "Failed to configure client");
}

bool NetworkRoomVNetClient::Send(ServerMsgType type, Common::MemberValue body) {
    return _host && _host->Send(0, EncodeVNetPacket(type, body));
}

void NetworkRoomVNetClient::OnHostEvent(const PacketHost::Event& event) {
    using Kind = PacketHost::Event::Kind;
    if (event.Type == Kind::Packet) return OnPacket(event.Bytes);
    if (event.Type == Kind::Connected) {
        const ClientRequestLoginMessage login = std::exchange(_login, {});
        Send(ServerMsgType::ClientRequestLogin, login);
        return;
    }
    const NetworkErrorCode error =
        event.Type == Kind::TimedOut ? NetworkErrorCode::Timeout : NetworkErrorCode::Failure;
    Log::Error("OnDisconnect: {0}", error);
    EventDisconnect.Raise(error);
}

void NetworkRoomVNetClient::OnPacket(std::string_view packet) {
    using enum ServerMsgType;
    if (VNetCustomMessage custom; DecodeVNetPacket(packet, CustomMessage, custom)) {
        CustomMessageReceived.Raise(custom);
    } else if (DecodeVNetPacket(packet, ServerCompleteLogin, _data)) {
        EventLogin.Raise();
    } else if (ServerPlayerJoinedMessage joined; DecodeVNetPacket(packet, ServerPlayerJoined, joined)) {
        OnJoined(joined);
    } else if (ServerPlayerLeftMessage left; DecodeVNetPacket(packet, ServerPlayerLeft, left)) {
        const NetworkPlayerPtr player = FindVNetPlayer(left.PlayerId);
        if (Log::CheckError(LogTag::None, player != nullptr, "Player not found: {0}", left.PlayerId))
            OnPlayerLeft(player, NetworkErrorCode::PeerLeftRoom);
    } else if (SetRoomPropertyMessage ofRoom; DecodeVNetPacket(packet, ServerSetRoomProperty, ofRoom)) {
        Store(ofRoom);
        PropertyChanged.Raise();
    } else if (SetPlayerPropertyMessage ofPlayer;
               DecodeVNetPacket(packet, ServerSetPlayerProperty, ofPlayer)) {
        const auto player = FindVNetPlayer(ofPlayer.PlayerId);
        if (Log::CheckError(LogTag::None, player != nullptr, "No player found for id: {0}",
                            ofPlayer.PlayerId))
            player->Receive(ofPlayer);
    }
}

void NetworkRoomVNetClient::OnJoined(const ServerPlayerJoinedMessage& joined) {
    if (NumPlayers() >= RoomLimits::Players) return;
    const bool isLocal = joined.PlayerId == _localId && !LocalPlayer();
    AddPlayer(joined, isLocal);
    if (!isLocal || !LocalPlayer()) return;
    LocalPlayer()->SetJoinedRelay(true);
    EventJoined.Raise();
}

void NetworkRoomVNetClient::SetNativePropertyString(const NetworkProperty& property,
                                                    const std::string& text) {
    const SetRoomPropertyMessage message{property.Name, text};
    Store(message);
    Send(ServerMsgType::ClientSetRoomProperty, message);
}

}  // namespace Veskaran::VantleCommon
