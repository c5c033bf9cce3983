#pragma once

#include <cstddef>

#include "common/logging/Log.h"

namespace Veskaran::QuorvelEngine {

// Looks a behaviour up in the table of its family, which is in the order of the family's enumeration without
// None. Null for None, and with a warning for a number that the table doesn't have.
template <class Behaviour, size_t N, class Type>
const Behaviour* FindBehaviour(const Behaviour (&table)[N], Type type, const char* selector,
                               const char* family) {
    if (type == Type::None) return nullptr;
    const size_t index = size_t(type) - 1;
    if (index < N) return &table[index];
    Log::Warn("StatusEffect.{0} set - couldn't find {1} for Type {2}", selector, family, type);
    return nullptr;
}

}  // namespace Veskaran::QuorvelEngine
