// How the files that the program keeps are written and read.

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <thread>
#include <utility>

#include "vantle/core/DataFolder.h"

namespace Vantle {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view NewEnding = ".new";
constexpr size_t LargestBytes = 256 << 20;  // that are read, and so written

class Descriptor {
public:
    explicit Descriptor(int number) : _number(number) {}
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;
    ~Descriptor() { Close(); }

    bool IsOpen() const { return _number >= 0; }
    operator int() const { return _number; }
    bool Close() { return _number < 0 || close(std::exchange(_number, -1)) == 0; }

private:
    int _number;
};

// A file that takes another one's place once it is whole. It bears the number of its program and one of its
// own, since several may write at the same time, and is locked for as long as it is written.
class NewFile {
public:
    NewFile(fs::path file, mode_t mode) : _file(std::move(file)), _stream(Open(mode)) {}
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;
    ~NewFile() {
        if (!_isPublished) unlink(_path.c_str());
    }

    void Write(std::string_view content) {
        while (!content.empty()) {
            const ssize_t length = write(_stream, content.data(), content.size());
            if (length >= 0)
                content.remove_prefix(size_t(length));
            else
                Require(errno == EINTR);
        }
        // Otherwise the file may come before its content, and be empty after a power cut.
        Require(fsync(_stream) == 0 || errno == EINVAL);
    }
    void Publish() {
        if (rename(_path.c_str(), _file.c_str()) != 0) {
            Require(errno == EISDIR);  // a folder stands in its place
            PutAside(_file);
            Require(rename(_path.c_str(), _file.c_str()) == 0);
        }
        _isPublished = true;
        const fs::path folder = _file.has_parent_path() ? _file.parent_path() : ".";
        fsync(Descriptor(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)));
        Require(_stream.Close());
    }

private:
    int Open(mode_t mode) {
        static std::atomic<int> count = 0;
        int stream = -1;
        do {
            _path = _file.string() + std::string(NewEnding) + std::to_string(getpid()) + '-' +
                    std::to_string(++count);
            stream = open(_path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
        } while (stream < 0 && errno == EEXIST);
        Require(stream >= 0);
        flock(stream, LOCK_EX);
        return stream;
    }
    void Require(bool isDone) const {
        if (!isDone)
            throw fs::filesystem_error("cannot write the file", _file,
                                       std::error_code(errno, std::generic_category()));
    }

    fs::path _file, _path;
    Descriptor _stream;
    bool _isPublished = false;
};

// The program's own files can open the player's accounts, so they are for nobody else's eyes.
mode_t ModeOf(const fs::path& file) { return file.native().starts_with(DataFolder().native()) ? 0600 : 0666; }

void Replace(const fs::path& file, mode_t mode, std::string_view content) {
    if (content.size() > LargestBytes)
        throw fs::filesystem_error("cannot write the file", file,
                                   std::make_error_code(std::errc::file_too_large));
    if (file.has_parent_path()) fs::create_directories(file.parent_path());
    NewFile fresh(file, mode);
    fresh.Write(content);
    fresh.Publish();
}

// A shared folder may hold the player's own files, and one of those may end with ".new2".
bool IsNewFile(const fs::path& file) {
    const std::string ending = file.extension().string();
    return ending.starts_with(NewEnding) && ending.find('-') != ending.npos &&
           std::all_of(ending.begin() + NewEnding.size(), ending.end(),
                       [](char letter) { return letter == '-' || (letter >= '0' && letter <= '9'); });
}

}  // namespace

void ReplaceFile(const fs::path& file, std::string_view content) { Replace(file, ModeOf(file), content); }

void ReplaceFileBehindLink(const fs::path& file, std::string_view content) {
    // A link may lead nowhere, or to what must never be replaced, such as a device.
    std::error_code leadsNowhere;
    const bool isElsewhere = fs::is_symlink(file, leadsNowhere) && fs::is_regular_file(file, leadsNowhere);
    const fs::path real = isElsewhere ? fs::canonical(file, leadsNowhere) : file;
    Replace(real.empty() ? file : real, ModeOf(file), content);
}

void RemoveLeftovers(const fs::path& folder) {
    std::error_code error;
    constexpr auto Options = fs::directory_options::skip_permission_denied;
    for (fs::recursive_directory_iterator file(folder, Options, error), end; !error && file != end;
         file.increment(error))
        RemoveLeftover(file->path());
}

void RemoveLeftover(const fs::path& file) {
    std::error_code error;
    if (!IsNewFile(file) || !fs::is_regular_file(fs::symlink_status(file, error))) return;
    // A program that still writes the file holds its lock.
    const Descriptor leftover(open(file.c_str(), O_RDONLY | O_CLOEXEC));
    if (leftover.IsOpen() && flock(leftover, LOCK_EX | LOCK_NB) == 0) fs::remove(file, error);
}

void PutAside(const fs::path& file) {
    std::error_code error;
    for (int number = 1; fs::exists(fs::symlink_status(file, error)); ++number) {
        const fs::path aside = file.string() + ".damaged" + (number > 1 ? std::to_string(number) : "");
        if (fs::exists(fs::symlink_status(aside, error))) continue;
        return fs::rename(file, aside);
    }
}

std::optional<std::string> ReadFile(const fs::path& file) {
    std::error_code ignored;
    return TryReadFile(file, ignored);
}

std::optional<std::string> TryReadFile(const fs::path& file, std::error_code& hindrance) {
    // A pipe in a file's place would wait for somebody to write into it, and a device may never end.
    const Descriptor source(open(file.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
    if (!source.IsOpen()) {
        constexpr std::array NothingToRead = {ENOENT, ENOTDIR, ELOOP, ENAMETOOLONG, ENXIO, ENODEV};
        if (std::ranges::find(NothingToRead, errno) == NothingToRead.end())
            hindrance.assign(errno, std::generic_category());
        return std::nullopt;
    }
    struct stat facts {};
    if (fstat(source, &facts) != 0 || !S_ISREG(facts.st_mode) || size_t(facts.st_size) > LargestBytes)
        return std::nullopt;
    std::string content;
    content.reserve(size_t(facts.st_size));
    char chunk[1 << 16];
    for (ssize_t length; (length = read(source, chunk, sizeof chunk)) != 0;) {
        if (length > 0) {
            content.append(chunk, size_t(length));
        } else if (errno != EINTR) {
            hindrance.assign(errno, std::generic_category());
            return std::nullopt;
        }
    }
    return content;
}

FolderLock::FolderLock(const fs::path& folder)
    : _descriptor(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    constexpr std::chrono::milliseconds Longest(10'000), Step(5);
    if (_descriptor < 0) return;
    for (auto waited = Step; waited < Longest; waited += Step) {
        if (flock(_descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
        std::this_thread::sleep_for(Step);
    }
}

FolderLock::~FolderLock() {
    if (_descriptor >= 0) close(_descriptor);
}

}  // namespace Vantle
