#include "net/vnet/NetworkRoomVNetCommon.h"

#include "net/vnet/NetworkRoomVNetClient.h"

namespace Veskaran::VantleCommon {

void NetworkPlayerVNet::Receive(const SetPlayerPropertyMessage& property) {
    ApplyChanges(_customProperties, {{property.Key, property.Value}});
    OnNativePropertiesChanged();
    OnPropertyChanged();
}

// Only a client's room has a local player.
void NetworkPlayerVNet::SetNativePropertyString(const NetworkProperty& property, const std::string& text) {
    auto* room = dynamic_cast<NetworkRoomVNetClient*>(Room());
    if (!room) return;
    _customProperties[property.Name] = text;
    const SetPlayerPropertyMessage message{property.Name, text, uint64_t(Id())};
    room->Send(ServerMsgType::ClientSetPlayerProperty, message);
}

// A subscriber may leave the room.
void NetworkRoomVNetCommon::Update() {
    const auto self = shared_from_this();
    while (const std::optional<PacketHost::Event> event = _host ? _host->Poll() : std::nullopt)
        OnHostEvent(*event);
}

void NetworkRoomVNetCommon::Leave() {
    _host.reset();
    NetworkRoom::Leave();
}

std::shared_ptr<NetworkPlayerVNet> NetworkRoomVNetCommon::FindVNetPlayer(uint64_t id) const {
    return std::static_pointer_cast<NetworkPlayerVNet>(FindPlayerById(NetworkPlayerId(id)));
}

void NetworkRoomVNetCommon::AddPlayer(const ServerPlayerJoinedMessage& joined, bool isLocal) {
    const auto player = std::make_shared<NetworkPlayerVNet>(*this, NetworkPlayerId(joined.PlayerId));
    player->Connect(joined.PlayerName, isLocal);
    if (joined.IsMasterClient) ChangeMaster(player);
    OnPlayerJoined(player);
}

void NetworkRoomVNetCommon::Store(const SetRoomPropertyMessage& property) {
    ApplyChanges(_customProperties, {{property.Key, property.Value}});
    OnNativePropertiesChanged();
}

}  // namespace Veskaran::VantleCommon
