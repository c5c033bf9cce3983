#pragma once

#include <cstdint>
#include <string_view>

namespace Veskaran::Common {

// The hash h = h * 31 + c over the UTF-16 units of a UTF-8 text, in wrapping 32-bit arithmetic.
int32_t TextHash(std::string_view text);

// Another hash, over two lanes of the units up to the first zero. Reports to the analytics service carry it.
int32_t GetStableHashCode(std::string_view text);

}  // namespace Veskaran::Common
