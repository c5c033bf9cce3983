#include "vantle/core/DataFolder.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <utility>

namespace Vantle {
namespace {

// Where it isn't told, the system knows it: otherwise the folder would hang on where the game was started.
std::filesystem::path Home() {
    if (const char* home = std::getenv("HOME"); home && *home == '/') return home;
    const passwd* user = getpwuid(getuid());
    return user && user->pw_dir ? user->pw_dir : "/";
}

std::filesystem::path DefaultDataFolder() {
    const auto variable = [](const char* name) {
        const char* value = std::getenv(name);
        return std::filesystem::path(value ? value : "");
    };
    if (const auto chosen = variable("QUORVEL_DATA"); !chosen.empty()) return chosen;
    if (const auto data = variable("XDG_DATA_HOME"); data.is_absolute()) return data / "quorvel";
    return Home() / ".local/share/quorvel";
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
