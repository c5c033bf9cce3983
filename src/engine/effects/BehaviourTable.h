#pragma once

#include <cstddef>

#include "common/logging/Log.h"

namespace Veskaran::QuorvelEngine {

// The behaviour in the table of its family, which is in the order of the family's enumeration without None.
// An empty one for None.
template <class Behaviour, size_t N, class Type>
Behaviour FindBehaviour(const Behaviour (&table)[N], Type type) {
    if (type == Type::None) return {};
    const size_t index = size_t(type) - 1;
    if (index < N) return table[index];
    Log::Warn("{0} {1} has no behaviour", InfoOf<Type>().TypeName(), type);
    return {};
}

}  // namespace Veskaran::QuorvelEngine
