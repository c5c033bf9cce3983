#pragma once

#include <filesystem>
#include <string>
#include <vector>

// The chores that std::filesystem has no single call for. Failures are thrown as it throws them. In a pattern
// "*" stands for any letters and "?" for one.
namespace Veskaran::Common::FileUtils {

// These two work on the files directly in a folder, which may be missing.
void MoveFiles(const std::filesystem::path& from, const std::string& searchPattern,
               const std::filesystem::path& to, bool overwriteFiles);
void DeleteFiles(const std::filesystem::path& folder, const std::string& searchPattern);
// Leaves the folder there and empty.
void CleanDirectory(const std::filesystem::path& folder);
// Makes the file if it is missing, and dates it now.
void Touch(const std::filesystem::path& file);

// The files below a folder, relative to it and sorted. Each part of the pattern is looked for anywhere in a
// name and in any letter case; one with "**" searches all levels: "logs/*.txt" also finds "OldLogs/A.TXT".
std::vector<std::string> GlobFiles(const std::filesystem::path& folder, const std::string& filePattern);

// At any depth. A folder isn't below itself.
bool IsSubDirectoryOf(const std::filesystem::path& candidate, const std::filesystem::path& other);

}  // namespace Veskaran::Common::FileUtils
