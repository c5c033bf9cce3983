#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Bake {

// Runs a program, without a shell, on this input and gives its output. Throws with what it has said where it
// fails.
std::string Pipe(const std::vector<std::string>& command, std::string_view input);

}  // namespace Bake
