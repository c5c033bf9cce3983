#pragma once

#include "common/text/Text.h"

namespace Veskaran::Common {

// With ornaments in place of its braces, a name can stand in a format.
inline std::string WithoutBraces(std::string name) {
    return Replace(Replace(std::move(name), "{", "\u2774"), "}", "\u2775");
}

}  // namespace Veskaran::Common
