#pragma once

#include <deque>
#include "common/weak/WeakEvent.h"
#include "net/service/RoomLink.h"

namespace Veskaran::VantleCommon {

// A game's side of the room service. An operation says only whether its request could be sent. The events are
// raised from Poll alone, after the tables have been brought up to date.
class RoomClient {
public:
    enum class Phase { Disconnected, Connecting, Connected };
    enum class Loss { Timeout, Closed };

    Common::WeakEvent<> Connected;
    Common::WeakEvent<Loss> ConnectFailed;
    Common::WeakEvent<Loss> ConnectionLost;
    Common::WeakEvent<> MovedRoom;
    Common::WeakEvent<> CreatedRoom;  // and then JoinedRoom
    Common::WeakEvent<> JoinedRoom;
    Common::WeakEvent<RoomEntry, RoomError> EnterFailed;
    Common::WeakEvent<> LeftRoom;
    Common::WeakEvent<ActorNumber> PlayerConnected;
    Common::WeakEvent<ActorNumber> PlayerDisconnected;  // before MasterSwitched
    Common::WeakEvent<ActorNumber> MasterSwitched;
    Common::WeakEvent<> RoomPropertiesChanged;
    Common::WeakEvent<ActorNumber, const PropertyChanges&> PlayerPropertiesChanged;
    Common::WeakEvent<const EventNotice&> EventReceived;

    bool Connect(std::unique_ptr<RoomLink> link, ConnectRequest request);
    // At once and without an event. The own properties are forgotten.
    void Disconnect();
    // Goes on in the same room without its server, and without the others who are in it.
    void MoveRoomTo(LocalRoomService& service);
    // Moves the present room like that once the line is lost, and raises MovedRoom.
    void MoveRoomOnceLost(LocalRoomService& service) { _refuge = &service; }
    bool MovesRoomOnceLost() const { return _refuge; }
    void Poll();
    void Flush();
    // Sleeps until something arrives, at most so long.
    void Wait(int milliseconds);

    bool Enter(EnterRequest request);
    // The room is gone here at once; LeftRoom follows.
    bool Leave();
    // Own writes show at once.
    bool ChangeRoom(RoomChange change);
    // Own properties stay with the client from room to room.
    bool SetOwnProperties(PropertyChanges changes);
    bool RaiseEvent(EventRequest request);
    // Tells the service this game's secret; see EventNotice::SecretCode.
    bool ShowSecret(const std::string& secret);

    Phase CurrentPhase() const { return _phase; }
    // Connected, and neither entering nor leaving a room.
    bool IsReady() const { return _phase == Phase::Connected && _unanswered == 0; }
    // Null outside a room.
    const RoomState* Room() const { return _room ? &*_room : nullptr; }
    ActorNumber LocalActor() const { return _actor; }
    int RoundTripMilliseconds() const { return _link ? _link->RoundTripMilliseconds() : 0; }
    // The seconds after which the silent service is given up; none while it is heard.
    std::optional<int> SecondsOfSilenceLeft() const {
        return _link ? _link->SecondsOfSilenceLeft() : std::nullopt;
    }
    std::string OwnAddress() const { return _link ? _link->OwnAddress() : std::string(); }

private:
    void TellSilence();
    bool Send(const RoomRequest& request);
    void Lose(Loss loss);
    void ForgetRoom();
    void Handle(ConnectedNotice& notice);
    void Handle(JoinedNotice& notice);
    void Handle(EnterFailedNotice& notice);
    void Handle(LeftNotice& notice);
    void Handle(RoomMember& newcomer);
    void Handle(MemberLeftNotice& notice);
    void Handle(RoomChangedNotice& notice);
    void Handle(MemberChangedNotice& notice);
    void Handle(EventNotice& notice);

    std::unique_ptr<RoomLink> _link;
    Phase _phase = Phase::Disconnected;
    ConnectRequest _introduction;
    int _unanswered = 0;
    bool _isServiceSilent = false;
    LocalRoomService* _refuge = nullptr;
    bool _hasMoved = false;
    PropertyTable _ownProperties;
    ActorNumber _actor = 0;
    std::optional<RoomState> _room;  // with the unconfirmed changes on top
    RoomState _confirmed;            // its options and properties as the service last told them
    std::deque<RoomChange> _unconfirmed;
};

}  // namespace Veskaran::VantleCommon
