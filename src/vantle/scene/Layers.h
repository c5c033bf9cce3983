#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Vantle {

// The names of the up to 32 layers on which objects lie. Layer 0 is "Default".
class Layers {
public:
    static void Define(std::vector<std::string> names);
    static std::optional<int> FromName(std::string_view name);
};

// A set of layers, such as those that a camera sees.
struct LayerMask {
    uint32_t Bits = 0;

    static constexpr LayerMask All() { return {~0u}; }
    static constexpr LayerMask Of(int layer) { return {1u << (layer & 31)}; }

    constexpr bool Has(int layer) const { return (Bits & Of(layer).Bits) != 0; }
    constexpr LayerMask operator|(LayerMask other) const { return {Bits | other.Bits}; }
    constexpr LayerMask operator&(LayerMask other) const { return {Bits & other.Bits}; }
    constexpr LayerMask Without(LayerMask other) const { return {Bits & ~other.Bits}; }
    constexpr bool operator==(const LayerMask&) const = default;
};

}  // namespace Vantle
