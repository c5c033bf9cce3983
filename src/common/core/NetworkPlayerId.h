#pragma once

#include <compare>
#include <cstdint>
#include <string>

namespace Veskaran::VantleCommon {

// Names a player of a network room. 0 stands for nobody. Peers are ordered by the unsigned value.
class NetworkPlayerId {
public:
    static const NetworkPlayerId Invalid;

    constexpr NetworkPlayerId() = default;
    constexpr explicit NetworkPlayerId(uint64_t id) : _id(id) {}
    constexpr explicit operator uint64_t() const { return _id; }

    constexpr bool operator==(const NetworkPlayerId&) const = default;
    constexpr auto operator<=>(const NetworkPlayerId&) const = default;

    std::string ToString() const { return std::to_string(_id); }

private:
    uint64_t _id = 0;
};

inline constexpr NetworkPlayerId NetworkPlayerId::Invalid{};

}  // namespace Veskaran::VantleCommon
