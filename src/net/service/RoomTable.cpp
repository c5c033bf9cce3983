#include "net/service/RoomTable.h"

#include <algorithm>
#include "common/util/ListExtensions.h"

namespace Veskaran::VantleCommon {

namespace {

constexpr size_t BytesOfOneRequest = 64;

// A request's size, with what it costs to keep.
size_t FootprintOf(const std::string& request) { return request.size() + BytesOfOneRequest; }
double CostOf(const std::string& request) { return double(FootprintOf(request)) / BytesOfOneRequest; }

bool Has(const PropertyTable& table, const std::string& property) {
    return property.empty() || std::ranges::any_of(table, [&](const auto& entry) {
               const auto& [key, value] = entry;
               return property.size() == key.size() + 1 + value.size() && property.starts_with(key) &&
                      property[key.size()] == '=' && property.ends_with(value);
           });
}

}  // namespace

RoomTable::Settings RoomTable::Settings::WithoutLimits() {
    Settings settings;
    settings.RequestsPerSecond = settings.RequestBurst = settings.RequestsPerSecondOfAddress =
        settings.RequestBurstOfAddress = 1e9;
    return settings;
}

void RoomTable::Advance(double now) {
    constexpr double ShortestSeconds = 0.01;  // since each call looks at all clients
    const double seconds = now - _now;
    if (seconds < ShortestSeconds) return;
    _now = now;
    for (auto& [name, address] : _addresses)
        address.Allowance = std::min(address.Allowance + seconds * _settings.RequestsPerSecondOfAddress,
                                     _settings.RequestBurstOfAddress);
    std::vector<std::pair<double, ClientId>> waiting;
    for (auto& [id, client] : _clients) {
        client.Allowance =
            std::min(client.Allowance + seconds * _settings.RequestsPerSecond, _settings.RequestBurst);
        // A client who says little gets ahead of others, but never by more than a second's worth of requests.
        client.Turn = std::max(client.Turn, client.From->Turn - _settings.RequestsPerSecond);
        if (!client.MayBeHeard()) continue;
        // Long requests and entries cost more, so that players in a match don't wait for those of many
        // others.
        const double cost = CostOf(client.Waiting.front()) + (client.InRoom ? 0 : _settings.CostOfEntry);
        waiting.emplace_back(client.Turn + cost, id);
    }
    std::ranges::sort(waiting);
    for (const auto& [turn, id] : waiting)
        if (const auto found = _clients.find(id); found != _clients.end()) Hear(found->second);
}

void RoomTable::Add(ClientId id, const std::string& address) {
    if (_clients.contains(id)) return;
    Address& from = _addresses.try_emplace(address, Address{_settings.RequestBurstOfAddress}).first->second;
    ++from.ClientCount;
    _clients[id] = {.Id = id,
                    .From = &from,
                    .OutsideSince = _now,
                    .Allowance = _settings.RequestBurst,
                    .Turn = std::max(from.Turn, from.TurnOfNext)};
}

void RoomTable::Receive(ClientId id, std::string bytes) {
    const auto found = _clients.find(id);
    if (found == _clients.end()) return;
    Client& client = found->second;
    client.WaitingBytes += FootprintOf(bytes);
    _waitingBytes += FootprintOf(bytes);
    client.Waiting.push_back(std::move(bytes));
    if (client.WaitingBytes > _settings.WaitingBytes) return Drop(id);
    Hear(client);
    if (_waitingBytes > _settings.WaitingBytesOfAll)
        Drop(Heaviest([this](ClientId other) { return _clients.at(other).WaitingBytes; }));
}

void RoomTable::TakeOver(ClientId id, ActorNumber actor, RoomState state) {
    Client& client = _clients.at(id);
    client.IsIntroduced = true;
    client.Member = *state.Find(actor);
    Room& room = _rooms[client.KeyOf(state.Name)];
    client.InRoom = &room;
    room.Clients[actor] = id;
    room.LastActor = state.Members.back().Actor;
    for (const RoomMember& member : std::exchange(state.Members, {client.Member}))
        if (member.Actor != actor) Tell(client, MemberLeftNotice{member.Actor, actor});
    state.Master = actor;
    room.State = std::move(state);
}

// Answers as many of the client's requests as the allowances permit.
void RoomTable::Hear(Client& client) {
    if (!client.MayBeHeard()) return;
    client.From->Turn = std::max(client.From->Turn, client.Turn);
    while (client.MayBeHeard()) {
        const std::string bytes = std::move(client.Waiting.front());
        client.Waiting.pop_front();
        client.WaitingBytes -= FootprintOf(bytes);
        _waitingBytes -= FootprintOf(bytes);
        Pay(client, CostOf(bytes));
        if (!Answer(client, bytes)) return Drop(client.Id);
    }
}

bool RoomTable::Answer(Client& client, std::string_view bytes) {
    std::optional<RoomRequest> request = DecodeRequest(bytes);
    const auto handle = [&]<class T>(T& record) {
        if constexpr (std::is_same_v<T, ConnectRequest>) {
            return Introduce(client, record);
        } else {
            if (client.IsIntroduced) Handle(client, record);
            return client.IsIntroduced;
        }
    };
    return request && std::visit(handle, *request);
}

void RoomTable::Pay(Client& client, double cost) {
    client.Allowance -= cost;
    client.From->Allowance -= cost;
    client.Turn += cost;
}

void RoomTable::Remove(ClientId id) {
    const auto found = _clients.find(id);
    if (found == _clients.end()) return;
    Leave(found->second);
    ForgetSecret(found->second);
    _waitingBytes -= found->second.WaitingBytes;
    Address& from = *found->second.From;
    from.TurnOfNext = std::max(from.TurnOfNext, found->second.Turn);
    --from.ClientCount;
    _clients.erase(found);
}

void RoomTable::Drop(ClientId id) {
    Remove(id);
    _outlet.Close(id);
}

void RoomTable::DropStrangers() {
    std::vector<ClientId> strangers, accused;
    for (const auto& [id, client] : _clients)
        if (!client.InRoom && client.Waiting.empty() &&
            _now - client.OutsideSince >
                (client.IsIntroduced ? _settings.SecondsOutside : _settings.SecondsToIntroduce))
            strangers.push_back(id);
    for (const auto& [key, room] : _rooms)
        for (const auto& [actor, accusers] : room.Accusers)
            if (accusers.size() > 1 && accusers.size() == room.Clients.size() - 1) {
                accused.push_back(room.Clients.at(actor));
                break;
            }
    for (const ClientId id : strangers) Drop(id);
    for (const ClientId id : accused) PutOut(_clients.at(id));
    std::erase_if(_addresses, [this](const auto& entry) {
        return entry.second.ClientCount == 0 && entry.second.Allowance >= _settings.RequestBurstOfAddress;
    });
}

void RoomTable::TellSilence(const std::function<std::optional<int>(ClientId)>& secondsOfSilenceLeft) {
    for (auto& [id, client] : _clients) {
        const std::optional<int> left = secondsOfSilenceLeft(id);
        if (std::exchange(client.IsSilent, left.has_value()) != client.IsSilent) RaiseSilence(client, left);
    }
}

void RoomTable::TellWhyGone(ClientId id, bool isLineLost) {
    const auto found = _clients.find(id);
    if (found == _clients.end()) return;
    if (isLineLost)
        RaiseSilence(found->second, 0);
    else if (std::exchange(found->second.IsSilent, false))
        RaiseSilence(found->second, std::nullopt);
}

void RoomTable::RaiseSilence(const Client& client, std::optional<int> secondsLeft) {
    Raise(client,
          {.Code = EventNotice::SilenceCode, .Content = secondsLeft ? std::to_string(*secondsLeft) : ""});
}

std::optional<RoomTable::ClientId> RoomTable::FindClient(std::string_view nickname) const {
    for (const auto& [id, client] : _clients)
        if (client.Member.Nickname == nickname) return id;
    return std::nullopt;
}

RoomTable::ClientId RoomTable::Heaviest(const std::function<size_t(ClientId)>& bytesOf) const {
    std::map<const Address*, size_t> ofAddresses;
    for (const auto& [id, client] : _clients) ofAddresses[client.From] += bytesOf(id);
    const auto weight = [&](const auto& entry) {
        return std::pair(ofAddresses[entry.second.From], bytesOf(entry.first));
    };
    return std::ranges::max_element(_clients, {}, weight)->first;
}

bool RoomTable::Introduce(Client& client, ConnectRequest& request) {
    if (client.IsIntroduced) return false;
    if (!request.Login.empty() &&
        !(_settings.CheckLogin && _settings.CheckLogin(request.Login["username"], request.Login["token"])))
        return false;
    client.IsIntroduced = true;
    client.ApplicationId = std::move(request.ApplicationId);
    client.Version = std::move(request.Version);
    client.Member.Nickname = std::move(request.Nickname);
    ApplyChanges(client.Member.Properties, request.Properties);
    Tell(client, ConnectedNotice{});
    return true;
}

void RoomTable::Handle(Client& client, EnterRequest& request) {
    if (const std::optional<RoomError> error = TryEnter(client, request))
        Tell(client, EnterFailedNotice{request.Entry, *error, NameOf(*error)});
}

std::optional<RoomError> RoomTable::TryEnter(Client& client, const EnterRequest& request) {
    const bool mayCreate = request.Entry == RoomEntry::Create || request.Entry == RoomEntry::JoinOrCreate;
    if (client.InRoom || (mayCreate && request.Name.empty())) return RoomError::Refused;
    Pay(client, _settings.CostOfEntry);
    if (request.Entry == RoomEntry::JoinRandom) {
        Room* fullest = FindFullestRoom(client, request.Name);
        if (!fullest) return RoomError::NoRandomRoom;
        Join(client, *fullest);
        return std::nullopt;
    }
    if (const auto found = _rooms.find(client.KeyOf(request.Name)); found != _rooms.end()) {
        if (request.Entry == RoomEntry::Create) return RoomError::NameTaken;
        const std::optional<RoomError> obstacle = Obstacle(found->second);
        if (!obstacle) Join(client, found->second);
        return obstacle;
    }
    if (!mayCreate) return RoomError::RoomDoesNotExist;
    Room& room = _rooms[client.KeyOf(request.Name)];
    room.Number = ++_roomsMade;
    room.State.Name = request.Name;
    room.State.Options = request.Options;
    Join(client, room);
    return std::nullopt;
}

// Players who search go to the room with most people. Otherwise four of them could wait for ever, two here
// and two there. People are counted by their addresses, or a stranger with many connections would draw
// everybody to himself. Among equally full rooms, chance decides.
RoomTable::Room* RoomTable::FindFullestRoom(const Client& client, const std::string& property,
                                            size_t newcomers) {
    const auto isForsaken = [&](const Room& room) {
        return std::ranges::any_of(client.Forsaken, [&](const ForsakenRoom& forsaken) {
            return forsaken.Number == room.Number && forsaken.Until > _now;
        });
    };
    size_t most = 0;
    std::map<const Address*, Room*> fullest;  // by the master's address
    for (auto at = _rooms.lower_bound(client.KeyOf("")); at != _rooms.end(); ++at) {
        const auto& [applicationId, version, name] = at->first;
        if (applicationId != client.ApplicationId || version != client.Version) break;
        Room& room = at->second;
        const size_t people = PeopleIn(room);
        if (&room == client.InRoom || !room.State.Options.IsVisible || Obstacle(room, newcomers) ||
            !Has(room.State.Properties, property) || isForsaken(room) || people < most)
            continue;
        if (std::exchange(most, people) < people) fullest.clear();
        Room*& ofMaster = fullest[_clients.at(room.Clients.at(room.State.Master)).From];
        if (!ofMaster || room.Clients.size() > ofMaster->Clients.size()) ofMaster = &room;
    }
    return fullest.empty() ? nullptr
                           : std::next(fullest.begin(), _chance.Next(0, int(fullest.size())))->second;
}

size_t RoomTable::PeopleIn(const Room& room) const {
    std::set<const Address*> addresses;
    for (const auto& [actor, id] : room.Clients) addresses.insert(_clients.at(id).From);
    return addresses.size();
}

std::optional<RoomError> RoomTable::Obstacle(const Room& room, size_t newcomers) {
    if (!room.State.Options.IsOpen) return RoomError::RoomClosed;
    if (std::ssize(room.Clients) + std::ptrdiff_t(newcomers) > room.State.Options.MaxPlayers)
        return RoomError::RoomFull;
    return std::nullopt;
}

void RoomTable::Join(Client& client, Room& room) {
    const bool isCreated = room.Clients.empty();
    const ActorNumber actor = client.Member.Actor = ++room.LastActor;
    Broadcast(room, client.Member);
    client.InRoom = &room;
    room.Clients[actor] = client.Id;
    room.State.Members.push_back(client.Member);
    if (isCreated) room.State.Master = actor;
    Tell(client, JoinedNotice{isCreated, actor, room.State});
}

void RoomTable::Handle(Client& client, LeaveRequest&) {
    TellWhyGone(client.Id, false);
    Leave(client);
    Tell(client, LeftNotice{});
}

void RoomTable::Leave(Client& client) {
    Room* room = std::exchange(client.InRoom, nullptr);
    if (!room) return;
    client.OutsideSince = _now;
    const ActorNumber actor = client.Member.Actor;
    room->Clients.erase(actor);
    room->Accusers.erase(actor);
    room->Players.erase(actor);
    for (auto& [accused, accusers] : room->Accusers) accusers.erase(actor);
    if (room->Clients.empty()) {
        _rooms.erase(client.KeyOf(room->State.Name));
        return;
    }
    std::erase_if(room->State.Members, [&](const RoomMember& member) { return member.Actor == actor; });
    if (room->State.Master == actor) room->State.Master = room->Clients.begin()->first;
    Broadcast(*room, MemberLeftNotice{actor, room->State.Master});
    OpenAfterMatch(*room);
}

// Only the master can change the room. Anybody else who tries is told that nothing has changed.
void RoomTable::Handle(Client& client, RoomChange& change) {
    if (!client.InRoom) return;
    if (client.Member.Actor != client.InRoom->State.Master)
        return Tell(client, RoomChangedNotice{client.Member.Actor, {}});
    Room& room = *client.InRoom;
    room.IsToBeOpen = change.IsOpen.value_or(room.IsToBeOpen);
    if (IsInMatch(room)) change.IsOpen.reset();
    room.State.Apply(change);
    room.WasClosed |= !room.State.Options.IsOpen;
    Broadcast(room, RoomChangedNotice{client.Member.Actor, std::move(change)});
}

// Whether a match has begun, after which newcomers would have no seat. Its master isn't asked: he could keep
// the room open for a second connection of his own, whose vote would save him from being put out.
bool RoomTable::IsInMatch(const Room& room) {
    const size_t guests = room.Clients.size() - 1, sayingSo = room.Players.size();
    const bool mayBeLying = sayingSo == 1 && !room.WasClosed;
    return 2 * sayingSo > guests && !mayBeLying;
}

// Each member says once that the match has begun. The master may have opened the room again just before, so
// it is closed here.
void RoomTable::NoteMatch(const Client& client) {
    Room& room = *client.InRoom;
    room.Players.insert(client.Member.Actor);
    if (!room.State.Options.IsOpen || !IsInMatch(room)) return;
    const RoomChange closing{.IsOpen = false};
    room.WasClosed = true;
    room.State.Apply(closing);
    Broadcast(room, RoomChangedNotice{0, closing});
}

void RoomTable::OpenAfterMatch(Room& room) {
    if (!room.IsToBeOpen || room.State.Options.IsOpen || IsInMatch(room)) return;
    const RoomChange opening{.IsOpen = true};
    room.State.Apply(opening);
    Broadcast(room, RoomChangedNotice{0, opening});
}

void RoomTable::Handle(Client& client, OwnPropertiesRequest& request) {
    ApplyChanges(client.Member.Properties, request.Properties);
    if (!client.InRoom) return;
    *client.InRoom->State.Find(client.Member.Actor) = client.Member;
    Broadcast(*client.InRoom, MemberChangedNotice{client.Member.Actor, std::move(request.Properties)});
}

void RoomTable::Handle(Client& client, EventRequest& request) {
    if (request.Code == EventNotice::SecretCode) return Recognise(client, std::move(request.Content));
    if (!client.InRoom || request.Code == EventNotice::SilenceCode) return;
    if (request.Code == EventNotice::ExpelCode) return Expel(client, request.Actors);
    if (request.Code == EventNotice::ForsakeCode) return Forsake(client);
    if (request.Code == EventNotice::OtherRoomCode) return TellOfOtherRoom(client, request);
    if (request.Code == EventNotice::MatchCode) return NoteMatch(client);
    if (request.Code == EventNotice::OpenCode) request.Receivers = ReceiverGroup::Others;
    Raise(client, std::move(request));
}

void RoomTable::Raise(const Client& client, EventRequest request) {
    if (!client.InRoom) return;
    const auto isAddressed = [&](ActorNumber actor) {
        switch (request.Receivers) {
            case ReceiverGroup::Others: return actor != client.Member.Actor;
            case ReceiverGroup::All: return true;
            case ReceiverGroup::MasterClient: return actor == client.InRoom->State.Master;
            case ReceiverGroup::Actors: return Common::Contains(request.Actors, actor);
        }
        return false;
    };
    const auto notice = std::make_shared<const std::string>(
        EncodeNotice(EventNotice{client.Member.Actor, request.Code, std::move(request.Content)}));
    for (const auto& [actor, id] : client.InRoom->Clients)
        if (isAddressed(actor)) _outlet.Send(id, notice);
}

// Puts out members whom all others accuse, if there are at least two others. Before a match the master's word
// is enough. During a match it isn't, or he could put out whoever is about to win.
void RoomTable::Expel(const Client& client, const std::vector<ActorNumber>& actors) {
    Room& room = *client.InRoom;
    for (const ActorNumber actor : actors) {
        const auto found = room.Clients.find(actor);
        if (found == room.Clients.end() || found->second == client.Id) continue;
        std::set<ActorNumber>& accusers = room.Accusers[actor];
        accusers.insert(client.Member.Actor);
        const size_t others = room.Clients.size() - 1;
        const bool isMastersWish =
            client.Member.Actor == room.State.Master && !room.WasClosed && !room.Players.contains(actor);
        if (isMastersWish || (others > 1 && accusers.size() == others)) PutOut(_clients.at(found->second));
    }
}

// During a match the client is disconnected. Before it he may be an honest player whom strangers don't want,
// so he only has to leave the room, and can go on searching.
void RoomTable::PutOut(Client& client) {
    if (client.InRoom->Players.contains(client.Member.Actor)) return Drop(client.Id);
    Forsake(client);
    Tell(client, EventNotice{client.Member.Actor, EventNotice::ExpelCode, ""});
    Leave(client);
}

// A client with a known secret is a game that was started again. Its former connection ended without a word,
// and is dropped so that nobody waits for it.
void RoomTable::Recognise(Client& client, std::string secret) {
    if (secret.empty() || secret.size() > RoomLimits::NameBytes) return;
    ForgetSecret(client);
    client.Secret = std::move(secret);
    const auto [owner, isFirst] = _ownersOfSecrets.try_emplace(client.Secret, client.Id);
    if (!isFirst) Drop(std::exchange(owner->second, client.Id));
}

void RoomTable::Forsake(Client& client) const {
    constexpr size_t Most = 100;
    constexpr double FirstSeconds = 60;
    ForsakenRoom room{client.InRoom->Number, FirstSeconds};
    const auto former = std::ranges::find(client.Forsaken, room.Number, &ForsakenRoom::Number);
    if (former != client.Forsaken.end()) {
        room.Seconds = 2 * former->Seconds;
        client.Forsaken.erase(former);
    }
    room.Until = _now + room.Seconds;
    client.Forsaken.push_back(room);
    if (client.Forsaken.size() > Most) client.Forsaken.pop_front();
}

void RoomTable::TellOfOtherRoom(Client& client, const EventRequest& request) {
    Pay(client, _settings.CostOfEntry);
    const Room* room = FindFullestRoom(client, request.Content, 1 + request.Actors.size());
    if (room && room->Clients.size() > 1 && PeopleIn(*room) >= PeopleIn(*client.InRoom))
        Tell(client, EventNotice{client.Member.Actor, EventNotice::OtherRoomCode, room->State.Name});
}

void RoomTable::ForgetSecret(const Client& client) {
    const auto owner = _ownersOfSecrets.find(client.Secret);
    if (owner != _ownersOfSecrets.end() && owner->second == client.Id) _ownersOfSecrets.erase(owner);
}

void RoomTable::Tell(const Client& client, const RoomNotice& notice) {
    _outlet.Send(client.Id, std::make_shared<const std::string>(EncodeNotice(notice)));
}

void RoomTable::Broadcast(const Room& room, const RoomNotice& notice) {
    const auto bytes = std::make_shared<const std::string>(EncodeNotice(notice));
    for (const auto& [actor, id] : room.Clients) _outlet.Send(id, bytes);
}

}  // namespace Veskaran::VantleCommon
