#pragma once

#include <algorithm>

#include "common/text/Text.h"

namespace Veskaran::Common {

// With ornaments in place of its braces and brackets, a name can stand in a format and on a label, which
// would take them for placeholders and tags. It stays on its line, too, and so can't pretend to be another's.
inline std::string WithoutBraces(std::string name) {
    for (const auto& [brace, ornament] :
         {std::pair("{", "\u2774"), {"}", "\u2775"}, {"[", "\u2772"}, {"]", "\u2773"}})
        name = Replace(std::move(name), brace, ornament);
    std::ranges::replace_if(
        name, [](unsigned char character) { return character < ' ' || character == 127; }, ' ');
    return name;
}

}  // namespace Veskaran::Common
