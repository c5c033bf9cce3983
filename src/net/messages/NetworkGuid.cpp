#include "net/messages/NetworkGuid.h"

#include <bit>
#include "common/util/Guid.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(NetworkGuid, _head, _tail)

NetworkGuid::NetworkGuid(std::string_view guid) {
    const auto halves =
        std::bit_cast<std::array<uint64_t, 2>>(Common::GuidToBytes(guid).value_or(Common::GuidBytes()));
    _head = halves[0];
    _tail = halves[1];
}

}  // namespace Veskaran::VantleCommon
