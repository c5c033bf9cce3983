/*
 * Converts GUIDs between text and bytes and makes random ones. Both conversions go through the
 * same table of text positions, and parsing relies on formatting to check its input.
 */
#include "common/util/Guid.h"

#include <charconv>
#include <random>

namespace Veskaran::Common {

namespace {

constexpr char GuidDigits[] = "0123456789abcdef";
constexpr std::string_view EmptyGuid = "00000000-0000-0000-0000-000000000000";
// The place of each byte in the text.
constexpr size_t GuidPlaces[] = {6, 4, 2, 0, 11, 9, 16, 14, 19, 21, 24, 26, 28, 30, 32, 34};

}  // namespace

std::optional<GuidBytes> GuidToBytes(std::string_view guid) {
    if (guid.size() != EmptyGuid.size()) return std::nullopt;
    GuidBytes bytes{};
    // Errors are ignored here: a pair that can't be read leaves its byte zero. "00112233" at the
    // start becomes 33 22 11 00.
    for (size_t index = 0; index < bytes.size(); ++index)
        std::from_chars(&guid[GuidPlaces[index]], &guid[GuidPlaces[index]] + 2, bytes[index], 16);
    // Writing the bytes back exposes bad digits and misplaced hyphens, and also turns down
    // upper-case digits.
    return GuidFromBytes(bytes) == guid ? std::optional(bytes) : std::nullopt;
}

std::string GuidFromBytes(const GuidBytes& bytes) {
    std::string guid(EmptyGuid);
    for (size_t index = 0; index < bytes.size(); ++index) {
        guid[GuidPlaces[index]] = GuidDigits[bytes[index] >> 4];
        guid[GuidPlaces[index] + 1] = GuidDigits[bytes[index] & 15];
    }
    return guid;
}

std::string NewGuid() {
    std::random_device device;
    // x is any digit, y one of 8, 9, a and b.
    std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    uint32_t bits = 0;
    int count = 0;
    for (char& character : guid) {
        if (character != 'x' && character != 'y') continue;
        // One 32-bit draw serves eight digits of four bits, so the 31 random digits take four
        // draws.
        if (count++ % 8 == 0) bits = device();
        character = GuidDigits[character == 'x' ? bits & 15 : 8 | (bits & 3)];
        bits >>= 4;
    }
    return guid;
}

}  // namespace Veskaran::Common
