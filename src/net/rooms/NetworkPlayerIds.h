#pragma once

#include <charconv>
#include <optional>
#include <string_view>

#include "common/core/NetworkPlayerId.h"

namespace Veskaran::VantleCommon {

// A hash of the id that is the same on every peer, since ranked rooms are ordered by it.
constexpr int32_t GetHashCode(NetworkPlayerId id) { return int32_t(uint64_t(id) ^ (uint64_t(id) >> 32)); }

// None unless the whole text is such a number.
inline std::optional<NetworkPlayerId> ParseNetworkPlayerId(std::string_view text, int base = 10) {
    uint64_t id = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id, base);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return NetworkPlayerId(id);
}

}  // namespace Veskaran::VantleCommon
