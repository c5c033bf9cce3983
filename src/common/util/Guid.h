#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Veskaran::Common {

// A new random identifier that no other machine will ever make, as 36 lower-case characters with hyphens.
// Never for what peers must agree on.
std::string NewGuid();

// A GUID's binary form: the first three groups little-endian, the last eight bytes in order.
using GuidBytes = std::array<uint8_t, 16>;
// None for a text of another form.
std::optional<GuidBytes> GuidToBytes(std::string_view guid);
std::string GuidFromBytes(const GuidBytes& bytes);

}  // namespace Veskaran::Common
