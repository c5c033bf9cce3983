#include "net/service/RoomProtocol.h"

#include <algorithm>
#include "common/saving/Compact.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(RoomOptions, MaxPlayers, IsOpen, IsVisible)
SAVED_MEMBERS(RoomMember, Actor, Nickname, Properties)
SAVED_MEMBERS(RoomChange, MaxPlayers, IsOpen, IsVisible, Properties)
SAVED_MEMBERS(RoomState, Name, Options, Master, Properties, Members)
SAVED_MEMBERS(ConnectRequest, ApplicationId, Version, Nickname, Properties, Login)
SAVED_MEMBERS(EnterRequest, Entry, Name, Options)
SAVED_MEMBERS(OwnPropertiesRequest, Properties)
SAVED_MEMBERS(EventRequest, Code, Receivers, Actors, Content)
SAVED_MEMBERS(JoinedNotice, IsCreated, Actor, Room)
SAVED_MEMBERS(EnterFailedNotice, Entry, Code, Message)
SAVED_MEMBERS(MemberLeftNotice, Actor, Master)
SAVED_MEMBERS(RoomChangedNotice, Writer, Change)
SAVED_MEMBERS(MemberChangedNotice, Actor, Properties)
SAVED_MEMBERS(EventNotice, Sender, Code, Content)

namespace {

// A packet is the number of its alternative and then that record.
template <class Packet>
std::string EncodePacket(const Packet& packet) {
    Common::CompactWriter writer;
    writer.Packed(uint32_t(packet.index()));
    std::visit(
        [&]<class T>(const T& record) {
            if constexpr (!std::is_empty_v<T>) writer.Value(record);
        },
        packet);
    return writer.Take();
}

template <class... Record>
bool DecodePacket(std::string_view bytes, std::variant<Record...>& packet) {
    static const std::variant<Record...> blanks[] = {Record{}...};
    Common::CompactReader reader(bytes);
    uint32_t index = 0;
    if (!reader.Packed(index) || index >= sizeof...(Record)) return false;
    packet = blanks[index];
    std::visit(
        [&]<class T>(T& record) {
            if constexpr (!std::is_empty_v<T>) reader.Value(record);
        },
        packet);
    return reader.End();
}

bool Fits(const std::string& name) { return name.size() <= RoomLimits::NameBytes; }
bool Fits(int maxPlayers) { return maxPlayers >= 1 && maxPlayers <= RoomLimits::Players; }
bool Fits(const PropertyChanges& changes) {
    return changes.size() <= RoomLimits::Properties && std::ranges::all_of(changes, [](const auto& change) {
               return Fits(change.first) &&
                      (!change.second || change.second->size() <= RoomLimits::ValueBytes);
           });
}
bool Fits(const ConnectRequest& request) {
    return Fits(request.ApplicationId) && Fits(request.Version) && Fits(request.Nickname) &&
           Fits(request.Properties);
}
bool Fits(const EnterRequest& request) { return Fits(request.Name) && Fits(request.Options.MaxPlayers); }
bool Fits(const LeaveRequest&) { return true; }
bool Fits(const RoomChange& change) { return Fits(change.MaxPlayers.value_or(1)) && Fits(change.Properties); }
bool Fits(const OwnPropertiesRequest& request) { return Fits(request.Properties); }
bool Fits(const EventRequest& request) { return request.Actors.size() <= size_t(RoomLimits::Players); }

}  // namespace

const RoomMember* RoomState::Find(ActorNumber actor) const {
    const auto found = std::ranges::find(Members, actor, &RoomMember::Actor);
    return found == Members.end() ? nullptr : &*found;
}

RoomMember* RoomState::Find(ActorNumber actor) {
    return const_cast<RoomMember*>(std::as_const(*this).Find(actor));
}

void RoomState::Apply(const RoomChange& change) {
    Options = {change.MaxPlayers.value_or(Options.MaxPlayers), change.IsOpen.value_or(Options.IsOpen),
               change.IsVisible.value_or(Options.IsVisible)};
    ApplyChanges(Properties, change.Properties);
}

void ApplyChanges(PropertyTable& table, const PropertyChanges& changes) {
    size_t bytes = 0;
    for (const auto& [key, value] : table) bytes += key.size() + value.size();
    for (const auto& [key, value] : changes) {
        const auto known = table.find(key);
        const bool isNew = known == table.end();
        const size_t before = isNew ? 0 : key.size() + known->second.size();
        const size_t after = value ? key.size() + value->size() : 0;
        const bool isFull = (isNew && table.size() >= RoomLimits::Properties) ||
                            (after > before && bytes - before + after > RoomLimits::TableBytes);
        if (value && isFull) continue;
        if (value)
            table[key] = *value;
        else
            table.erase(key);
        bytes = bytes - before + after;
    }
}

std::string EncodeRequest(const RoomRequest& request) { return EncodePacket(request); }
std::string EncodeNotice(const RoomNotice& notice) { return EncodePacket(notice); }

std::optional<RoomRequest> DecodeRequest(std::string_view bytes) {
    RoomRequest request;
    if (bytes.size() > RoomLimits::RequestBytes || !DecodePacket(bytes, request) || !IsWithinLimits(request))
        return std::nullopt;
    return request;
}

std::optional<RoomNotice> DecodeNotice(std::string_view bytes) {
    RoomNotice notice;
    if (!DecodePacket(bytes, notice)) return std::nullopt;
    return notice;
}

bool IsWithinLimits(const RoomRequest& request) {
    return std::visit([](const auto& record) { return Fits(record); }, request);
}

}  // namespace Veskaran::VantleCommon
