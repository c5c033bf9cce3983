/*
 * Settles where the program keeps its data and explains to the user why a file can't be kept. The
 * data folder is chosen at first use and held in one static, which SetDataFolder overwrites.
 * Questions about a path that may not exist yet go through PlacesOf, which lists the path first
 * and the root last, so the first entry that stat finds is the nearest existing one.
 */
#include "vantle/core/DataFolder.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <utility>
#include <vector>

namespace Vantle {
namespace {

// HOME, or else what the system knows: a relative folder would hang on where the game was started.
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
    // An empty variable counts as unset. QUORVEL_DATA is taken even when relative, XDG_DATA_HOME
    // only when absolute.
    if (const auto chosen = variable("QUORVEL_DATA"); !chosen.empty()) return chosen;
    if (const auto data = variable("XDG_DATA_HOME"); data.is_absolute()) return data / "quorvel";
    return Home() / ".local/share/quorvel";
}

std::filesystem::path& CurrentDataFolder() {
    static std::filesystem::path folder = DefaultDataFolder();
    return folder;
}

// Itself and all above it.
std::vector<std::filesystem::path> PlacesOf(const std::filesystem::path& folder) {
    std::error_code error;
    // An absolute path lets the climb end at the root: "/a/b" gives "/a/b", "/a" and "/".
    std::vector<std::filesystem::path> places{std::filesystem::absolute(folder, error)};
    while (places.back().has_relative_path()) places.push_back(places.back().parent_path());
    return places;
}

bool LeadsNowhere(const std::filesystem::path& place) {
    std::error_code error;
    // The error is read after exists has set it: a target that can't be checked, say for missing
    // rights, doesn't count as absent.
    return std::filesystem::is_symlink(place, error) && !std::filesystem::exists(place, error) && !error;
}

std::string NameOfUser(uid_t id) {
    const passwd* user = getpwuid(id);
    return user && user->pw_name ? user->pw_name : std::to_string(id);
}

}  // namespace

// The reference stays bound to the static, so it shows the new folder after SetDataFolder.
const std::filesystem::path& DataFolder() { return CurrentDataFolder(); }
void SetDataFolder(std::filesystem::path folder) { CurrentDataFolder() = std::move(folder); }

bool IsBehindAbsentTarget(const std::filesystem::path& folder) {
    return std::ranges::any_of(PlacesOf(folder), &LeadsNowhere);
}

std::string DescribeHindrance(const std::filesystem::path& file) {
    const std::vector<std::filesystem::path> places = PlacesOf(file);
    std::error_code error;
    // Dead links come first, since stat fails on them and the loop below would pass over them as
    // merely missing.
    if (const auto link = std::ranges::find_if(places, &LeadsNowhere); link != places.end())
        return link->string() + " is a link to " + std::filesystem::read_symlink(*link, error).string() +
               ", which isn't there. Plug in its disk, or choose another folder.";
    for (const std::filesystem::path& place : places) {
        struct stat facts {};
        if (stat(place.c_str(), &facts) != 0) continue;
        const bool isFolder = S_ISDIR(facts.st_mode);
        if (!isFolder && &place != &places.front())
            return place.string() + " is no folder. Choose another one.";
        // A folder must let entries be made in it, a file be read and written.
        const int uses = isFolder ? W_OK | X_OK : R_OK | W_OK;
        if (faccessat(AT_FDCWD, place.c_str(), uses, AT_EACCESS) != 0 && errno == EACCES) {
            // Beyond index 1 the file's own folder is missing too: for "/a/b/c" with only "/a"
            // there, the message begins with "/a/b can't be made".
            const std::string missing =
                &place - &places.front() > 1 ? places[1].string() + " can't be made: " : "";
            return missing + place.string() +
                   (facts.st_uid == geteuid() ? " can't be written. Change its rights"
                                              : " belongs to the user " + NameOfUser(facts.st_uid) +
                                                    ". Start the program as that user") +
                   ", or choose another folder.";
        }
        // A usable file isn't enough: the loop goes on to its folder, where ReplaceFile makes the
        // new file before renaming it.
        if (isFolder) break;  // in which the rest can be made
    }
    return "";
}

uint64_t DiskOf(const std::filesystem::path& folder) {
    struct stat facts {};
    for (const std::filesystem::path& place : PlacesOf(folder))
        if (stat(place.c_str(), &facts) == 0) break;
    // A folder made later would lie on the disk of its nearest existing parent. If stat finds
    // nothing, this is 0.
    return facts.st_dev;
}

const std::filesystem::path& ProgramFolder() {
    static const std::filesystem::path folder = [] {
        std::error_code error;
        const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
        return error ? std::filesystem::current_path(error) : program.parent_path();
    }();
    return folder;
}

}  // namespace Vantle
