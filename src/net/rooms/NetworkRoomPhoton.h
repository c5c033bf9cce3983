#pragma once

#include <set>
#include "net/rooms/NetworkRoom.h"
#include "net/service/RoomProtocol.h"

namespace Veskaran::VantleCommon {

class RoomClient;

constexpr NetworkPlayerId IdOfActor(ActorNumber actor) { return NetworkPlayerId(uint64_t(int64_t(actor))); }
constexpr ActorNumber ActorOf(NetworkPlayerId id) { return ActorNumber(uint64_t(id)); }

// The room that the service's client is in. The client outlives it.
class NetworkRoomPhoton : public NetworkRoom {
public:
    explicit NetworkRoomPhoton(RoomClient& client);

    std::string Id() const override { return _name; }
    std::string Name() const override { return _name; }
    int MaxPlayers() const override { return State().Options.MaxPlayers; }
    void SetMaxPlayers(int maxPlayers) override { Change({.MaxPlayers = maxPlayers}); }
    int NumPlayers() const override { return int(State().Members.size()); }
    bool IsOpen() const override { return State().Options.IsOpen; }
    void SetOpen(bool isOpen) override { Change({.IsOpen = isOpen}); }
    bool IsVisible() const override { return State().Options.IsVisible; }
    void SetVisible(bool isVisible) override { Change({.IsVisible = isVisible}); }
    NetworkPlayerId OwnerId() const override { return IdOfActor(State().Master); }

    // An id that isn't in the room gets a stand-in that stays offline.
    NetworkPlayerPtr ResolvePlayer(NetworkPlayerId id) override;
    void OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) override;
    void Leave() override;
    // Brings the players into line with the service's members: departures, then arrivals, then the master.
    void SyncPlayers();

private:
    friend class NetworkPlayerPhoton;

    static constexpr size_t MaxKnownPlayers = 64;

    // Empty once the room has been left.
    const RoomState& State() const;
    void Change(RoomChange change);
    std::optional<std::string> GetNativePropertyString(const NetworkProperty& property) const override;
    void SetNativePropertyString(const NetworkProperty& property, const std::string& text) override;

    RoomClient* _client;
    std::string _name;
    // Who has been kicked stays on the service for a while, and mustn't join again.
    std::set<ActorNumber> _kicked;
};

}  // namespace Veskaran::VantleCommon
