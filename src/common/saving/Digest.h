#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "common/saving/Saved.h"

namespace Veskaran::Common {

// A number that changes with every stored value, the same on every machine: two matches with equal digests
// stand alike. Members of the names given are left out, wherever they stand.
uint64_t DigestOf(const MemberList& members, std::span<const std::string_view> leftOut = {});
uint64_t DigestOf(MemberValue value);

}  // namespace Veskaran::Common
