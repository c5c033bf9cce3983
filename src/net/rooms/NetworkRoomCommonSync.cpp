#include "net/rooms/NetworkRoomCommonSync.h"

#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

NetworkPlayerPtr NetworkRoomCommonSync::ResolvePlayer(NetworkPlayerId id) {
    if (const NetworkPlayerPtr known = FindPlayerById(id)) return known;
    const NetworkPlayerPtr player = CreatePlayer(id);
    if (_allPlayers.size() < MaxKnownPlayers) _allPlayers[id] = player;
    return player;
}

bool NetworkRoomCommonSync::IsOnPlatform(NetworkPlayerId id) const {
    return std::ranges::count(EnumeratePlatformPlayers(), id, &PlatformPlayer::Id) > 0;
}

void NetworkRoomCommonSync::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) {
    if (player->IsConnected() && IsOnPlatform(player->Id())) _kicked.insert(player->Id());
    NetworkRoom::OnPlayerLeft(std::move(player), error);
}

// Any subscriber may leave the room, so each step looks again.
void NetworkRoomCommonSync::SyncPlayers() {
    const auto self = shared_from_this();
    for (const NetworkPlayerPtr& player : Players())
        if (FindPlayerById(player->Id()) && !IsOnPlatform(player->Id()))
            OnPlayerLeft(player, NetworkErrorCode::PeerLeftRoom);
    for (const PlatformPlayer& member : EnumeratePlatformPlayers()) {
        if (!IsOnPlatform(member.Id) || _kicked.contains(member.Id)) continue;
        const NetworkPlayerPtr player = ResolvePlayer(member.Id);
        if (player->IsConnected()) continue;
        player->Connect(member.Name, member.IsLocal);
        OnPlayerJoined(player);
    }
    SyncMasterPlayer();
}

void NetworkRoomCommonSync::SyncMasterPlayer() {
    if (const NetworkPlayerPtr master = FindPlayerById(OwnerId())) ChangeMaster(master);
}

}  // namespace Veskaran::VantleCommon
