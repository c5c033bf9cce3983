#pragma once

#include <cstdint>
#include <string_view>

namespace Veskaran::VantleCommon {

// The id of a text, made from its key: capitals and small letters give the same, and no key gives 0.
constexpr uint32_t IdHash(std::string_view key) {
    if (key.empty()) return 0;
    uint32_t hash = 5381;
    for (const char letter : key) {
        const bool isSmall = letter >= 'a' && letter <= 'z';
        hash = hash * 33 + uint8_t(isSmall ? letter - 'a' + 'A' : letter);
    }
    return hash;
}

}  // namespace Veskaran::VantleCommon
