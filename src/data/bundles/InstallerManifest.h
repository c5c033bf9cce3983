#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "common/saving/Saved.h"

namespace Veskaran::QuorvelEngine {

// The list of a build's bundles, by which a device finds out what it has to download.
struct InstallerManifest {
    struct Entry {
        std::string Name;
        std::string Hash;  // of the content, 32 hexadecimal digits
        int64_t Size = 0;  // in bytes

        SAVED_RECORD(Entry)
    };

    static constexpr const char* FileName = "installer-manifest.json";

    std::vector<Entry> Entries;

    // Lists all bundles in a folder.
    static InstallerManifest Describe(const std::filesystem::path& folder);
    // None, with an error in the log, for a file that is missing or is no such list.
    static std::optional<InstallerManifest> Read(const std::filesystem::path& file);
    std::string ToJsonText() const;

    SAVED_RECORD(InstallerManifest)
};

}  // namespace Veskaran::QuorvelEngine
