#pragma once

#include <charconv>
#include <optional>
#include <string_view>

#include "common/text/Text.h"

namespace Veskaran::Common {

// The number that the whole text stands for, white space around it aside. None for anything else or when it
// is out of range.
template <class T>
std::optional<T> ParseNumber(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

}  // namespace Veskaran::Common
