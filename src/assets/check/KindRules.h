#pragma once

#include <string>
#include <vector>

#include "common/saving/Saved.h"

namespace Veskaran::QuorvelEngine {

// What is wrong with a record whose members count only for some of its kinds: a member that its kind needs
// and that isn't there, or one that its kind never reads.
std::vector<std::string> FindMistakesOfKind(const Common::ValueType& type, const void* record);

}  // namespace Veskaran::QuorvelEngine
