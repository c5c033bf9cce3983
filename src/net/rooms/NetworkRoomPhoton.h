#pragma once

#include "net/rooms/NetworkRoomCommonSync.h"
#include "net/service/RoomProtocol.h"

namespace Veskaran::VantleCommon {

class NetworkPlayerPhoton;
class RoomClient;

constexpr NetworkPlayerId IdOfActor(ActorNumber actor) { return NetworkPlayerId(uint64_t(int64_t(actor))); }
constexpr ActorNumber ActorOf(NetworkPlayerId id) { return ActorNumber(uint64_t(id)); }

// The room that the service's client is in. The client outlives it.
class NetworkRoomPhoton : public NetworkRoomCommonSync {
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

    void Leave() override;

private:
    friend class NetworkPlayerPhoton;

    std::vector<PlatformPlayer> EnumeratePlatformPlayers() const override;
    NetworkPlayerPtr CreatePlayer(NetworkPlayerId id) override;
    // Empty once the room has been left.
    const RoomState& State() const;
    void Change(RoomChange change);
    std::optional<std::string> GetNativePropertyString(const NetworkProperty& property) const override;
    void SetNativePropertyString(const NetworkProperty& property, const std::string& text) override;

    RoomClient* _client;
    std::string _name;
};

}  // namespace Veskaran::VantleCommon
