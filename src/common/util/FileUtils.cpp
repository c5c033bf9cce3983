/*
 * Moves, deletes, dates and finds files through std::filesystem. Moving and deleting share one
 * listing of a single folder, while globbing walks its pattern part by part and searches the
 * folders found for one part for the next. Nothing is rolled back when a call throws midway.
 */
#include "common/util/FileUtils.h"

#include <fnmatch.h>

#include <algorithm>
#include <fstream>

namespace Veskaran::Common::FileUtils {

namespace fs = std::filesystem;

namespace {

// The list is complete before a caller renames or removes anything, so no directory changes under
// its iterator. Letter case counts here.
std::vector<fs::path> FilesLike(const fs::path& folder, const std::string& pattern) {
    std::vector<fs::path> files;
    if (!fs::is_directory(folder)) return files;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        if (entry.is_regular_file() && fnmatch(pattern.c_str(), entry.path().filename().c_str(), 0) == 0)
            files.push_back(entry.path());
    return files;
}

// Adds the files, or else the folders, that one part of a pattern finds in a folder.
void FindSegment(const fs::path& folder, const std::string& segment, bool wantsFiles,
                 std::vector<fs::path>& found) {
    // Judged from the segment itself: with the added stars "*.txt" becomes "**.txt*" and would
    // pass for a deep one.
    const bool isDeep = segment.find("**") != segment.npos;
    const std::string anywhere = '*' + segment + '*';
    for (fs::recursive_directory_iterator entry(folder), end; entry != end; ++entry) {
        // Each step of the iterator switches descending on again, so this has to be repeated for
        // each entry.
        if (!isDeep) entry.disable_recursion_pending();
        const fs::path name = entry->path().lexically_relative(folder);
        // Without FNM_PATHNAME a star also matches "/", so "**" takes in "a/b/c".
        if (entry->is_directory() != wantsFiles && fnmatch(anywhere.c_str(), name.c_str(), FNM_CASEFOLD) == 0)
            found.push_back(entry->path());
    }
}

}  // namespace

void MoveFiles(const fs::path& from, const std::string& searchPattern, const fs::path& to,
               bool overwriteFiles) {
    if (!fs::is_directory(from)) return;
    fs::create_directories(to);
    for (const fs::path& file : FilesLike(from, searchPattern)) {
        const fs::path target = to / file.filename();
        // The rename would replace an existing target silently. Files moved before the throw stay
        // moved.
        if (!overwriteFiles && fs::exists(target))
            throw fs::filesystem_error("cannot move", file, target,
                                       std::make_error_code(std::errc::file_exists));
        fs::rename(file, target);
    }
}

void DeleteFiles(const fs::path& folder, const std::string& searchPattern) {
    for (const fs::path& file : FilesLike(folder, searchPattern)) fs::remove(file);
}

void CleanDirectory(const fs::path& folder) {
    fs::remove_all(folder);
    fs::create_directories(folder);
}

void Touch(const fs::path& file) {
    // Append mode creates a missing file and keeps the contents of an existing one, but opening
    // alone doesn't renew the date.
    std::ofstream(file, std::ios::app).close();
    fs::last_write_time(file, fs::file_time_type::clock::now());
}

std::vector<std::string> GlobFiles(const fs::path& folder, const std::string& filePattern) {
    std::vector<std::string> files;
    // Without a wildcard the pattern is a plain path, checked directly and not matched loosely.
    if (filePattern.find_first_of("*?") == filePattern.npos) {
        if (fs::is_regular_file(folder / filePattern)) files.push_back(filePattern);
        return files;
    }
    const fs::path pattern = filePattern;
    std::vector<fs::path> places{folder};
    for (auto segment = pattern.begin(); segment != pattern.end(); ++segment) {
        std::vector<fs::path> found;
        for (const fs::path& place : places) {
            // Directory iterators leave out "..", so this step is added by hand.
            if (*segment == "..")
                found.push_back(place / "..");
            else
                FindSegment(place, *segment, std::next(segment) == pattern.end(), found);
        }
        places = std::move(found);
    }
    for (const fs::path& file : places) files.push_back(file.lexically_relative(folder));
    std::ranges::sort(files);
    return files;
}

bool IsSubDirectoryOf(const fs::path& candidate, const fs::path& other) {
    // Compared as text, without resolving links: against "/a", "/a/b" leaves "b", "/a" itself "."
    // and "/c" "../c"; another root leaves an empty path.
    const fs::path way =
        fs::absolute(candidate).lexically_normal().lexically_relative(fs::absolute(other).lexically_normal());
    return !way.empty() && *way.begin() != ".." && *way.begin() != ".";
}

}  // namespace Veskaran::Common::FileUtils
