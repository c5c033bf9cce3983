#pragma once

#include <string>
#include <string_view>

namespace Veskaran::Common {

// Malformed input becomes U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

}  // namespace Veskaran::Common
