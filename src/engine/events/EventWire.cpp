#include "engine/events/EventWire.h"

#include "common/saving/Compact.h"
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

const EventClass* FindEventClass(const std::string& name) {
    static const bool isCatalogueRegistered = (NetworkGameEvents::RegisterEventClasses(), true);
    return isCatalogueRegistered ? EventClass::Find(name) : nullptr;
}

}  // namespace

std::string EncodeEvent(const NetworkGameEvent& networkGameEvent) {
    const EventHeader header{networkGameEvent.Class().Name(), networkGameEvent.Id, networkGameEvent.SyncId,
                             networkGameEvent.SyncRandom, networkGameEvent.FromPlayer};
    Common::CompactWriter writer;
    writer.Value(header);
    for (const EventParameter& parameter : networkGameEvent.Params)
        writer.Value({parameter.Value.get(), *parameter.Type});
    return writer.Take();
}

NetworkGameEventPtr DecodeEvent(std::string_view bytes, Common::ObjectRegion& region, std::string& error) {
    EventHeader header;
    Common::CompactReader reader(bytes, &region);
    if (!reader.Value(header)) {
        error = reader.Error();
        return nullptr;
    }
    const EventClass* eventClass = FindEventClass(header.Class);
    if (!eventClass || !IsMember(header.FromPlayer)) {
        error = "no event " + header.Class + " of " + NameOf(header.FromPlayer);
        return nullptr;
    }
    std::vector<EventParameter> parameters;
    for (const Common::ValueType* type : eventClass->ParameterTypes())
        parameters.push_back({type, type->Create()});

    for (const EventParameter& parameter : parameters) reader.Value({parameter.Value.get(), *parameter.Type});
    if (!reader.End()) {
        error = header.Class + ": " + reader.Error();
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
