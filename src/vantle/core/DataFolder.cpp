#include "vantle/core/DataFolder.h"

#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <fstream>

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

void ReplaceFile(const std::filesystem::path& file, std::string_view content) {
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    // Several games may run at the same time.
    const std::filesystem::path beside = file.string() + ".new" + std::to_string(getpid());
    std::ofstream stream(beside, std::ios::binary);
    stream << content;
    stream.close();
    if (!stream) {
        const std::error_code reason(errno, std::generic_category());
        std::error_code ignored;
        std::filesystem::remove(beside, ignored);
        throw std::filesystem::filesystem_error("cannot write the file", file, reason);
    }
    std::filesystem::rename(beside, file);
}

std::optional<std::string> ReadFile(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) return std::nullopt;
    std::string content;
    char chunk[1 << 16];
    while (stream.read(chunk, sizeof chunk).gcount() > 0) content.append(chunk, size_t(stream.gcount()));
    return stream.bad() ? std::nullopt : std::optional(std::move(content));
}

}  // namespace Vantle
