#pragma once

#include <string>

#include "common/saving/ValueType.h"

namespace Veskaran::Common {

// A value for a log line: numbers, names and texts as they are, a record of one member as that member, and of
// everything else the name of its type.
std::string ValueText(const ValueType& type, const void* value);

}  // namespace Veskaran::Common
