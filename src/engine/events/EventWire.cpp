#include "engine/events/EventWire.h"

#include <cstring>

#include "common/saving/Bson.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {
namespace {

// What travels of an event beside its parameters.
struct EventHeader {
    std::string Class;
    int Id = 0;
    int SyncId = 0;
    int SyncRandom = 0;
    PlayerId FromPlayer = PlayerId::Invalid;
    SAVED_RECORD(EventHeader)
};

SAVED_MEMBERS(EventHeader, Class, Id, SyncId, SyncRandom, FromPlayer)

// The parameters as members named by their positions.
Common::MemberList ParameterList(const std::vector<EventParameter>& parameters) {
    static const Common::MemberNames names("0, 1, 2, 3, 4, 5, 6, 7");
    Common::MemberList members;
    for (const EventParameter& parameter : parameters)
        members.Add(names[members.Count()], {parameter.Value.get(), *parameter.Type});
    return members;
}

const EventClass* FindEventClass(const std::string& name) {
    static const bool isCatalogueRegistered = (NetworkGameEvents::RegisterEventClasses(), true);
    return isCatalogueRegistered ? EventClass::Find(name) : nullptr;
}

}  // namespace

std::string EncodeEvent(const NetworkGameEvent& networkGameEvent) {
    const EventHeader header{networkGameEvent.Class().Name(), networkGameEvent.Id, networkGameEvent.SyncId,
                             networkGameEvent.SyncRandom, networkGameEvent.FromPlayer};
    return Common::ToBson(header) + Common::ToBson(ParameterList(networkGameEvent.Params));
}

NetworkGameEventPtr DecodeEvent(std::string_view bytes, Common::ObjectRegion& region, std::string& error) {
    EventHeader header;
    if (!Common::FromBson(bytes, header, region, error, Common::MissingMember::IsRefused)) return nullptr;
    const EventClass* eventClass = FindEventClass(header.Class);
    if (!eventClass || !IsMember(header.FromPlayer)) {
        error = "no event " + header.Class + " of " + NameOf(header.FromPlayer);
        return nullptr;
    }
    std::vector<EventParameter> parameters;
    for (const Common::ValueType* type : eventClass->ParameterTypes())
        parameters.push_back({type, type->Create()});

    int32_t headerLength;
    std::memcpy(&headerLength, bytes.data(), sizeof headerLength);
    if (!Common::FromBson(bytes.substr(size_t(headerLength)), ParameterList(parameters), region, error,
                          Common::MissingMember::IsRefused)) {
        error = header.Class + ": " + error;
        return nullptr;
    }
    auto networkGameEvent = std::make_shared<NetworkGameEvent>(*eventClass, std::move(parameters));
    networkGameEvent->Id = header.Id;
    networkGameEvent->SyncId = header.SyncId;
    networkGameEvent->SyncRandom = header.SyncRandom;
    networkGameEvent->FromPlayer = header.FromPlayer;
    return networkGameEvent;
}

}  // namespace Veskaran::QuorvelEngine
