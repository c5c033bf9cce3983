#include "engine/events/EventWire.h"

#include <algorithm>
#include "common/saving/Compact.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::WireType;

constexpr std::string_view EventScope = "Veskaran::QuorvelEngine::NetworkGameEvents::";

// The fields whose names come before "Params". The receiver keeps only the first two.
struct EventHead {
    PlayerId FromPlayer = PlayerId::Invalid;
    int Id = 0;
    bool IsComplete = false, IsProcessing = false, IsSyncAssert = false, IsSyncParams = false,
         IsSyncRecover = false;
    float LocalTimestamp = 0;
    SAVED_RECORD(EventHead)
};

SAVED_MEMBERS(EventHead, FromPlayer, Id, IsComplete, IsProcessing, IsSyncAssert, IsSyncParams, IsSyncRecover,
              LocalTimestamp)

std::string WireNameOf(const EventClass& eventClass) { return std::string(EventScope) + eventClass.Name(); }

// Sums with an absurd place would overflow.
bool HasSanePlaces(Common::MemberValue value) {
    constexpr int Farthest = 10'000;
    const Common::ValueType& type = *value.Type;
    if (&type == &Common::TypeOf<Pos>()) {
        const Pos place = *static_cast<const Pos*>(value.Address);
        return std::clamp(place.x, -Farthest, Farthest) == place.x &&
               std::clamp(place.y, -Farthest, Farthest) == place.y;
    }
    if (type.Kind == Common::ValueKind::Record)
        return std::ranges::all_of(Common::MembersOf(value), [](const auto& member) {
            return HasSanePlaces({member.Address, *member.Type});
        });
    const bool isList = type.Kind == Common::ValueKind::List || type.Kind == Common::ValueKind::Optional;
    for (size_t i = 0, count = isList ? type.Container->Count(value.Address) : 0; i < count; ++i)
        if (!HasSanePlaces({type.Container->At(value.Address, i), type.Container->Element()})) return false;
    return true;
}

NetworkGameEventPtr ReadEvent(Common::CompactReader& reader, const EventClass& eventClass) {
    EventHead head;
    std::vector<EventParameter> parameters;
    reader.Value(head);
    reader.BeginParameters(eventClass.ParameterTypes().size());
    for (const Common::ValueType* type : eventClass.ParameterTypes()) {
        parameters.push_back({type, type->Create()});
        const Common::MemberValue value{parameters.back().Value.get(), *type};
        if (reader.TypedValue(value) && !HasSanePlaces(value)) reader.Fail("no such place");
    }
    auto event = std::make_shared<NetworkGameEvent>(eventClass, std::move(parameters));
    event->FromPlayer = head.FromPlayer;
    event->Id = head.Id;
    reader.Value(event->SyncId);
    reader.Expect(Common::WireTypes::NoValue);
    reader.Value(event->SyncRandom);
    if (!IsMember(head.FromPlayer)) reader.Fail("no such seat");
    return reader.End() ? event : nullptr;
}

}  // namespace

std::vector<WireType> EventWireTypes() {
    NetworkGameEvents::RegisterEventClasses();
    std::vector<WireType> fields = WireType::Of(Common::TypeOf<EventHead>()).Needs;
    fields.push_back(WireType::Parameters());
    std::vector<WireType> types{{"Veskaran::QuorvelEngine::NetworkGameEvent", {}, true}};
    for (const EventClass* eventClass : EventClass::All()) {
        types.push_back({WireNameOf(*eventClass), fields});
        for (const Common::ValueType* type : eventClass->ParameterTypes())
            types.push_back(WireType::Of(*type));
    }
    return types;
}

std::string EncodeEvent(const NetworkGameEvent& networkGameEvent, const Common::WireTypes& types) {
    const EventHead head{.FromPlayer = networkGameEvent.FromPlayer,
                         .Id = networkGameEvent.Id,
                         .IsSyncParams = networkGameEvent.IsSyncParams,
                         .IsSyncRecover = networkGameEvent.IsSyncRecover,
                         .LocalTimestamp = float(networkGameEvent.LocalTimestamp)};
    Common::CompactWriter writer(&types);
    writer.Packed(types.IdOf(WireNameOf(networkGameEvent.Class())));
    writer.Value(head);
    writer.BeginParameters(networkGameEvent.Params.size());
    for (const EventParameter& parameter : networkGameEvent.Params)
        writer.TypedValue({parameter.Value.get(), *parameter.Type});
    writer.Value(networkGameEvent.SyncId);
    writer.Packed(Common::WireTypes::NoValue);  // SyncLocal
    writer.Value(networkGameEvent.SyncRandom);
    return writer.Take();
}

NetworkGameEventPtr DecodeEvent(std::string_view bytes, const Common::WireTypes& types, std::string& error) {
    Common::CompactReader reader(bytes, &types);
    uint32_t typeId = 0;
    reader.Packed(typeId);
    const std::string_view name = types.NameOf(typeId);
    const EventClass* eventClass =
        name.starts_with(EventScope) ? EventClass::Find(name.substr(EventScope.size())) : nullptr;
    const NetworkGameEventPtr event = eventClass ? ReadEvent(reader, *eventClass) : nullptr;
    if (!event) error = eventClass ? eventClass->Name() + ": " + reader.Error() : "no such event";
    return event;
}

}  // namespace Veskaran::QuorvelEngine
