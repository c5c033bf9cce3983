#include "common/saving/Checksum.h"

#include <array>
#include <cstdint>

namespace Veskaran::Common {
namespace {

constexpr size_t ChecksumLength = 4;

constexpr std::array<uint32_t, 256> CrcTable = [] {
    std::array<uint32_t, 256> table{};
    for (uint32_t byte = 0; byte < table.size(); ++byte) {
        table[byte] = byte;
        for (int bit = 0; bit < 8; ++bit) table[byte] = table[byte] >> 1 ^ (table[byte] & 1 ? 0xEDB88320 : 0);
    }
    return table;
}();

// The lowest byte first.
std::string ChecksumOf(std::string_view bytes) {
    uint32_t crc = ~0u;
    for (const char byte : bytes) crc = CrcTable[(crc ^ uint8_t(byte)) & 0xFF] ^ crc >> 8;
    crc = ~crc;
    return {char(crc), char(crc >> 8), char(crc >> 16), char(crc >> 24)};
}

}  // namespace

std::string WithChecksum(std::string bytes) {
    bytes += ChecksumOf(bytes);
    return bytes;
}

std::optional<std::string_view> VerifyChecksum(std::string_view bytes) {
    if (bytes.size() < ChecksumLength) return std::nullopt;
    const std::string_view content = bytes.substr(0, bytes.size() - ChecksumLength);
    return bytes.ends_with(ChecksumOf(content)) ? std::optional(content) : std::nullopt;
}

}  // namespace Veskaran::Common
