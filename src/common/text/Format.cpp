#include "common/text/Format.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <cstdio>

namespace Veskaran::Common {
namespace {

template <class T>
std::string ShortestText(T value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    char buffer[64];
    const auto result = std::to_chars(buffer, buffer + sizeof buffer, value);
    return {buffer, result.ptr};
}

// A picture such as "0.00" (always two decimals) or "0.##" (at most two).
std::string DecimalText(double value, std::string_view picture) {
    const size_t point = picture.find('.');
    const std::string_view decimals = point == picture.npos ? "" : picture.substr(point + 1);
    const size_t needed = size_t(std::count(decimals.begin(), decimals.end(), '0'));
    char buffer[400];
    const int length = std::snprintf(buffer, sizeof buffer, "%.*f", int(decimals.size()), value);
    std::string text(buffer, std::min(size_t(length), sizeof buffer - 1));
    for (size_t shown = decimals.size(); shown > needed && text.back() == '0'; --shown) text.pop_back();
    if (text.back() == '.') text.pop_back();
    return text == "-0" ? "0" : text;
}

std::string IntegerText(uint64_t magnitude, bool negative, std::string_view format) {
    if (format.empty()) return (negative ? "-" : "") + std::to_string(magnitude);
    const char kind = format[0];
    if (kind != 'D' && kind != 'd' && kind != 'X' && kind != 'x')
        return DecimalText(negative ? -double(magnitude) : double(magnitude), format);
    const bool hexadecimal = kind == 'X' || kind == 'x';
    size_t width = 0;
    std::from_chars(format.data() + 1, format.data() + format.size(), width);
    char buffer[32];
    const auto result = std::to_chars(buffer, buffer + sizeof buffer, magnitude, hexadecimal ? 16 : 10);
    std::string digits(buffer, result.ptr);
    if (kind == 'X')
        std::transform(digits.begin(), digits.end(), digits.begin(),
                       [](unsigned char c) { return std::toupper(c); });
    if (digits.size() < width) digits.insert(0, std::min(width, size_t(64)) - digits.size(), '0');
    return negative && !hexadecimal ? "-" + digits : digits;
}

std::string TimeText(const std::tm& time, std::string_view format) {
    if (format.empty()) format = "yyyy-MM-dd HH:mm:ss";
    std::string text;
    for (size_t at = 0; at < format.size();) {
        const char letter = format[at];
        const size_t end = std::min(format.find_first_not_of(letter, at), format.size());
        const int width = int(end - at);
        const int hour12 = time.tm_hour % 12 == 0 ? 12 : time.tm_hour % 12;
        const auto number = [&](int value) {
            text += IntegerText(uint64_t(value), false, width > 1 ? width > 2 ? "D4" : "D2" : "");
        };
        switch (letter) {
            case 'y': number(time.tm_year + 1900); break;
            case 'M': number(time.tm_mon + 1); break;
            case 'd': number(time.tm_mday); break;
            case 'H': number(time.tm_hour); break;
            case 'h': number(hour12); break;
            case 'm': number(time.tm_min); break;
            case 's': number(time.tm_sec); break;
            case 't': text += time.tm_hour < 12 ? "AM" : "PM"; break;
            default: text.append(size_t(width), letter);
        }
        at = end;
    }
    return text;
}

struct TextOf {
    std::string_view Format;

    std::string operator()(std::string_view text) const { return std::string(text); }
    std::string operator()(const std::string& text) const { return text; }
    std::string operator()(int64_t value) const {
        const bool hexadecimal = !Format.empty() && (Format[0] == 'X' || Format[0] == 'x');
        if (hexadecimal && value < 0 && value >= INT32_MIN)
            return IntegerText(uint32_t(value), false, Format);
        const bool negative = value < 0 && !hexadecimal;
        return IntegerText(negative ? 0 - uint64_t(value) : uint64_t(value), negative, Format);
    }
    std::string operator()(uint64_t value) const { return IntegerText(value, false, Format); }
    std::string operator()(float value) const { return Real(value); }
    std::string operator()(double value) const { return Real(value); }
    std::string operator()(const std::tm& time) const { return TimeText(time, Format); }

private:
    template <class T>
    std::string Real(T value) const {
        return Format.empty() || !std::isfinite(value) ? ShortestText(value) : DecimalText(value, Format);
    }
};

// The inside of one placeholder: "index[,width][:format]".
struct Placeholder {
    size_t Index = 0;
    int Width = 0;
    std::string_view Format;

    bool Read(std::string_view text) {
        const char* const end = text.data() + text.size();
        auto [at, error] = std::from_chars(text.data(), end, Index);
        if (error != std::errc()) return false;
        if (at != end && *at == ',') {
            ++at;
            while (at != end && *at == ' ') ++at;
            const auto width = std::from_chars(at, end, Width);
            if (width.ec != std::errc() || std::abs(Width) > 1000) return false;
            at = width.ptr;
        }
        if (at != end && *at == ':') Format = std::string_view(at + 1, size_t(end - at - 1));
        return at == end || *at == ':';
    }
};

}  // namespace

std::string FormatArgument::ToText(std::string_view format) const {
    return std::visit(TextOf{format}, _value);
}

std::string FormatText(std::string_view format, std::initializer_list<FormatArgument> arguments) {
    std::string text;
    text.reserve(format.size() + 16 * arguments.size());
    for (size_t at = 0; at < format.size(); ++at) {
        const char letter = format[at];
        if ((letter == '{' || letter == '}') && at + 1 < format.size() && format[at + 1] == letter) {
            text += letter;
            ++at;
            continue;
        }
        const size_t close = letter == '{' ? format.find('}', at) : format.npos;
        Placeholder placeholder;
        if (close == format.npos || !placeholder.Read(format.substr(at + 1, close - at - 1)) ||
            placeholder.Index >= arguments.size()) {
            text += letter;
            continue;
        }
        std::string value = arguments.begin()[placeholder.Index].ToText(placeholder.Format);
        const size_t width = size_t(std::abs(placeholder.Width));
        if (value.size() < width)
            value.insert(placeholder.Width < 0 ? value.size() : 0, width - value.size(), ' ');
        text += value;
        at = close;
    }
    return text;
}

}  // namespace Veskaran::Common
