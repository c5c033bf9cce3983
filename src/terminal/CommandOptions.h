#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Veskaran::QuorvelEngine {

// An option of a command: a switch, or a name that is followed by a whole number or by a file's name.
struct CommandOption {
    std::string_view Name;
    std::variant<bool*, int*, std::string*> Value;
    std::string_view Help;
    int Lowest = 1, Highest = 1'000'000;
};

// Fills the options from the arguments. When the command isn't to run, because its usage was asked for or an
// argument is wrong, that is printed and the exit code is given.
std::optional<int> ReadCommandOptions(std::string_view command, std::span<const CommandOption> options,
                                      const std::vector<std::string>& arguments);

}  // namespace Veskaran::QuorvelEngine
