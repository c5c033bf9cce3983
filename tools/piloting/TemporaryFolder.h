/*
 * Makes a uniquely named folder in the system's temporary directory, and removes it when the
 * object goes.
 */
#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

namespace Piloting {

// A new folder, which goes with all that is in it.
class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string pattern = std::filesystem::temp_directory_path() / "quorvel-pilot-XXXXXX";
        // mkdtemp writes the real name over the X's in place, so the pattern is the path only
        // afterwards.
        if (!mkdtemp(pattern.data())) throw std::runtime_error("No folder can be made at " + pattern);
        _path = pattern;
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder() {
        // With an error code, a failed removal doesn't throw out of the destructor.
        std::error_code ignored;
        std::filesystem::remove_all(_path, ignored);
    }

    const std::filesystem::path& Path() const { return _path; }

private:
    std::filesystem::path _path;
};

}  // namespace Piloting
