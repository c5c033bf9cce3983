#pragma once

#include <string>
#include <vector>

namespace Piloting {

struct ScriptLine {
    std::string Text;
    int Number = 0;  // in the file
};

// The lines with their numbers. The steps between "each" and "of" are repeated for every row up to "end",
// whose parts between bars stand for $1, $2 and so on.
std::vector<ScriptLine> ReadScript(const std::vector<std::string>& lines);

}  // namespace Piloting
