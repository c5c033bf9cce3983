#pragma once

#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/service/PacketHost.h"
#include "net/service/RoomProtocol.h"
#include "net/vnet/VNetMessages.h"

namespace Veskaran::VantleCommon {

// A player of a client/server room, with its own copy of its properties.
class NetworkPlayerVNet : public NetworkPlayer {
public:
    using NetworkPlayer::NetworkPlayer;

    int SortOrder() const override { return GetHashCode(Id()); }
    const PropertyTable& CustomProperties() const { return _customProperties; }
    // Takes over a property that has come over the network.
    void Receive(const SetPlayerPropertyMessage& property);

private:
    std::optional<std::string> GetNativePropertyString(const NetworkProperty& property) const override {
        return Lookup(_customProperties, property);
    }
    void SetNativePropertyString(const NetworkProperty& property, const std::string& text) override;

    PropertyTable _customProperties;
};

// The part of a client/server room that both sides keep. The server decides on members and properties.
class NetworkRoomVNetCommon : public NetworkRoom {
public:
    explicit NetworkRoomVNetCommon(std::string id)
        : NetworkRoom(RoomTopology::ClientServer), _data{std::move(id)} {}

    // The game's own packets; on the server, the sender has been checked.
    Common::WeakEvent<const VNetCustomMessage&> CustomMessageReceived;

    std::string Id() const override { return _data.Id; }
    std::string Name() const override { return GetProperty<std::string>(Keys::RoomName); }
    void SetName(const std::string& name) { SetProperty(Keys::RoomName, name); }
    int MaxPlayers() const override { return _data.MaxPlayers; }
    void SetMaxPlayers(int) override {}
    int NumPlayers() const override { return int(AllPlayers().size()); }
    bool IsOpen() const override { return GetProperty<bool>(Keys::IsOpen); }
    void SetOpen(bool isOpen) override { SetProperty(Keys::IsOpen, isOpen); }
    bool IsVisible() const override { return GetProperty<bool>(Keys::IsVisible); }
    void SetVisible(bool isVisible) override { SetProperty(Keys::IsVisible, isVisible); }

    void Update() final;
    void Leave() final;

protected:
    virtual void OnHostEvent(const PacketHost::Event& event) = 0;
    std::shared_ptr<NetworkPlayerVNet> FindVNetPlayer(uint64_t id) const;
    void AddPlayer(const ServerPlayerJoinedMessage& joined, bool isLocal);
    void Store(const SetRoomPropertyMessage& property);

    std::unique_ptr<PacketHost> _host;
    NetworkRoomVNetData _data;
    PropertyTable _customProperties;

private:
    std::optional<std::string> GetNativePropertyString(const NetworkProperty& property) const override {
        return Lookup(_customProperties, property);
    }
};

}  // namespace Veskaran::VantleCommon
