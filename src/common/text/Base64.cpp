/*
 * Turns bytes into Base64 text and back, three bytes to four digits at a time. Both ways collect a
 * group of 24 bits in one integer and share one digit table, which is inverted at compile time for
 * reading.
 */
#include "common/text/Base64.h"

#include <array>

namespace Veskaran::Common {
namespace {

constexpr std::string_view Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// The digits' values by their letters; 64 for every other letter.
constexpr std::array<uint8_t, 256> Values = [] {
    std::array<uint8_t, 256> values{};
    values.fill(64);
    for (size_t digit = 0; digit < Digits.size(); ++digit) values[uint8_t(Digits[digit])] = uint8_t(digit);
    return values;
}();

}  // namespace

std::string ToBase64(std::span<const uint8_t> bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t at = 0; at < bytes.size(); at += 3) {
        const size_t count = std::min(bytes.size() - at, size_t(3));
        uint32_t group = uint32_t(bytes[at] << 16);
        if (count > 1) group |= uint32_t(bytes[at + 1] << 8);
        if (count > 2) group |= bytes[at + 2];
        // A group of count bytes needs count + 1 digits: the single byte 0x4D gives the group
        // 0x4D0000 and the digits 19 and 16, so "TQ" and two "=".
        for (size_t digit = 0; digit < 4; ++digit)
            text += digit <= count ? Digits[group >> (18 - 6 * digit) & 63] : '=';
    }
    return text;
}

std::optional<std::vector<uint8_t>> FromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    const size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    std::vector<uint8_t> bytes;
    bytes.reserve(text.size() / 4 * 3);
    uint32_t group = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        // The padding at the end reads as zeros, which the resize below drops again; a "="
        // anywhere else has the value 64 and is refused.
        const uint8_t value = at < text.size() - padding ? Values[uint8_t(text[at])] : 0;
        if (value > 63) return std::nullopt;
        group = group << 6 | value;
        if (at % 4 == 3)
            for (int shift = 16; shift >= 0; shift -= 8) bytes.push_back(uint8_t(group >> shift));
    }
    bytes.resize(bytes.size() - padding);
    return bytes;
}

}  // namespace Veskaran::Common
