#include "net/rooms/NetworkRoomPhoton.h"

#include "net/rooms/NetworkPlayer.h"
#include "net/service/RoomClient.h"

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
        return member ? Lookup(member->Properties, property) : std::nullopt;
    }
    void SetNativePropertyString(const NetworkProperty& property, const std::string& text) override {
        if (ServiceRoom()) ServiceRoom()->_client->SetOwnProperties({{property.Name, text}});
    }
};

NetworkRoomPhoton::NetworkRoomPhoton(RoomClient& client)
    : NetworkRoom(RoomTopology::PeerToPeer), _client(&client), _name(State().Name) {}

const RoomState& NetworkRoomPhoton::State() const {
    static const RoomState none;
    return _client && _client->Room() ? *_client->Room() : none;
}

void NetworkRoomPhoton::Change(RoomChange change) {
    if (_client) _client->ChangeRoom(std::move(change));
}

NetworkPlayerPtr NetworkRoomPhoton::ResolvePlayer(NetworkPlayerId id) {
    if (const NetworkPlayerPtr known = FindPlayerById(id)) return known;
    const auto player = std::make_shared<NetworkPlayerPhoton>(*this, id);
    if (_allPlayers.size() < MaxKnownPlayers) _allPlayers[id] = player;
    return player;
}

void NetworkRoomPhoton::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) {
    if (player->IsConnected() && State().Find(ActorOf(player->Id()))) _kicked.insert(ActorOf(player->Id()));
    NetworkRoom::OnPlayerLeft(std::move(player), error);
}

void NetworkRoomPhoton::Leave() {
    if (RoomClient* client = std::exchange(_client, nullptr)) client->Leave();
    NetworkRoom::Leave();
}

void NetworkRoomPhoton::SyncPlayers() {
    const auto self = shared_from_this();
    for (const NetworkPlayerPtr& player : Players())
        if (_client && !State().Find(ActorOf(player->Id())))
            OnPlayerLeft(player, NetworkErrorCode::PeerLeftRoom);
    // A copy, since a subscriber may leave the room.
    const std::vector<RoomMember> members = State().Members;
    for (const RoomMember& member : members) {
        if (!_client || _kicked.contains(member.Actor)) continue;
        const NetworkPlayerPtr player = ResolvePlayer(IdOfActor(member.Actor));
        if (player->IsConnected()) continue;
        player->Connect(member.Nickname, member.Actor == _client->LocalActor());
        OnPlayerJoined(player);
    }
    if (const NetworkPlayerPtr master = FindPlayerById(OwnerId())) ChangeMaster(master);
}

std::optional<std::string> NetworkRoomPhoton::GetNativePropertyString(const NetworkProperty& property) const {
    return Lookup(State().Properties, property);
}

void NetworkRoomPhoton::SetNativePropertyString(const NetworkProperty& property, const std::string& text) {
    Change({.Properties = {{property.Name, text}}});
}

}  // namespace Veskaran::VantleCommon
