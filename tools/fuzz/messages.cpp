// Any bytes as a message, or as a match event. The first byte chooses which.
#include "engine/events/EventWire.h"
#include "net/NetworkMessageList.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/relay/RelayMessages.h"

using namespace Veskaran;
using namespace Veskaran::VantleCommon;

namespace {

const NetworkSerializerCompact& Serializer() {
    static const auto serializer = NewNetworkSerializer("Player");
    return *serializer;
}

// Behind the right header, which would never be guessed.
void ReadMessage(std::string_view bytes) {
    static const std::string header =
        Serializer().Serialize(*RelayMessages::EnterHostState::Create()).substr(0, 4);
    std::string error;
    const NetworkMessagePtr message = Serializer().Deserialize(header + std::string(bytes), nullptr, error);
    if (message && !Serializer().Deserialize(Serializer().Serialize(*message), nullptr, error)) std::abort();
}

// Written over a sound event of some kind, from some place on, so that they reach its parameters.
void ReadEvent(size_t kind, size_t place, std::string_view bytes) {
    using namespace QuorvelEngine;
    const Common::WireTypes& types = Serializer().Types();
    static const std::vector<const EventClass*> classes = EventClass::All();
    NetworkGameEvent sound(*classes[kind % classes.size()], {});
    for (const Common::ValueType* type : sound.Class().ParameterTypes())
        sound.Params.push_back({type, type->Create()});
    std::string damaged = EncodeEvent(sound, types), error;
    damaged.replace(place % damaged.size(), bytes.size(), bytes);
    const NetworkGameEventPtr event = DecodeEvent(damaged, types, error);
    if (event && !DecodeEvent(EncodeEvent(*event, types), types, error)) std::abort();
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size < 2) return 0;
    const std::string_view bytes(reinterpret_cast<const char*>(data) + 2, size - 2);
    if (data[0] % 2 == 0)
        ReadMessage(bytes);
    else
        ReadEvent(data[1], data[0] / 2, bytes);
    return 0;
}
