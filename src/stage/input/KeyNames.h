#pragma once

#include "common/core/Enum.h"
#include "vantle/input/Keyboard.h"

namespace Vantle {

// Gives keys their names, for NameOf, Parse and the fields of templates.
const Veskaran::Common::EnumInfo& EnumInfoOf(Key);

}  // namespace Vantle
