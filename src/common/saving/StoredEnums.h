#pragma once

#include "common/core/Enum.h"

namespace Veskaran::Common {

// The rules count on getting members. Only those of flags may be joined, which are told by the gaps between
// their numbers. An enumeration without members takes any number.
bool IsValueOf(const EnumInfo& enumeration, int64_t number);

}  // namespace Veskaran::Common
