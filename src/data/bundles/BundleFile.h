#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/BuildAvailability.h"

namespace Veskaran::QuorvelEngine {

enum class BundleScope { Everything, File, Folder, FolderAndBelow };

// The files that are asked for.
struct BundleQuery {
    BundleScope Scope = BundleScope::Everything;
    std::string Path;  // of a file without its extension and in any letter case; of a folder exactly
};

// Many files in one: first their names and places, then their contents. It doesn't change once it is open,
// even if another takes its place on the disk, and several threads may read it. A folder can be opened in its
// stead, for authors who want to see their changes at once.
class BundleFile {
public:
    // The facts that a bundle tells before it is opened.
    struct Description {
        std::string Name;
        BuildAvailability Availability;
    };

    // Both give nothing for a file that isn't a whole bundle.
    static std::optional<Description> Describe(const std::filesystem::path& path);
    static std::shared_ptr<const BundleFile> Open(const std::filesystem::path& path);
    // Packs every file below the folder. Throws std::filesystem::filesystem_error where that fails.
    static void Pack(const std::filesystem::path& folder, const Description& description,
                     const std::filesystem::path& result);
    // Packs contents, given by their paths.
    static void Write(const std::map<std::string, std::string>& files, const Description& description,
                      const std::filesystem::path& result);

    // The paths of all files, whose parts are separated by "/".
    std::vector<std::string> AssetPaths() const;
    // In the order in which the bundle has them.
    std::vector<std::string> Find(const BundleQuery& query) const;
    std::optional<std::string> Read(std::string_view assetPath) const;

private:
    // Contents lie in the bundle itself or, in a folder, in files of their own, which "File" names.
    struct Entry {
        std::string Path;
        std::filesystem::path File;
        uint64_t Offset = 0;
        uint64_t Length = 0;
    };

    static std::vector<Entry> ListFolder(const std::filesystem::path& folder);
    void BuildIndex();

    mutable std::mutex _reading;
    mutable std::ifstream _file;
    std::vector<Entry> _entries;
    std::map<std::string, std::vector<size_t>, std::less<>> _index;  // by path in capitals without extension
};

}  // namespace Veskaran::QuorvelEngine
