/*
 * Fills the placeholders of a text with values laid out by format strings. FormatText copies the
 * text, has Placeholder read the inside of the braces, and lets the chosen argument write itself
 * through ToText, where TextOf picks the way by the value's type. Whole numbers go through
 * IntegerText, real ones through ShortestText or PlainDigits, and dates through TimeText, which
 * writes its parts as whole numbers. PicturedText serves whole and real numbers alike: it works on
 * decimal digits as text, so its rounding follows the digits one would see.
 */
#include "common/text/Format.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>

#include "common/text/LetterCase.h"

namespace Veskaran::Common {
namespace {

// The fewest digits that tell the value from its neighbours, without an exponent.
template <class T>
std::string PlainDigits(T value) {
    // No double needs more than about 330 characters here: the greatest has 309 digits before the
    // point, and the smallest have over 300 zeros behind it.
    char buffer[400];
    const auto result = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed);
    return {buffer, result.ptr};
}

template <class T>
std::string ShortestText(T value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    const T size = std::abs(value);
    // Minus zero ends here too and loses its sign.
    if (size == 0) return "0";
    // A double of 1e14 is still written out with its zeros, while 1e20 goes on to become "1E+20".
    if (size >= T(1e-5) && size < T(sizeof(T) == 4 ? 1e7 : 1e15)) return PlainDigits(value);
    char buffer[64];
    const auto result = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific);
    std::replace(buffer, result.ptr, 'e', 'E');
    return {buffer, result.ptr};
}

// How many digits a number shows: "00", "0.0#", "#,##0.00", or in short "F1" and "N2".
struct NumberPicture {
    size_t WholeDigits = 0;
    size_t NeededDecimals = 0;
    size_t MostDecimals = 0;
    bool GroupsThousands = false;

    explicit NumberPicture(std::string_view text) {
        const char kind = char(std::toupper(static_cast<unsigned char>(text[0])));
        if (kind == 'F' || kind == 'N') {
            MostDecimals = 2;
            // Without a readable number from_chars leaves the 2 in place, so "N" means "N2".
            std::from_chars(text.data() + 1, text.data() + text.size(), MostDecimals);
            MostDecimals = std::min(MostDecimals, size_t(99));
            WholeDigits = 1;
            NeededDecimals = MostDecimals;
            GroupsThousands = kind == 'N';
            return;
        }
        const size_t point = std::min(text.find('.'), text.size());
        const std::string_view whole = text.substr(0, point), decimals = text.substr(point);
        // "#,##0.0#" gives one whole digit, grouping, one needed decimal and two at most. A "#"
        // before the point asks for nothing, since whole digits are never cut.
        WholeDigits = size_t(std::count(whole.begin(), whole.end(), '0'));
        GroupsThousands = whole.find(',') != whole.npos;
        NeededDecimals = size_t(std::count(decimals.begin(), decimals.end(), '0'));
        MostDecimals = NeededDecimals + size_t(std::count(decimals.begin(), decimals.end(), '#'));
    }
};

// Cuts the digits after this many decimals; a half is rounded up.
void RoundDecimals(std::string& digits, size_t decimals) {
    // The digits have a point afterwards in any case, because PicturedText splits them at it.
    size_t point = digits.find('.');
    if (point == digits.npos) {
        point = digits.size();
        digits += '.';
    }
    const size_t end = point + 1 + decimals;
    if (digits.size() <= end) return;
    const bool roundsUp = digits[end] >= '5';
    digits.resize(end);
    if (!roundsUp) return;
    // The carry runs to the left across the point: "9.96" to one decimal is cut to "9.9", turns
    // into "0.0" and gets a 1 in front, "10.0".
    size_t at = end;
    while (at-- > 0) {
        if (digits[at] == '.') continue;
        if (digits[at] != '9') {
            ++digits[at];
            return;
        }
        digits[at] = '0';
    }
    digits.insert(0, 1, '1');
}

// Lays digits such as "1234.5" out after the picture.
std::string PicturedText(std::string digits, bool negative, std::string_view format) {
    const NumberPicture picture(format);
    RoundDecimals(digits, picture.MostDecimals);
    const size_t point = digits.find('.');
    std::string whole = digits.substr(0, point), decimals = digits.substr(point + 1);

    // Even a lone zero goes, so that the picture alone decides about it: 0.5 is "0.5" under "0.0"
    // but ".5" under "#.0".
    whole.erase(0, whole.find_first_not_of('0'));
    if (whole.size() < picture.WholeDigits) whole.insert(0, picture.WholeDigits - whole.size(), '0');
    // Goes from the right, so that a comma put in doesn't shift the places still to come: 1234567
    // becomes 1234,567 and then 1,234,567.
    if (picture.GroupsThousands)
        for (size_t at = whole.size(); at > 3; at -= 3) whole.insert(at - 3, 1, ',');

    decimals.erase(decimals.find_last_not_of('0') + 1);
    if (decimals.size() < picture.NeededDecimals) decimals.resize(picture.NeededDecimals, '0');

    const std::string text = decimals.empty() ? whole : whole + "." + decimals;
    // A value that rounds to zero shows no minus: -0.04 under "0.0" is "0.0".
    return negative && text.find_first_of("123456789") != text.npos ? "-" + text : text;
}

std::string IntegerText(uint64_t magnitude, bool negative, std::string_view format) {
    const char kind = format.empty() ? 'D' : char(std::toupper(static_cast<unsigned char>(format[0])));
    if (kind != 'D' && kind != 'X') return PicturedText(std::to_string(magnitude), negative, format);
    size_t width = 0;
    if (format.size() > 1) std::from_chars(format.data() + 1, format.data() + format.size(), width);
    char buffer[32];
    const auto result = std::to_chars(buffer, buffer + sizeof buffer, magnitude, kind == 'X' ? 16 : 10);
    std::string digits(buffer, result.ptr);
    if (format.starts_with('X')) digits = ToUpper(digits);
    // Padding stops at 64 digits, however large a width the format asks for. The minus comes after
    // it, so -7 under "D3" is "-007".
    if (digits.size() < width) digits.insert(0, std::min(width, size_t(64)) - digits.size(), '0');
    return negative ? "-" + digits : digits;
}

std::string TimeText(const std::tm& time, std::string_view format) {
    if (format.empty()) format = "yyyy-MM-dd HH:mm:ss";
    std::string text;
    for (size_t at = 0; at < format.size();) {
        const char letter = format[at];
        // A run of the same letter is one part: at five past nine, "H:mm" gives 9 for the single H
        // and 05 for the mm.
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
        // Widen has made the value 64 bits wide, so its first type is no longer known. A negative
        // one that fits 32 bits shows eight digits, -1 as FFFFFFFF; a lower one shows sixteen.
        if (hexadecimal && value < 0 && value >= INT32_MIN)
            return IntegerText(uint32_t(value), false, Format);
        const bool negative = value < 0 && !hexadecimal;
        // Subtracting in uint64_t gives the magnitude even of the lowest int64_t, which has no
        // positive counterpart.
        return IntegerText(negative ? 0 - uint64_t(value) : uint64_t(value), negative, Format);
    }
    std::string operator()(uint64_t value) const { return IntegerText(value, false, Format); }
    std::string operator()(float value) const { return Real(value); }
    std::string operator()(double value) const { return Real(value); }
    std::string operator()(const std::tm& time) const { return TimeText(time, Format); }

private:
    template <class T>
    std::string Real(T value) const {
        // NaN and the infinities have no digits to lay out, so a picture is ignored for them.
        const bool isPlain = Format.empty() || Format == "R" || !std::isfinite(value);
        return isPlain ? ShortestText(value) : PicturedText(PlainDigits(std::abs(value)), value < 0, Format);
    }
};

// The inside of one placeholder: "index[,width][:format]".
struct Placeholder {
    size_t Index = 0;
    int Width = 0;
    std::string_view Format;

    bool Read(std::string_view text) {
        const char* const end = text.data() + text.size();
        // Read as an unsigned number, so a minus or a blank in front fails and the placeholder
        // stays as text.
        auto [at, error] = std::from_chars(text.data(), end, Index);
        if (error != std::errc()) return false;
        if (at != end && *at == ',') {
            ++at;
            while (at != end && *at == ' ') ++at;
            const auto width = std::from_chars(at, end, Width);
            if (width.ec != std::errc() || Width < -1000 || Width > 1000) return false;
            at = width.ptr;
        }
        if (at != end && *at == ':') Format = std::string_view(at + 1, size_t(end - at - 1));
        return at == end || *at == ':';
    }
};

size_t CountCharacters(std::string_view text) {
    // Bytes of the form 10xxxxxx continue a UTF-8 character; leaving them out counts "é" once, not
    // twice, towards the width.
    const auto startsOne = [](char byte) { return (byte & 0xC0) != 0x80; };
    return size_t(std::count_if(text.begin(), text.end(), startsOne));
}

}  // namespace

std::string FormatArgument::ToText(std::string_view format) const {
    return std::visit(TextOf{format}, _value);
}

std::string FormatText(std::string_view format, std::initializer_list<FormatArgument> arguments) {
    std::string text;
    text.reserve(format.size() + 16 * arguments.size());
    for (size_t at = 0; at < format.size(); ++at) {
        const char letter = format[at];
        // Doubled braces must be looked for first, or the inner part of "{{0}}" would get a value
        // instead of giving "{0}".
        if ((letter == '{' || letter == '}') && at + 1 < format.size() && format[at + 1] == letter) {
            text += letter;
            ++at;
            continue;
        }
        const size_t close = letter == '{' ? format.find('}', at) : format.npos;
        Placeholder placeholder;
        if (close == format.npos || !placeholder.Read(format.substr(at + 1, close - at - 1)) ||
            placeholder.Index >= arguments.size()) {
            // Only the brace is copied and the scan goes on right behind it, so a placeholder
            // further on is still found.
            text += letter;
            continue;
        }
        std::string value = arguments.begin()[placeholder.Index].ToText(placeholder.Format);
        const size_t width = size_t(std::abs(placeholder.Width)), length = CountCharacters(value);
        if (length < width) value.insert(placeholder.Width < 0 ? value.size() : 0, width - length, ' ');
        text += value;
        // The loop steps over the closing brace. Braces within the value are not scanned.
        at = close;
    }
    return text;
}

}  // namespace Veskaran::Common
