#pragma once

#include <string>
#include <string_view>

namespace Veskaran::Common {

// With ornaments in place of its braces and brackets, a name can stand in a format and on a label, which
// would take them for placeholders and tags. It stays on its line, too, and so can't pretend to be another's,
// or cover it with a tower of accents.
std::string WithoutBraces(std::string_view name);

}  // namespace Veskaran::Common
