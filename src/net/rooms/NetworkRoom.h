#pragma once

#include <functional>
#include "common/core/NetworkPlayerId.h"
#include "common/weak/WeakEvent.h"
#include "engine/core/CoreEnums.h"
#include "net/NetworkErrorCode.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "net/rooms/NetworkPropertyOwner.h"

namespace Veskaran::VantleCommon {

// The room that the local player is in, whatever carries it. Its tables are up to date before an event is
// raised. Only the master's changes stay. It is owned by shared pointers, since a subscriber may leave
// it.
class NetworkRoom : public NetworkPropertyOwner,
                    public Vantle::Trackable,
                    public std::enable_shared_from_this<NetworkRoom> {
public:
    INNER_ENUM(RoomMatchType, int, Private, Random, Ranked)
    INNER_ENUM(RoomTopology, int, None, ClientServer, PeerToPeer)
    using Keys = NetworkRoomProperties;
    static constexpr float ScaledRank = 1000;

    explicit NetworkRoom(RoomTopology topology) : _topology(topology) {}

    Common::WeakEvent<> PropertyChanged;
    Common::WeakEvent<NetworkPlayerPtr> PlayerPropertyChanged;
    Common::WeakEvent<> PlayerListChanged;
    Common::WeakEvent<NetworkPlayerPtr> PlayerJoined;
    Common::WeakEvent<NetworkPlayerPtr, NetworkErrorCode> PlayerLeft;
    Common::WeakEvent<NetworkPlayerPtr, NetworkPlayerPtr> MasterPlayerSwitched;  // old, new

    virtual std::string Id() const = 0;
    virtual std::string Name() const = 0;
    virtual int MaxPlayers() const = 0;
    virtual void SetMaxPlayers(int maxPlayers) = 0;
    virtual int NumPlayers() const = 0;
    virtual bool IsOpen() const = 0;
    virtual void SetOpen(bool isOpen) = 0;
    virtual bool IsVisible() const = 0;
    virtual void SetVisible(bool isVisible) = 0;
    virtual NetworkPlayerId OwnerId() const;
    bool IsOwner() const;
    RoomTopology Topology() const { return _topology; }
    bool IsPeerToPeer() const { return _topology == RoomTopology::PeerToPeer; }
    bool IsClientServer() const { return _topology == RoomTopology::ClientServer; }

    int HashedVersion() const { return GetProperty<int>(Keys::HashedVersion); }
    void SetHashedVersion(int version) { SetProperty(Keys::HashedVersion, version); }
    QuorvelEngine::GameLobbyType LobbyType() const {
        return GetProperty<QuorvelEngine::GameLobbyType>(Keys::LobbyType);
    }
    void SetLobbyType(QuorvelEngine::GameLobbyType type) { SetProperty(Keys::LobbyType, type); }
    RoomMatchType MatchType() const { return GetProperty<RoomMatchType>(Keys::MatchType); }
    void SetMatchType(RoomMatchType type) { SetProperty(Keys::MatchType, type); }
    int NumAIPlayers() const { return GetProperty<int>(Keys::NumAIPlayers); }
    void SetNumAIPlayers(int count) { SetProperty(Keys::NumAIPlayers, count); }
    float AverageRank() const { return GetRank(Keys::AverageRank); }
    void SetAverageRank(float rank) { SetRank(Keys::AverageRank, rank); }
    float MinimumRank() const { return GetRank(Keys::MinimumRank); }
    void SetMinimumRank(float rank) { SetRank(Keys::MinimumRank, rank); }
    float MaximumRank() const { return GetRank(Keys::MaximumRank); }
    void SetMaximumRank(float rank) { SetRank(Keys::MaximumRank, rank); }
    int RankTicker() const { return GetProperty<int>(Keys::RankTicker); }
    void SetRankTicker(int steps) { SetProperty(Keys::RankTicker, steps); }
    int RankOrder() const { return GetProperty<int>(Keys::RankOrder); }
    void SetRankOrder(int order) { SetProperty(Keys::RankOrder, order); }
    // Empty while there is none.
    std::string GameGuid() const;
    void SetGameGuid(const std::string& guid) { SetProperty(Keys::GameGuid, '"' + guid + '"'); }

    const NetworkPlayerPtr& LocalPlayer() const { return _localPlayer; }
    const NetworkPlayerPtr& MasterPlayer() const { return _masterPlayer; }
    // In the order of their joining.
    NetworkPlayerList AllPlayers() const { return _roomPlayers; }
    NetworkPlayerList Players() const;
    NetworkPlayerList JoinedRelayPlayers() const;
    NetworkPlayerList Peers() const;
    NetworkPlayerPtr FindPlayerById(NetworkPlayerId id) const;
    NetworkPlayerPtr FindPlayerByName(std::string_view name) const;
    // The player that a message names by this id, or null.
    virtual NetworkPlayerPtr ResolvePlayer(NetworkPlayerId id) { return FindPlayerById(id); }

    // For a room that has only been listed. False where its properties can't be asked for by themselves.
    virtual bool RequestProperties([[maybe_unused]] std::function<void()> onReceived) { return false; }

    virtual void Update() {}
    virtual void OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error);
    // The room isn't used again.
    virtual void Leave();

    std::string ToString() const { return Name() + ":" + Id(); }
    static std::string PropertiesAsString(const std::map<std::string, std::string>& table);
    std::string GetPlayerListString(const NetworkPlayerPtr& relayHost) const;

protected:
    virtual void OnPlayerJoined(NetworkPlayerPtr player);
    void ChangeMaster(NetworkPlayerPtr newMaster);

    // Also those that have only been named so far.
    std::map<NetworkPlayerId, NetworkPlayerPtr> _allPlayers;

private:
    float GetRank(const NetworkProperty& key) const { return float(GetProperty<int>(key)) / ScaledRank; }
    void SetRank(const NetworkProperty& key, float rank);
    void OnPlayerPropertyChanged(NetworkPlayerPtr player) { PlayerPropertyChanged.Raise(player); }

    RoomTopology _topology;
    NetworkPlayerList _roomPlayers;
    NetworkPlayerPtr _localPlayer;
    NetworkPlayerPtr _masterPlayer;
};

}  // namespace Veskaran::VantleCommon
