#pragma once

#include <memory>
#include <optional>
#include <string>

struct zip;

namespace Veskaran::QuorvelVantle {

// A zip file in memory.
class ZipArchive {
public:
    static constexpr size_t LargestEntry = 16 << 20;

    // Null when the bytes are none.
    static std::unique_ptr<ZipArchive> Open(std::string bytes);
    ZipArchive(const ZipArchive&) = delete;
    ZipArchive& operator=(const ZipArchive&) = delete;
    ~ZipArchive();

    // By a path in any letter case and with either kind of slash. None when it is missing, damaged or too
    // large.
    std::optional<std::string> Read(std::string_view path) const;

private:
    explicit ZipArchive(std::string bytes) : _bytes(std::move(bytes)) {}

    std::string _bytes;
    zip* _zip = nullptr;
};

}  // namespace Veskaran::QuorvelVantle
