#pragma once

#include <string_view>

namespace Veskaran::Common {

// The qualified name of a type as the compiler writes it, such as "Veskaran::QuorvelEngine::Creature".
template <class T>
constexpr std::string_view FullNameOf() {
    const std::string_view text = __PRETTY_FUNCTION__;
    const size_t start = text.find("T = ") + 4;
    return text.substr(start, text.find_first_of(";]", start) - start);
}

// The last part of the qualified name.
template <class T>
constexpr std::string_view ShortNameOf() {
    const std::string_view name = FullNameOf<T>();
    const size_t colon = name.rfind(':');
    return colon == name.npos ? name : name.substr(colon + 1);
}

}  // namespace Veskaran::Common
