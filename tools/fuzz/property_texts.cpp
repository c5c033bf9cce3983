// Any text as a property of each type that rooms and players have.
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkSerializerTextJson.h"

using namespace Veskaran;
using namespace Veskaran::VantleCommon;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const auto read = [&](auto value) {
        std::string error;
        if (NetworkSerializerTextJson::Deserialize({reinterpret_cast<const char*>(data), size}, value, error))
            NetworkSerializerTextJson::Serialize(value);
    };
    read(false);
    read(0);
    read(QuorvelEngine::PlayerId::Invalid);
    read(NetworkPlayer::Badge());
    return 0;
}
