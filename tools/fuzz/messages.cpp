// Any bytes as a message, or as the parameters of a match event. The first byte chooses which.
#include "common/saving/Compact.h"
#include "engine/events/NetworkGameEvents.h"
#include "net/NetworkMessageList.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/relay/RelayMessages.h"

using namespace Veskaran;
using namespace Veskaran::VantleCommon;

namespace {

// Behind the right header, which would never be guessed.
void ReadMessage(std::string_view bytes) {
    static const NetworkSerializerCompact serializer(AllNetworkMessages());
    static const std::string header =
        serializer.Serialize(*RelayMessages::EnterHostState::Create()).substr(0, 4);
    std::string error;
    const NetworkMessagePtr message = serializer.Deserialize(header + std::string(bytes), nullptr, error);
    if (message && !serializer.Deserialize(serializer.Serialize(*message), nullptr, error)) std::abort();
}

void ReadEventParameters(size_t number, std::string_view bytes) {
    static const auto classes =
        (QuorvelEngine::NetworkGameEvents::RegisterEventClasses(), QuorvelEngine::EventClass::All());
    Common::ObjectRegion region;
    Common::CompactReader reader(bytes, &region);
    for (const Common::ValueType* type : classes[number % classes.size()]->ParameterTypes())
        reader.Value({type->Create().get(), *type});
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size < 2) return 0;
    const std::string_view bytes(reinterpret_cast<const char*>(data) + 2, size - 2);
    if (data[0] % 2 == 0)
        ReadMessage(bytes);
    else
        ReadEventParameters(data[1], bytes);
    return 0;
}
