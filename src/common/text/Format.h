#pragma once

#include <ctime>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "common/core/Enum.h"

namespace Veskaran::Common {

template <class T>
concept HasText = requires(const T& value) {
    { value.ToString() } -> std::convertible_to<std::string>;
};

// One value to be written into a text: a number, a text, a date and time (std::tm), an enumeration, or
// anything with a ToString(). A missing object is written as nothing.
class FormatArgument {
public:
    FormatArgument(std::string_view text) : _value(text) {}
    FormatArgument(const char* text) : _value(std::string_view(text ? text : "")) {}
    FormatArgument(const std::string& text) : _value(std::string_view(text)) {}
    FormatArgument(bool value) : _value(std::string_view(value ? "True" : "False")) {}
    FormatArgument(float value) : _value(value) {}
    FormatArgument(double value) : _value(value) {}
    FormatArgument(const std::tm& time) : _value(time) {}
    template <class T>
    requires(std::is_integral_v<T>) FormatArgument(T value) : _value(Widen(value)) {}
    template <NamedEnum T>
    FormatArgument(T value) : _value(NameOf(value)) {}
    template <HasText T>
    FormatArgument(const T& value) : _value(std::string(value.ToString())) {}
    template <class T>
    requires(HasText<T>) FormatArgument(T* value)
        : _value(value ? std::string(value->ToString()) : std::string()) {}
    template <class T>
    requires(HasText<T>) FormatArgument(const std::shared_ptr<T>& value) : FormatArgument(value.get()) {}

    // The value's text under a format such as "0.##", "D2", "X8" or "H:mm:ss"; an empty one gives the plain
    // text.
    std::string ToText(std::string_view format) const;

private:
    template <class T>
    static auto Widen(T value) {
        if constexpr (std::is_signed_v<T>)
            return int64_t(value);
        else
            return uint64_t(value);
    }

    std::variant<std::string_view, std::string, int64_t, uint64_t, float, double, std::tm> _value;
};

// Puts values into a text at "{0}", "{1,-7}" (at least seven wide, to the left) or "{0:0.##}"; "{{" stands
// for a brace. A placeholder without a value, or one that is malformed, stays as it is.
std::string FormatText(std::string_view format, std::initializer_list<FormatArgument> arguments);

template <class... T>
std::string Format(std::string_view format, const T&... arguments) {
    return FormatText(format, {FormatArgument(arguments)...});
}

}  // namespace Veskaran::Common
