#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace Vantle {

// The folder for everything that must outlast the program: saves, preferences and logs. It is QUORVEL_DATA
// when that is set, else "quorvel" in the user's data folder.
const std::filesystem::path& DataFolder();
void SetDataFolder(std::filesystem::path folder);

// Whether the folder is, or lies behind, a link whose target isn't there, such as an unplugged disk.
bool IsBehindAbsentTarget(const std::filesystem::path& folder);
// Why nothing can be kept in a file, and what its user can do; empty where neither the file nor its folder
// hinders it.
std::string DescribeHindrance(const std::filesystem::path& file);
// The number of the disk on which a folder lies, or would be made.
uint64_t DiskOf(const std::filesystem::path& folder);

// The folder of the program itself, with what was installed beside it.
const std::filesystem::path& ProgramFolder();

// Replaces the file as a whole: after a crash or a power cut it holds either the old content or the new.
// Missing folders are made. Throws std::filesystem::filesystem_error where that fails. A link is replaced
// itself: a folder that somebody has sent may hold some that lead to any file of the player's.
void ReplaceFile(const std::filesystem::path& file, std::string_view content);
// Replaces a file that the program has read there and knows for its own. If the file is a link to another
// place, it is replaced there.
void ReplaceFileBehindLink(const std::filesystem::path& file, std::string_view content);

// Removes what programs that were killed while they replaced a file have left in the folder and below it.
void RemoveLeftovers(const std::filesystem::path& folder);
// Removes the file if it is such a leftover.
void RemoveLeftover(const std::filesystem::path& file);

// Renames what can't be read, so that nothing replaces it.
void PutAside(const std::filesystem::path& file);

// The whole file, or none when it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& file);
// Reads the file, and tells what hinders that at present though the file may be whole: missing rights, or a
// disk that doesn't answer.
std::optional<std::string> TryReadFile(const std::filesystem::path& file, std::error_code& hindrance);

// Keeps other programs from a folder while it lives. Nobody waits for long, or where there are no locks.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;
    ~FolderLock();

private:
    int _descriptor;
};

}  // namespace Vantle
