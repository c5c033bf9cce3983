#include "net/rooms/NetworkRoomPhoton.h"

#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/PhotonPlayerExtensions.h"

namespace Veskaran::VantleCommon {

// A player whose properties lie with the service's member of the same number.
class NetworkPlayerPhoton : public NetworkPlayer {
public:
    using NetworkPlayer::NetworkPlayer;

    int SortOrder() const override { return IsOffline() ? 0 : ActorOf(Id()); }

private:
    const NetworkRoomPhoton* ServiceRoom() const { return static_cast<NetworkRoomPhoton*>(Room()); }

    std::optional<std::string> GetNativePropertyString(const NetworkProperty& property) const override {
        const RoomMember* member =
            ServiceRoom() && !IsOffline() ? ServiceRoom()->State().Find(ActorOf(Id())) : nullptr;
        return member ? PhotonPlayerExtensions::GetCustomPropertyObject(*member, property.Name)
                      : std::nullopt;
    }
    void SetNativePropertyString(const NetworkProperty& property, const std::string& text) override {
        if (ServiceRoom())
            PhotonPlayerExtensions::SetCustomPropertyObject(*ServiceRoom()->_client, property.Name, text);
    }
};

NetworkRoomPhoton::NetworkRoomPhoton(RoomClient& client) : _client(&client), _name(State().Name) {}

const RoomState& NetworkRoomPhoton::State() const {
    static const RoomState none;
    return _client && _client->Room() ? *_client->Room() : none;
}

void NetworkRoomPhoton::Change(RoomChange change) {
    if (_client) _client->ChangeRoom(std::move(change));
}

std::vector<NetworkRoomPhoton::PlatformPlayer> NetworkRoomPhoton::EnumeratePlatformPlayers() const {
    std::vector<PlatformPlayer> players;
    for (const RoomMember& member : State().Members)
        players.push_back({IdOfActor(member.Actor), member.Nickname, member.Actor == _client->LocalActor()});
    return players;
}

NetworkPlayerPtr NetworkRoomPhoton::CreatePlayer(NetworkPlayerId id) {
    return std::make_shared<NetworkPlayerPhoton>(*this, id);
}

void NetworkRoomPhoton::Leave() {
    if (RoomClient* client = std::exchange(_client, nullptr)) client->Leave();
    NetworkRoom::Leave();
}

std::optional<std::string> NetworkRoomPhoton::GetNativePropertyString(const NetworkProperty& property) const {
    return Lookup(State().Properties, property);
}

void NetworkRoomPhoton::SetNativePropertyString(const NetworkProperty& property, const std::string& text) {
    Change({.Properties = {{property.Name, text}}});
}

}  // namespace Veskaran::VantleCommon
