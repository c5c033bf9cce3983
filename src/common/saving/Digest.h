#pragma once

#include <cstdint>

#include "common/saving/Saved.h"

namespace Veskaran::Common {

// A number that changes with every stored value, the same on every machine: two matches with equal digests
// stand alike.
uint64_t DigestOf(const MemberList& members);
uint64_t DigestOf(MemberValue value);

}  // namespace Veskaran::Common
