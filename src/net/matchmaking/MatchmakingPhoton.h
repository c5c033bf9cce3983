#pragma once

#include "net/matchmaking/MatchmakingCommon.h"
#include "net/service/RoomClient.h"

namespace Veskaran::VantleCommon {

class NetworkRoomPhoton;

// The back-end on the room service: that of a server, or without an address one inside this process.
class MatchmakingPhoton : public MatchmakingCommon {
public:
    static constexpr const char* ApplicationId = "Quorvel";
    // The application's id with a digest of the records that the rules use: whoever has changed his content
    // would play another match than his friends.
    static std::string ApplicationIdWithContent();

    // "username" and "token" for a server that asks for them. They travel unencrypted and serve one
    // connection.
    PropertyTable Login;

    bool IsLocalOnly() const override { return Server().empty(); }
    LocalRoomService& LocalService() { return _localService; }
    std::optional<int> SecondsOfSilenceLeft() const override { return _client.SecondsOfSilenceLeft(); }
    // For a program without frames of its own: sleeps until something arrives, at most so long.
    void Wait(int milliseconds) { _client.Wait(milliseconds); }

    bool IsConnected() const override { return _client.CurrentPhase() == RoomClient::Phase::Connected; }
    bool Connect(const std::string& versionId, const std::string& playerName) override;
    void Disconnect() override;
    Vantle::Routine PrepareForConnect() override;
    // Also ends when the connection is lost.
    Vantle::Routine PrepareForRoom() override;
    bool JoinRoom(const std::string& roomName) override;
    bool JoinRandomRoom(GameLobbyType lobbyType) override;
    void FindOtherRoom(GameLobbyType lobbyType, const NetworkPlayerList& companions) override;
    bool JoinOrCreateRoom(const std::string& roomName, GameLobbyType lobbyType, int maxPlayers,
                          bool isVisible) override;
    bool CreateRoom(const std::string& roomName, GameLobbyType lobbyType, int maxPlayers, bool isVisible,
                    bool isOpen) override;
    void LeaveRoom() override;
    void ForsakeRoom() override;
    void KeepRoomClosed() override;
    void ReportEnd(const std::string& secret) override { StartRoutine(Report(secret)); }
    void GoOnAlone() override { _client.MoveRoomTo(_localService); }
    void GoOnAloneOnceLost() override { _client.MoveRoomOnceLost(_localService); }
    bool GoesOnAloneOnceLost() const override { return _client.MovesRoomOnceLost(); }
    std::string GetNetworkInfoString() const override;

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    const std::string& Server() const { return ServerAddress.empty() ? FriendsAddress : ServerAddress; }
    void OnLateUpdate() override { _client.Flush(); }
    bool Enter(EnterRequest request);
    // Null when a subscriber has left it.
    NetworkRoomPhoton* SyncRoom();
    Vantle::Routine Report(std::string endedSecret) const;
    void OnServiceConnected();
    void OnConnectFailed(RoomClient::Loss loss);
    void OnConnectionLost(RoomClient::Loss loss);
    void OnMovedRoom();
    void OnServiceCreatedRoom();
    void OnServiceJoinedRoom();
    void OnEnterFailed(RoomEntry entry, RoomError code);
    void OnMembersChanged(ActorNumber);
    void OnMemberLeft(ActorNumber actor);
    bool Expel(const NetworkPlayerPtr& player) override;
    void OnServiceRoomChanged();
    void OnServiceEvent(const EventNotice& notice);
    void OnMemberChanged(ActorNumber actor, const PropertyChanges& changes);

    LocalRoomService _localService;
    RoomClient _client;
    std::string _serverOfSecret;
    int _version = 0;
    GameLobbyType _lobbyType = GameLobbyType::Public;
    bool _isEnteringLobby = false;
};

}  // namespace Veskaran::VantleCommon
