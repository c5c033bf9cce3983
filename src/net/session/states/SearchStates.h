#pragma once

#include "net/matchmaking/Matchmaking.h"
#include "net/session/states/MatchmakingState.h"

// The states that bring the local player into a room.
namespace Veskaran::QuorvelVantle {

// Leaves the present room, asks for another and waits until it is entered. A second back-end follows the
// first into it.
class AbstractJoinRoomState : public MatchmakingState {
public:
    using JoinAs = MultiplayerController::JoinAs;

    using MatchmakingState::Enter;
    // While the state is current, it begins again.
    void Enter(const std::string& roomName, JoinAs joinAs = JoinAs::Friend);
    void StateEnter() override;

protected:
    // Tells the controller's subscribers what becomes of the public search.
    virtual void Announce() {}
    virtual VantleCommon::Matchmaking* BackEnd() const { return Matchmaking(); }
    virtual VantleCommon::Matchmaking* SecondBackEnd() const { return MatchmakingSecondary(); }
    virtual bool JoinsAsPublic() const { return _joinAs == JoinAs::Unknown; }
    // A request gives false when it can't be made.
    virtual bool Request(VantleCommon::Matchmaking& backEnd) = 0;
    virtual bool RequestSecondary(VantleCommon::Matchmaking& backEnd, const std::string& roomName);
    virtual void Done() = 0;

    virtual void OnRequestRefused();
    virtual void OnCreatedRoom() {}
    virtual void OnJoinedRoom() {}
    virtual void OnJoinRoomFailed(NetworkErrorCode error);
    virtual void OnCreateRoomFailed(NetworkErrorCode error);
    // Whether the match can be played although the second back-end has failed.
    virtual bool IsSecondaryOptional() const { return false; }

    void Restart(float delay = 0);

    std::string _roomName;
    JoinAs _joinAs = JoinAs::Friend;

private:
    Vantle::Routine Search(float delay);
    Vantle::Routine FollowOnSecondBackEnd();
    void HearJoinFailure(NetworkErrorCode error);
    void HearCreateFailure(NetworkErrorCode error);
    void OnKicked(NetworkErrorCode) { OnJoinRoomFailed(NetworkErrorCode::RoomClosed); }
    void OnJoinRoomFailedSecondary(NetworkErrorCode error);
    void OnCreateRoomFailedSecondary(NetworkErrorCode error);

    int _attempt = 0;
    bool _isRequested = false;  // failures before that answer an earlier request
    bool _secondaryFailed = false;
};

// Creating.

class AbstractCreateRoomState : public AbstractJoinRoomState {
protected:
    // For a room that was given none.
    virtual std::string DrawName() const;
    std::string NameForRequest() const { return _roomName.empty() ? DrawName() : _roomName; }

    bool Request(VantleCommon::Matchmaking& backEnd) override;
    bool RequestSecondary(VantleCommon::Matchmaking& backEnd, const std::string& roomName) override;
    void OnRequestRefused() override { OnCreateRoomFailed(NetworkErrorCode::Failure); }
    bool IsSecondaryOptional() const override { return true; }
};

class CreatePrivateRoomState : public AbstractCreateRoomState {
public:
    // Whether friends meet by four digits, rather than by the platform's invitations.
    static bool UseRoomCodes();

protected:
    void Announce() override { Session::FindMatchCancel.Raise(FindMatchChange::EnterPrivate); }
    std::string DrawName() const override;
    void OnCreateRoomFailed(NetworkErrorCode error) override;
    void Done() override;
};

// Makes this process the room's server.
class CreateServerRoomState : public CreatePrivateRoomState {
protected:
    VantleCommon::Matchmaking* SecondBackEnd() const override { return nullptr; }
    bool Request(VantleCommon::Matchmaking& backEnd) override;
};

class CreateRandomRoomState : public AbstractCreateRoomState {
protected:
    void Announce() override { Multiplayer().FindMatchStart(); }
    void Done() override;
};

class CreateRankedRoomState : public AbstractCreateRoomState {
protected:
    void Announce() override { Multiplayer().FindMatchStart(); }
    void Done() override;
};

// Joining.

class JoinOrCreateRoomState : public AbstractJoinRoomState {
public:
    std::string OtherRoom;  // is entered in its place if it can be

protected:
    void Announce() override { Session::FindMatchCancel.Raise(FindMatchChange::EnterPrivate); }
    bool Request(VantleCommon::Matchmaking& backEnd) override;
    bool RequestSecondary(VantleCommon::Matchmaking& backEnd, const std::string& roomName) override;
    void OnCreatedRoom() override;
    void OnJoinRoomFailed(NetworkErrorCode error) override;
    void Done() override { Multiplayer().ChangeStateToInRoom(); }
};

// The room stays of its kind: a friend's code also leads into a party that has begun to search.
class JoinRoomState : public AbstractJoinRoomState {
public:
    // For a friend who may have left the room for one's own at the same moment, and then comes back.
    bool IsPatient = false;

protected:
    bool Request(VantleCommon::Matchmaking& backEnd) override;
    void Done() override { Multiplayer().ChangeStateToInRoom(); }
    void OnJoinRoomFailed(NetworkErrorCode error) override;
};

// Tries until the room exists.
class JoinRoomRetryState : public JoinRoomState {
public:
    static constexpr float RetryTimeout = 5;

protected:
    void OnJoinRoomFailed(NetworkErrorCode error) override;

private:
    static void TraceRooms(const std::vector<VantleCommon::NetworkRoom*>& rooms);
};

class JoinRoomInviteState : public AbstractJoinRoomState {
public:
    static constexpr float TimeoutSeconds = 10;

    void Enter(const std::string& roomId, VantleCommon::User* user, JoinAs joinAs);
    void StateEnter() override;

protected:
    void Announce() override { Session::FindMatchCancel.Raise(FindMatchChange::EnterPrivateInvite); }
    VantleCommon::Matchmaking* BackEnd() const override { return MatchmakingInvite(); }
    VantleCommon::Matchmaking* SecondBackEnd() const override;
    bool Request(VantleCommon::Matchmaking& backEnd) override;
    void Done() override { StartRoutine(WaitForMaster()); }

private:
    Vantle::Routine WaitForMaster();
    void OnRoomPropertiesChanged();
    void HandleCheckMatchmakingFailed(NetworkErrorCode error);

    VantleCommon::User* _user = nullptr;
};

// A public search. Where no room can be joined, it opens one.
class AbstractPublicJoinState : public AbstractJoinRoomState {
protected:
    void Announce() override { Multiplayer().FindMatchStart(); }
    bool JoinsAsPublic() const override { return true; }
    void OnRequestRefused() override { AbstractJoinRoomState::OnJoinRoomFailed(NetworkErrorCode::Failure); }
};

class JoinRandomRoomState : public AbstractPublicJoinState {
protected:
    virtual bool JoinRandomRoom(GameLobbyType lobbyType);
    bool Request(VantleCommon::Matchmaking&) override;
    void OnJoinRoomFailed(NetworkErrorCode) override { Multiplayer().CreateRandomRoom(); }
    bool IsSecondaryOptional() const override { return true; }
    void Done() override;
};

// Friends go over to others who search. It is entered with the name of their room.
class JoinPublicRoomState : public JoinRandomRoomState {
    bool Request(VantleCommon::Matchmaking& backEnd) override { return backEnd.JoinRoom(_roomName); }
    void OnRequestRefused() override { Multiplayer().SearchElsewhere(); }
    void OnJoinRoomFailed(NetworkErrorCode) override { Multiplayer().SearchElsewhere(); }
};

// Friends go back to their own room, where they search on.
class ReturnToFriendsState : public JoinOrCreateRoomState {
    void Announce() override { Multiplayer().FindMatchStart(); }
    void OnCreatedRoom() override {}
    void OnJoinRoomFailed(NetworkErrorCode) override { Multiplayer().SearchElsewhere(); }
    void Done() override;
};

// Entered with the id of a room that the ranked search has found.
class JoinRankedRoomState : public AbstractPublicJoinState {
protected:
    VantleCommon::Matchmaking* SecondBackEnd() const override { return nullptr; }
    bool Request(VantleCommon::Matchmaking& backEnd) override;
    void OnJoinRoomFailed(NetworkErrorCode) override { Multiplayer().CreateRankedRoom(); }
    void Done() override;
};

}  // namespace Veskaran::QuorvelVantle
