#pragma once

#include "net/matchmaking/Matchmaking.h"
#include "net/messages/NetworkMessage.h"
#include "net/rooms/NetworkPropertyCollection.h"

namespace Veskaran::VantleCommon {

// The common part of all back-ends, whatever their service: entering and leaving the room, its events, kicks
// and the average rank.
class MatchmakingCommon : public Matchmaking {
public:
    struct NetworkMessages {
        struct KickPlayer : NetworkMessageOf<KickPlayer, NetworkPlayerPtr, NetworkErrorCode> {};
    };

    bool Initialize() override;
    void RegisterConsoleCommands() override;
    void Disconnect() override { LeaveRoom(); }
    void DisconnectWithError(NetworkErrorCode error, const std::string& message) override;
    // Raises LeftRoom if the room had been entered.
    void LeaveRoom() override;
    void KickPlayer(const NetworkPlayerPtr& player, NetworkErrorCode reason) override;
    void PutOut(const NetworkPlayerPtr& player, NetworkErrorCode reason) override {
        PutOut(player, reason, true);
    }
    void KeepRoomClosed() override;
    std::string GetNetworkInfoString() const override;

    // Among the players' keys, then among the room's; null for an unknown one.
    const NetworkProperty* LookupNetworkProperty(std::string_view key) const;
    int NumConnectedPeers() const { return int(Peers().size()); }
    NetworkPlayerList GetPeersNotLost() const;
    // The peers who were lost less than so many seconds ago.
    NetworkPlayerList GetPeersRecentlyLost(float timeThreshold) const;
    // A peer that has timed out is only reported. After any other failure this device gives up the session.
    void OnPeerConnectionFailSoft(NetworkPlayerId peerId, NetworkErrorCode error);

protected:
    virtual NetworkPropertyCollection CreatePlayerProperties() const { return NetworkPlayerProperties(); }
    virtual NetworkPropertyCollection CreateRoomProperties() const { return NetworkRoomProperties(); }

    void OnWake() override;
    void OnUpdate() override;
    void OnDestroy() override;

    void SetRoom(std::shared_ptr<NetworkRoom> room);
    void OnCreatedRoom();
    void OnEnteringRoom();
    // Tells the player that the connection is lost, and gives up the room.
    void LoseConnection(NetworkErrorCode error, std::string_view textKey = "MP_ERROR_DISCONNECTED");
    void OnPeerConnectionFail(NetworkPlayerId peerId, NetworkErrorCode error);
    void OnRoomPropertiesChanged() { RoomPropertiesChanged.Raise(); }
    void OnPlayerPropertiesChanged(NetworkPlayerPtr player) { PlayerPropertiesChanged.Raise(player); }

private:
    // In seconds. The last is how long the own count of passed turns may lag behind another's.
    static constexpr float KickDelay = 2, PatienceWithKicked = 3, PatienceWithCount = 30;

    void OnPlayerListChanged() { PlayerListChanged.Raise(); }
    void OnMasterPlayerSwitched(NetworkPlayerPtr oldMaster, NetworkPlayerPtr newMaster) {
        MasterPlayerSwitched.Raise(oldMaster, newMaster);
    }
    void OnPlayerJoined(NetworkPlayerPtr player);
    void OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error);
    void OnKickPlayer(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& player,
                      NetworkErrorCode reason);
    void PutOut(const NetworkPlayerPtr& player, NetworkErrorCode reason, bool isOwnWish);
    void PutOutWhoIsAway();
    // Asks the service to put the player out, at the same point for all. False where it can't.
    virtual bool Expel(const NetworkPlayerPtr&) { return false; }
    void RefreshAverageRank();
    void TimeOutPlayer(const std::string& name);

    NetworkPropertyCollection _playerProperties, _roomProperties;
    struct Kick {
        NetworkErrorCode Reason;
        bool IsOwnWish;     // or else only the master's
        bool IsDue = true;  // until it has been carried out, which the others may not have agreed to
    };
    std::map<NetworkPlayerPtr, Kick> _kicked;          // those who are still to leave
    std::map<NetworkPlayerPtr, double> _reportedAway;  // until when the report stands
    bool _isInMatch = false;
    bool _hasConsoleCommands = false;
};

}  // namespace Veskaran::VantleCommon
