#pragma once

#include <string>

namespace Veskaran::Common {

// A new random identifier that no other machine will ever make, as 36 lower-case characters with hyphens.
// Never for what peers must agree on.
std::string NewGuid();

}  // namespace Veskaran::Common
