#include "net/service/RoomClient.h"

namespace Veskaran::VantleCommon {

bool RoomClient::Connect(std::unique_ptr<RoomLink> link, ConnectRequest request) {
    if (!link || _phase != Phase::Disconnected || !IsWithinLimits(request)) return false;
    _link = std::move(link);
    _hasMoved = false;
    _phase = Phase::Connecting;
    ApplyChanges(_ownProperties, request.Properties);
    _introduction = std::move(request);
    return true;
}

void RoomClient::Disconnect() {
    _link.reset();
    _phase = Phase::Disconnected;
    _introduction = {};
    _unanswered = 0;
    _ownProperties.clear();
    ForgetRoom();
}

void RoomClient::MoveRoomTo(LocalRoomService& service) {
    if (!_room || std::exchange(_hasMoved, true)) return;
    _link = service.TakeOver(_actor, *_room);
    _confirmed = *_room;
    _unconfirmed.clear();
}

// A subscriber may disconnect, so the link is looked at anew each time. However much the service says, the
// game gets its turn, so that the player can leave.
void RoomClient::Poll() {
    using Kind = RoomLink::Event::Kind;
    constexpr int MostAtOnce = 1000;
    for (int count = 0; count < MostAtOnce; ++count) {
        const std::optional<RoomLink::Event> event = _link ? _link->Poll() : std::nullopt;
        if (!event) break;
        if (event->Type == Kind::Connected)
            _link->Send(EncodeRequest(std::exchange(_introduction, {})));
        else if (event->Type != Kind::Packet)
            Lose(event->Type == Kind::TimedOut ? Loss::Timeout : Loss::Closed);
        else if (std::optional<RoomNotice> notice = DecodeNotice(event->Bytes))
            std::visit([this](auto& record) { Handle(record); }, *notice);
        else
            Lose(Loss::Closed);
    }
    TellSilence();
}

// While the service itself doesn't answer, nobody is heard.
void RoomClient::TellSilence() {
    const std::optional<int> left = _room ? SecondsOfSilenceLeft() : std::nullopt;
    const bool isSilent = left.has_value();
    if (std::exchange(_isServiceSilent, isSilent) == isSilent || !_room) return;
    for (const RoomMember& member : std::vector(_room->Members))
        if (member.Actor != _actor)
            EventReceived.Raise({member.Actor, EventNotice::SilenceCode, left ? std::to_string(*left) : ""});
}

void RoomClient::Flush() {
    if (_link) _link->Flush();
}

void RoomClient::Wait(int milliseconds) {
    if (_link) _link->Wait(milliseconds);
}

bool RoomClient::Enter(EnterRequest request) {
    if (_room || !Send(std::move(request))) return false;
    ++_unanswered;
    return true;
}

bool RoomClient::Leave() {
    if (!_room || !Send(LeaveRequest{})) return false;
    ++_unanswered;
    ForgetRoom();
    return true;
}

bool RoomClient::ChangeRoom(RoomChange change) {
    if (!_room || !Send(change)) return false;
    _room->Apply(change);
    _unconfirmed.push_back(std::move(change));
    return true;
}

bool RoomClient::SetOwnProperties(PropertyChanges changes) {
    if (!Send(OwnPropertiesRequest{changes})) return false;
    ApplyChanges(_ownProperties, changes);
    if (_room) _room->Find(_actor)->Properties = _ownProperties;
    return true;
}

bool RoomClient::RaiseEvent(EventRequest request) { return _room && Send(std::move(request)); }

bool RoomClient::ShowSecret(const std::string& secret) {
    return Send(EventRequest{EventNotice::SecretCode, ReceiverGroup::Actors, {}, secret});
}

// A request for which the service would drop this client isn't sent.
bool RoomClient::Send(const RoomRequest& request) {
    if (_phase != Phase::Connected || !IsWithinLimits(request)) return false;
    const std::string bytes = EncodeRequest(request);
    return bytes.size() <= RoomLimits::RequestBytes && _link->Send(bytes);
}

void RoomClient::Lose(Loss loss) {
    if (_room && _refuge && !_hasMoved) {
        MoveRoomTo(*_refuge);
        return MovedRoom.Raise();
    }
    const bool wasConnected = _phase == Phase::Connected;
    Disconnect();
    (wasConnected ? ConnectionLost : ConnectFailed).Raise(loss);
}

void RoomClient::ForgetRoom() {
    _refuge = nullptr;
    _room.reset();
    _actor = 0;
    _unconfirmed.clear();
}

void RoomClient::Handle(ConnectedNotice&) {
    if (std::exchange(_phase, Phase::Connected) == Phase::Connecting) Connected.Raise();
}

void RoomClient::Handle(JoinedNotice& notice) {
    RoomMember* self = notice.Room.Find(notice.Actor);
    if (!self || _room || notice.Room.Members.size() > RoomLimits::Players) return Lose(Loss::Closed);
    --_unanswered;
    self->Properties = _ownProperties;
    _actor = notice.Actor;
    _room = _confirmed = std::move(notice.Room);
    if (notice.IsCreated) CreatedRoom.Raise();
    if (_room) JoinedRoom.Raise();
}

void RoomClient::Handle(EnterFailedNotice& notice) {
    --_unanswered;
    EnterFailed.Raise(notice.Entry, notice.Code);
}

void RoomClient::Handle(LeftNotice&) {
    --_unanswered;
    LeftRoom.Raise();
}

void RoomClient::Handle(RoomMember& newcomer) {
    if (!_room || _room->Find(newcomer.Actor)) return;
    if (_room->Members.size() == RoomLimits::Players) return Lose(Loss::Closed);
    _room->Members.push_back(newcomer);
    PlayerConnected.Raise(newcomer.Actor);
}

void RoomClient::Handle(MemberLeftNotice& notice) {
    if (!_room || notice.Actor == _actor) return;
    std::erase_if(_room->Members, [&](const RoomMember& member) { return member.Actor == notice.Actor; });
    const bool isSwitched = std::exchange(_room->Master, notice.Master) != notice.Master;
    PlayerDisconnected.Raise(notice.Actor);
    if (isSwitched && _room) MasterSwitched.Raise(notice.Master);
}

void RoomClient::Handle(RoomChangedNotice& notice) {
    if (!_room) return;
    _confirmed.Apply(notice.Change);
    if (notice.Writer == _actor && !_unconfirmed.empty()) _unconfirmed.pop_front();
    _room->Options = _confirmed.Options;
    _room->Properties = _confirmed.Properties;
    for (const RoomChange& change : _unconfirmed) _room->Apply(change);
    RoomPropertiesChanged.Raise();
}

// Nobody else writes the own properties, so here they are never behind.
void RoomClient::Handle(MemberChangedNotice& notice) {
    RoomMember* member = _room ? _room->Find(notice.Actor) : nullptr;
    if (!member) return;
    if (notice.Actor != _actor) ApplyChanges(member->Properties, notice.Properties);
    PlayerPropertiesChanged.Raise(notice.Actor, notice.Properties);
}

void RoomClient::Handle(EventNotice& notice) {
    if (_room) EventReceived.Raise(notice);
}

}  // namespace Veskaran::VantleCommon
