/*
 * Takes finished lines and spreads them over the sinks, through one collection for warnings and
 * one for errors. Only the thread that set up the service writes at once; lines from other threads
 * wait in a shared buffer until OnUpdate, or the end of the service, writes them out. Set-up
 * therefore marks its thread, opens the buffer and then creates the sinks, and the end runs that
 * backwards: it closes the buffer, writes the rest and flushes before it gives up the mark. The
 * path of the main log is stored in the preferences, so that the next run can find it.
 */
#include "common/logging/LogService.h"

#include <unistd.h>

#include <array>
#include <atomic>
#include <utility>

#include "common/core/CommandLine.h"
#include "common/core/LocalTime.h"
#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "common/logging/LoggerConsole.h"
#include "common/logging/LoggerFile.h"
#include "common/logging/LoggerMemory.h"
#include "common/logging/LoggerScreen.h"
#include "common/text/ParseNumber.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Device.h"
#include "vantle/core/Preferences.h"
#include "vantle/input/Keyboard.h"

namespace Veskaran::Common {
namespace {

constexpr const char* LastPathKey = "LOG_LAST_FILE_PATH";
constexpr float SecondsPerFlush = 1;

// The service on the thread that created it, and null on all others and when there is none.
thread_local LogService* serviceOfMainThread = nullptr;

std::atomic<bool> isLoggingEnabled = true;
// While it is false every area is on.
std::atomic<bool> isUp = false;
std::array<std::atomic<bool>, size_t(LogTag::Count)> isTagEnabled;

// Preferences that somebody has sent may name any file of the player's, and the previous log goes along with
// a report.
bool IsOwnLog(const std::filesystem::path& file) {
    const auto given = CommandLine::GetCommandLineArgString("-log");
    // Only files directly in the logs folder count, not those in folders below it, besides the
    // very path given with "-log".
    return file.parent_path() == Vantle::DataFolder() / "logs" || (given && file == *given);
}

// Never destroyed, since other threads may log to the last.
LoggerInternalBuffer& OtherThreadsLines() {
    static LoggerInternalBuffer& lines = *new LoggerInternalBuffer;
    return lines;
}

}  // namespace

void LogService::SetEnableLogging(bool enable) { isLoggingEnabled = enable; }

bool LogService::IsLogTagEnabled(LogTag tag) {
    if (!isLoggingEnabled) return false;
    // The table holds nothing useful before set-up, so until then a tag is let through.
    if (tag == LogTag::None || !isUp) return true;
    return size_t(tag) < isTagEnabled.size() && isTagEnabled[size_t(tag)];
}

// Only switches areas on. One taken out of EnableLogTags stays on until a new service clears the
// table.
void LogService::EnableTags() const {
    for (const LogTag tag : EnableLogTags)
        if (size_t(tag) < isTagEnabled.size()) isTagEnabled[size_t(tag)] = true;
}

bool LogService::IsUp() { return isUp; }

bool LogService::Write(LogType type, const std::string& line) {
    // The pointer is thread-local, so this needs no lock. The result tells WriteError whether the
    // line was written here or only passed on.
    if (LogService* service = serviceOfMainThread) {
        service->CollectionFor(type).WriteLine(type, line);
        EventLine.Raise(type, line);
        return true;
    }
    // The buffer is emptied on the main thread, so the line must carry the id of its own thread.
    // The main thread takes this way too while there is no service.
    const std::string marked = line + " (thread: " + std::to_string(gettid()) + ")";
    if (!OtherThreadsLines().Add(type, marked)) std::fprintf(stderr, "%s\n", line.c_str());
    return false;
}

void LogService::WriteError(LogTag tag, LogErrorType type, const std::string& text, const std::string& line) {
    // Errors from other threads stop here: they are not counted and raise no EventError, only
    // EventLine once they are written out.
    if (!Write(LogType::Error, line)) return;
    ++_numErrors;
    // Errors don't wait for the periodic flush, so that the last ones before a crash are not lost.
    serviceOfMainThread->_allError.Flush();
    // An error that a subscriber logs is written, but not announced.
    if (_inEventErrorRaiseCount > 0) return;
    ++_inEventErrorRaiseCount;
    EventError.Raise(tag, type, text);
    --_inEventErrorRaiseCount;
}

void LogService::InitSingletonInstance() {
    // Taken once, so that the log, warnings and errors files are all given the same time.
    _startTime = LocalTimeNow();
    // The table outlives a service, so what an earlier one switched on is cleared first. It must
    // be filled before isUp makes IsLogTagEnabled read it.
    for (auto& isEnabled : isTagEnabled) isEnabled = false;
    EnableTags();
    serviceOfMainThread = this;
    OtherThreadsLines().Open();
    isUp = true;

    const Collections all = {&_allWarn, &_allError};
    if (_outputs.File) {
        OpenLogFile(all);
        if (_outputs.WarningsFile) _writeToWarningsFile = AddFile("warnings", "-warnings", {&_allWarn});
        if (_outputs.ErrorsFile) _writeToErrorsFile = AddFile("errors", "-errors", {&_allError});
    } else {
        // Stands in for the file, so that CopyToStream has lines to copy. Set-up fills either
        // _writeToFile or _writeToMemory, never both.
        _writeToMemory = AddSink(std::make_unique<LoggerMemory>(), all);
    }
    if (_outputs.Screen && !Platform::IsMarketing())
        _writeToScreen = AddSink(std::make_unique<LoggerScreen>(Vantle::Device::Current().ScreenHeight), all);
    if (_outputs.Console) AddSink(std::make_unique<LoggerConsole>(stderr), all);
    if (_outputs.EngineLog) AddSink(std::make_unique<LoggerVantle>(), all);
}

template <class Sink>
Sink* LogService::AddSink(std::unique_ptr<Sink> sink, Collections collections) {
    Sink* added = sink.get();
    // _sinks owns the sink and the collections hold plain pointers, which is why one sink can hang
    // on both collections.
    _sinks.push_back(std::move(sink));
    for (LoggerCollection* collection : collections) collection->Add(added);
    return added;
}

LoggerFile* LogService::AddFile(const std::string& logName, std::string_view pathFlag,
                                Collections collections) {
    auto file = std::make_unique<LoggerFile>(logName, Vantle::DataFolder() / "logs", _startTime);
    if (const auto path = CommandLine::GetCommandLineArgString(pathFlag)) {
        // A path from the command line is final: the file stays out of _namedFiles, so SetName
        // leaves it alone.
        file->SetPath(*path);
    } else {
        file->SetName("");
        _namedFiles.push_back(file.get());
    }
    return AddSink(std::move(file), collections);
}

void LogService::OpenLogFile(Collections collections) {
    _writeToFile = AddFile("log", "-log", collections);
    // Must be read before RememberPath stores this run's path under the same key.
    _lastLogFilePath = Vantle::Preferences::GetString(LastPathKey);
    if (!IsOwnLog(_lastLogFilePath)) _lastLogFilePath.clear();
    // A phone has no room for old logs.
    std::error_code ignored;
    // Consoles fall under this test as well; only Steam and DRMFree keep the old file.
    if (!Platform::IsStandalonePlatform() && HasLastLogFile())
        std::filesystem::remove(_lastLogFilePath, ignored);
    // Holds only because the main log is the first file added: an empty list then means that
    // "-log" gave its path.
    _isPathOverridden = _namedFiles.empty();
    RememberPath();
    _writeToFile->EventMaxLogSizeExceeded.Add(this, &LogService::OnMaxLogSizeExceeded);
    ReadMaxLogSize();
}

void LogService::ReadMaxLogSize() {
    const auto value = CommandLine::GetCommandLineArgString("-max_log_size");
    if (!value) return;
    const auto size = ParseNumber<int64_t>(*value);
    // The file is already a sink by now, so this warning lands in the log itself.
    if (!size) return Log::Warn("The log has its usual limit, since \"{0}\" is no number of bytes", *value);
    _writeToFile->SetMaxLogSize(*size);
}

void LogService::OnMaxLogSizeExceeded() {
    // A message that a subscriber logs leads here again.
    if (std::exchange(_isRaisingMaxLogSizeExceeded, true)) return;
    EventOnceMaxLogSizeExceeded.Raise();
    // The file may report its size again later, but by then no subscriber is left to hear it.
    EventOnceMaxLogSizeExceeded.Clear();
    _isRaisingMaxLogSizeExceeded = false;
}

void LogService::DestroySingletonInstance() {
    // A duplicate object, which never became the service of this thread, must not close the buffer
    // or flush here.
    if (serviceOfMainThread != this) return;
    // Written while the service is still marked, so that lines which EventLine subscribers log in
    // reply reach the sinks as well.
    WriteLines(OtherThreadsLines().Close());
    FlushSinks();
    isUp = false;
    serviceOfMainThread = nullptr;
}

void LogService::OnStart() { StartRoutine(FlushPeriodically()); }

Vantle::Routine LogService::FlushPeriodically() {
    while (true) {
        // Real seconds, so that lines still reach the file while the game is paused.
        co_await Vantle::RealSeconds(SecondsPerFlush);
        FlushSinks();
    }
}

void LogService::OnUpdate() {
    using Vantle::Key;
    using Vantle::Keyboard;
    // Repeated each frame so that areas added to EnableLogTags while running take effect.
    EnableTags();
    // A line from another thread can thus stand after main-thread lines of the same frame that
    // were logged later.
    WriteLines(OtherThreadsLines().TakeAll());
    if (Keyboard::WentDown(Key::L) && Keyboard::IsControlDown() && Keyboard::IsShiftDown()) FlushSinks();
}

void LogService::OnDrawGui(Vantle::ImmediateGui& gui) {
    if (_writeToScreen && EnableLogToScreen) _writeToScreen->Draw(gui);
}

void LogService::WriteLines(const std::vector<LoggerInternalBuffer::LogLine>& lines) {
    for (const auto& [type, line] : lines) {
        CollectionFor(type).WriteLine(type, line);
        // Subscribers hear of other threads' lines here, on the main thread.
        EventLine.Raise(type, line);
    }
}

void LogService::FlushSinks() {
    // Each sink hangs on at least one of these two collections, so flushing both reaches them all.
    _allWarn.Flush();
    _allError.Flush();
}

void LogService::Flush() {
    if (serviceOfMainThread) serviceOfMainThread->FlushSinks();
}

void LogService::SetName(const std::string& name) {
    for (LoggerFile* file : _namedFiles) file->SetName(name);
    // The new name changes the file's path, and the next run looks under the stored one.
    RememberPath();
}

void LogService::SetPath(const std::filesystem::path& path) {
    if (!_writeToFile) return;
    _writeToFile->SetPath(path);
    RememberPath();
}

void LogService::SetPathWarnings(const std::filesystem::path& path) {
    // Not stored in the preferences, unlike the path of the main log.
    if (_writeToWarningsFile) _writeToWarningsFile->SetPath(path);
}

void LogService::SetPathErrors(const std::filesystem::path& path) {
    if (_writeToErrorsFile) _writeToErrorsFile->SetPath(path);
}

void LogService::ShowConsole() {
    // A second call adds no second window, which would show each line twice.
    if (_outputs.Window && !_writeToWindow)
        _writeToWindow = AddSink(std::make_unique<LoggerConsoleWindow>(), {&_allWarn, &_allError});
}

void LogService::RememberPath() const {
    if (_writeToFile) Vantle::Preferences::SetString(LastPathKey, _writeToFile->FilePath().string());
}

std::filesystem::path LogService::OutputFilePath() const {
    return _writeToFile ? _writeToFile->FilePath() : "log.txt";
}

bool LogService::HasLastLogFile() const {
    // The command line may have sent the lines to a device, a pipe or a link, which are not the log's to read
    // or to delete.
    std::error_code ignored;
    // symlink_status looks at the link itself, so a link to a regular file does not pass.
    return _outputs.File && std::filesystem::symlink_status(_lastLogFilePath, ignored).type() ==
                                std::filesystem::file_type::regular;
}

bool LogService::CopyToStream(std::ostream& stream, bool copyLastLogFile, std::optional<int> maxSize) {
    // Fails on other threads and after the service has ended. maxSize limits the copies of files,
    // not that of the memory log.
    if (serviceOfMainThread != this || (copyLastLogFile && !HasLastLogFile())) return false;
    if (copyLastLogFile)
        CopyFileToStream(_lastLogFilePath, stream, maxSize);
    else if (_writeToFile)
        _writeToFile->CopyToStream(stream, maxSize);
    else
        _writeToMemory->CopyToStream(stream);
    return true;
}

}  // namespace Veskaran::Common
