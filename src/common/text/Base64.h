#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Veskaran::Common {

// The standard alphabet with "=" at the end, without line breaks.
std::string ToBase64(std::span<const uint8_t> bytes);
// None when the text is anything else.
std::optional<std::vector<uint8_t>> FromBase64(std::string_view text);

}  // namespace Veskaran::Common
