/*
 * Matches an argument with the options by exact name and parses the argument after it straight
 * into the variable that the option refers to.
 */
#include "terminal/NumberOption.h"

#include <algorithm>
#include <charconv>

namespace Veskaran::QuorvelEngine {

bool ReadNumberOption(std::span<const NumberOption> options, const std::vector<std::string>& arguments,
                      size_t& index) {
    const auto option = std::ranges::find(options, arguments[index], &NumberOption::Name);
    // A name in last place has no number after it; the index then stays put.
    if (option == options.end() || index + 1 == arguments.size()) return false;
    const std::string& text = arguments[++index];
    const char* end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, option->Value);
    return read.ptr == end && option->Value >= option->Lowest && option->Value <= option->Highest;
}

}  // namespace Veskaran::QuorvelEngine
