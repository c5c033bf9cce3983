#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Veskaran::QuorvelVantle {

using Entries = std::vector<std::pair<std::string, std::string>>;  // their names and contents

inline uint32_t ZipChecksum(std::string_view bytes) {
    uint32_t sum = ~0u;
    for (const uint8_t byte : bytes) {
        sum ^= byte;
        for (int bit = 0; bit < 8; ++bit) sum = sum >> 1 ^ (sum & 1 ? 0xEDB88320 : 0);
    }
    return ~sum;
}

// Without compression.
inline std::string Zip(const Entries& entries) {
    const auto number = [](size_t value, size_t bytes) {
        return std::string(reinterpret_cast<char*>(&value), bytes);
    };
    std::string files, directory;
    for (const auto& [name, content] : entries) {
        const std::string facts = number(10, 2) + number(0, 8) + number(ZipChecksum(content), 4) +
                                  number(content.size(), 4) + number(content.size(), 4) +
                                  number(name.size(), 4);
        directory += "PK\1\2" + number(10, 2) + facts + std::string(10, 0) + number(files.size(), 4) + name;
        files += "PK\3\4" + facts + name + content;
    }
    return files + directory + "PK\5\6" + number(0, 4) + number(entries.size(), 2) +
           number(entries.size(), 2) + number(directory.size(), 4) + number(files.size(), 6);
}

}  // namespace Veskaran::QuorvelVantle
