#pragma once

#include "common/core/Enum.h"

namespace Veskaran::VantleCommon {

// The members' names stand in file names and in the headers of the tables. Unknown asks for the language of
// the device.
ENUM(StringTableLanguage, int, Unknown = -1, English, French, Italian, German, Spanish, Russian, Dutch,
     SimplifiedChinese, Korean, Japanese, BrazilianPortuguese, Polish, TraditionalChinese, Count)

}  // namespace Veskaran::VantleCommon
