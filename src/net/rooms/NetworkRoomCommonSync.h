#pragma once

#include <set>
#include "net/rooms/NetworkRoom.h"

namespace Veskaran::VantleCommon {

// A room of a service that tells only who is in it now.
class NetworkRoomCommonSync : public NetworkRoom {
public:
    NetworkRoomCommonSync() : NetworkRoom(RoomTopology::PeerToPeer) {}

    // An id that isn't in the room gets a stand-in that stays offline.
    NetworkPlayerPtr ResolvePlayer(NetworkPlayerId id) override;
    void OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) override;
    // Brings the players into line with the service's: departures, then arrivals, then the master.
    void SyncPlayers();

protected:
    struct PlatformPlayer {
        NetworkPlayerId Id;
        std::string Name;
        bool IsLocal = false;
    };

    // None once the room has been left.
    virtual std::vector<PlatformPlayer> EnumeratePlatformPlayers() const = 0;
    virtual NetworkPlayerPtr CreatePlayer(NetworkPlayerId id) = 0;

private:
    static constexpr size_t MaxKnownPlayers = 64;

    bool IsOnPlatform(NetworkPlayerId id) const;
    void SyncMasterPlayer();

    // Players who were kicked. They stay on the service for a while, and mustn't join again.
    std::set<NetworkPlayerId> _kicked;
};

}  // namespace Veskaran::VantleCommon
