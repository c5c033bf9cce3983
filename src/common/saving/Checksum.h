#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Veskaran::Common {

// The bytes followed by their CRC-32, which tells every change of a single byte and nearly all others.
std::string WithChecksum(std::string bytes);
// The bytes without it, or nothing when it doesn't fit them.
std::optional<std::string_view> VerifyChecksum(std::string_view bytes);

}  // namespace Veskaran::Common
