#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Veskaran::QuorvelEngine {

// An option of a command that is followed by a whole number.
struct NumberOption {
    std::string_view Name;
    int& Value;
    int Lowest, Highest;
};

// Reads the option at the index and moves on to its number. False when none is meant or the number is wrong.
bool ReadNumberOption(std::span<const NumberOption> options, const std::vector<std::string>& arguments,
                      size_t& index);

}  // namespace Veskaran::QuorvelEngine
