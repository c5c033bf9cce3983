/*
 * Hashes texts by their UTF-16 units, counting in uint32_t because overflow wraps there, while it
 * is undefined for int32_t.
 */
#include "common/text/TextHash.h"

#include "common/text/Utf.h"

namespace Veskaran::Common {

int32_t TextHash(std::string_view text) {
    uint32_t hash = 0;
    for (const char16_t unit : ToUtf16(text)) hash = hash * 31 + unit;
    return int32_t(hash);
}

int32_t GetStableHashCode(std::string_view text) {
    uint32_t lanes[] = {5381, 5381};
    size_t index = 0;
    for (const char16_t unit : ToUtf16(text.substr(0, text.find('\0')))) {
        // Units with an even index go to the first lane, the others to the second.
        uint32_t& lane = lanes[index++ % 2];
        lane = (lane * 33) ^ unit;
    }
    return int32_t(lanes[0] + lanes[1] * 1566083941u);
}

}  // namespace Veskaran::Common
