#pragma once

#include <ctime>
#include <filesystem>
#include <fstream>
#include <optional>
#include <string>

#include "common/logging/LoggerAbstract.h"
#include "common/weak/WeakEvent.h"

namespace Veskaran::Common {

// A log file that follows its name: what was written so far moves along. Lines are dropped while it is closed
// and after it could not be opened, which is reported once. It begins anew beyond its greatest size, since
// other players can make the game log without end.
class LoggerFile : public LoggerAbstract {
public:
    // The log name, such as "log", and the start time make up the file's name.
    LoggerFile(std::string logName, std::filesystem::path outputDirectory, const std::tm& startTime)
        : _logName(std::move(logName)), _outputDirectory(std::move(outputDirectory)), _startTime(startTime) {}

    const std::filesystem::path& FilePath() const { return _filePath; }
    bool IsOpen() const { return _isOpen; }

    // Names the file in the output directory; the name comes first and may be empty.
    void SetName(const std::string& name);
    // The sink is open afterwards.
    void SetPath(const std::filesystem::path& path);
    void Close();
    void Open();

    void WriteLine(LogType logType, std::string_view line) override;
    void Flush() override;

    // The whole file, or its last bytes.
    void CopyToStream(std::ostream& stream, std::optional<int> maxSize);

    // In bytes; 0 or less means no limit.
    void SetMaxLogSize(int64_t size) { _maxLogSize = size; }
    // Each time that the file has begun anew.
    WeakEvent<> EventMaxLogSizeExceeded;

private:
    bool OpenFile();
    void BeginAnew();

    std::string _logName;
    std::filesystem::path _outputDirectory;
    std::tm _startTime;
    std::filesystem::path _filePath;
    std::ofstream _file;
    bool _isOpen = false;
    bool _openFailed = false;
    int64_t _maxLogSize = 10 * 1024 * 1024;
};

// Throws std::filesystem::filesystem_error when the file can't be read.
void CopyFileToStream(const std::filesystem::path& file, std::ostream& stream, std::optional<int> maxSize);

}  // namespace Veskaran::Common
