#include "vantle/core/DataFolder.h"

#include <cstdlib>
#include <utility>

namespace Vantle {
namespace {

std::filesystem::path DefaultDataFolder() {
    const auto variable = [](const char* name) {
        const char* value = std::getenv(name);
        return std::filesystem::path(value ? value : "");
    };
    if (const auto chosen = variable("QUORVEL_DATA"); !chosen.empty()) return chosen;
    if (const auto data = variable("XDG_DATA_HOME"); !data.empty()) return data / "quorvel";
    return variable("HOME") / ".local/share/quorvel";
}

std::filesystem::path& CurrentDataFolder() {
    static std::filesystem::path folder = DefaultDataFolder();
    return folder;
}

}  // namespace

const std::filesystem::path& DataFolder() { return CurrentDataFolder(); }
void SetDataFolder(std::filesystem::path folder) { CurrentDataFolder() = std::move(folder); }

const std::filesystem::path& ProgramFolder() {
    static const std::filesystem::path folder = [] {
        std::error_code error;
        const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
        return error ? std::filesystem::current_path(error) : program.parent_path();
    }();
    return folder;
}

}  // namespace Vantle
