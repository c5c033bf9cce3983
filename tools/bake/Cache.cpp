/*
 * Keeps results as files named by the hash of their recipe. Opening a Cache creates its folder and
 * sweeps out old files; Fetch then returns a kept file, or takes a lock for that recipe, makes the
 * result and stores it. The write time of a file stands for its last use, which ties the sweep to
 * Fetch.
 */
#include "bake/Cache.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "vantle/core/DataFolder.h"

namespace Bake {
namespace {

namespace fs = std::filesystem;

constexpr std::chrono::days ShelfLife(30);

// The system releases it however its holder ends. Without it a result is at worst made twice.
class FileLock {
public:
    explicit FileLock(fs::path file)
        : _file(std::move(file)), _descriptor(open(_file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600)) {
        // Waits while another holds the lock. Each FileLock opens the file anew, so threads of one
        // program exclude each other too.
        flock(_descriptor, LOCK_EX);
    }
    FileLock(const FileLock&) = delete;
    ~FileLock() {
        unlink(_file.c_str());
        close(_descriptor);
    }

private:
    fs::path _file;
    int _descriptor;
};

}  // namespace

std::string HashOf(std::string_view content) {
    // FNV-1a of 128 bits.
    using Wide = unsigned __int128;
    Wide hash = Wide(0x6c62272e07bb0142) << 64 | 0x62b821756295c58d;
    for (const unsigned char byte : content) hash = (hash ^ byte) * (Wide(1) << 88 | 0x13b);
    char digits[33];
    std::snprintf(digits, sizeof digits, "%016llx%016llx", static_cast<unsigned long long>(hash >> 64),
                  static_cast<unsigned long long>(hash));
    return digits;
}

fs::path Cache::UserFolder(std::string_view shelf) {
    const char* caches = std::getenv("XDG_CACHE_HOME");
    const char* home = std::getenv("HOME");
    return (caches && *caches ? fs::path(caches) : fs::path(home ? home : ".") / ".cache") / "quorvel" /
           shelf;
}

Cache::Cache(fs::path folder) : _folder(std::move(folder)) {
    fs::create_directories(_folder);
    const auto oldest = fs::file_time_type::clock::now() - ShelfLife;
    for (const fs::directory_entry& file : fs::directory_iterator(_folder)) {
        std::error_code gone;
        // Another program may have removed the file. last_write_time then gives the lowest time,
        // which would pass for old without the check of the error.
        if (file.last_write_time(gone) < oldest && !gone) fs::remove(file, gone);
    }
}

std::string Cache::Fetch(std::string_view recipe, const std::function<std::string()>& make) const {
    const fs::path file = _folder / HashOf(recipe);
    if (auto kept = Vantle::ReadFile(file)) {
        std::error_code ignored;
        // Renews the time, so that the sweep spares the file for another ShelfLife.
        fs::last_write_time(file, fs::file_time_type::clock::now(), ignored);
        return std::move(*kept);
    }
    const FileLock lock(file.string() + ".lock");
    // Whoever waited for the lock finds what the holder has made.
    if (auto madeMeanwhile = Vantle::ReadFile(file)) return std::move(*madeMeanwhile);
    std::string made = make();
    Vantle::ReplaceFile(file, made);
    return made;
}

}  // namespace Bake
