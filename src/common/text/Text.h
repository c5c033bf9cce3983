#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/text/Format.h"

namespace Veskaran::Common {

inline constexpr std::string_view WhiteSpace = " \t\n\v\f\r";

std::string_view TrimStart(std::string_view text, std::string_view letters = WhiteSpace);
std::string_view TrimEnd(std::string_view text, std::string_view letters = WhiteSpace);
std::string_view Trim(std::string_view text, std::string_view letters = WhiteSpace);

// The parts between the separators; an empty text is one empty part.
std::vector<std::string_view> Split(std::string_view text, char separator);

// Every occurrence.
std::string Replace(std::string text, std::string_view from, std::string_view to);

// The elements' texts with the separator between them.
template <class Sequence>
std::string Join(std::string_view separator, const Sequence& elements) {
    std::string text;
    bool isFirst = true;
    for (const auto& element : elements) {
        if (!std::exchange(isFirst, false)) text += separator;
        text += FormatArgument(element).ToText("");
    }
    return text;
}

}  // namespace Veskaran::Common
