#include "common/logging/LoggerFile.h"

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "common/logging/Log.h"
#include "common/util/Paths.h"

namespace Veskaran::Common {
namespace fs = std::filesystem;

void LoggerFile::SetName(const std::string& name) {
    const std::string validName = MakeValidFileName(name);
    SetPath(_outputDirectory / Format(validName.empty() ? "{2}_{0:yyyy-MM-dd_hh-mm-ss-tt}.txt"
                                                        : "{1}_{2}_{0:yyyy-MM-dd_hh-mm-ss-tt}.txt",
                                      _startTime, validName, _logName));
}

void LoggerFile::SetPath(const fs::path& path) {
    if (path == _filePath) return;
    Close();
    const fs::path previous = std::exchange(_filePath, path);
    // If the old lines can't be moved, the new ones begin a file of their own.
    std::error_code ignored;
    fs::create_directories(path.parent_path(), ignored);
    if (!previous.empty()) fs::rename(previous, path, ignored);
    Open();
}

void LoggerFile::Close() {
    _file.close();
    _isOpen = false;
}

void LoggerFile::Open() {
    _isOpen = true;
    _openFailed = false;
}

bool LoggerFile::OpenFile() {
    if (_openFailed) return false;
    std::error_code ignored;
    fs::create_directories(_filePath.parent_path(), ignored);
    _file.clear();
    _file.open(_filePath, std::ios::app | std::ios::binary);
    if (_file) {
        // The size counts what an earlier run or name has left; a device has no end to go to.
        _file.seekp(0, std::ios::end);
        _file.clear();
        return true;
    }
    // Set first, since the report comes back to this sink.
    _openFailed = true;
    Log::Error("Log {0}: failed to open log file: {1}, {2}", _logName, _filePath.string(),
               std::strerror(errno));
    return false;
}

void LoggerFile::BeginAnew() {
    _file.close();
    std::error_code ignored;
    fs::resize_file(_filePath, 0, ignored);
    if (OpenFile()) _file << "The log was too long and begins anew\n";
    EventMaxLogSizeExceeded.Raise();
}

void LoggerFile::WriteLine(LogType, std::string_view line) {
    if (!_isOpen || (!_file.is_open() && !OpenFile())) return;
    if (_maxLogSize > 0 && _file.tellp() > _maxLogSize) BeginAnew();
    _file << line << '\n';
    _file.clear();
}

void LoggerFile::Flush() {
    _file.flush();
    // A line that a full disk doesn't take now waits for the next time, and so do the lines after it.
    _file.clear();
}

void LoggerFile::CopyToStream(std::ostream& stream, std::optional<int> maxSize) {
    Flush();
    std::error_code ignored;
    if (fs::status(_filePath, ignored).type() == fs::file_type::not_found) return;  // no line has come yet
    CopyFileToStream(_filePath, stream, maxSize);
}

void CopyFileToStream(const fs::path& file, std::ostream& stream, std::optional<int> maxSize) {
    std::ifstream source(file, std::ios::binary | std::ios::ate);
    if (!source)
        throw fs::filesystem_error("cannot read the file", file,
                                   std::error_code(errno, std::generic_category()));
    const int64_t length = source.tellg();
    source.seekg(maxSize ? std::max<int64_t>(length - *maxSize, 0) : 0);
    char buffer[4096];
    while (source.read(buffer, sizeof buffer), source.gcount() > 0) stream.write(buffer, source.gcount());
}

}  // namespace Veskaran::Common
