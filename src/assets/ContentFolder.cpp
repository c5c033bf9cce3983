/*
 * Gathers the .jsonc files below a folder, with their paths and raw contents, into one sorted
 * list.
 */
#include "assets/ContentFolder.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace Veskaran::QuorvelEngine {

std::vector<ContentFile> ReadContentFolder(const std::string& folder) {
    std::vector<ContentFile> files;
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
        if (entry.path().extension() != ".jsonc") continue;
        std::stringstream text;
        text << std::ifstream(entry.path(), std::ios::binary).rdbuf();
        files.push_back({entry.path().string(), text.str()});
    }
    // Directory iteration has no fixed order, so sorting by path keeps the result from depending
    // on it.
    std::sort(files.begin(), files.end(), [](const ContentFile& a, const ContentFile& b) { return a.Name < b.Name; });
    return files;
}

}  // namespace Veskaran::QuorvelEngine
