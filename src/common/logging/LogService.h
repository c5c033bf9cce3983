#pragma once

#include <cstdint>
#include <ctime>
#include <filesystem>
#include <initializer_list>
#include <memory>
#include <optional>
#include <ostream>
#include <string>
#include <string_view>
#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/logging/LogTag.h"
#include "common/logging/LoggerAbstract.h"
#include "common/logging/LoggerInternalBuffer.h"
#include "common/weak/WeakEvent.h"

namespace Veskaran::Common {

class LoggerConsoleWindow;
class LoggerFile;
class LoggerMemory;
class LoggerScreen;

// The places to which a build writes its log.
struct LogOutputs {
    bool File = true;  // else the memory
    bool WarningsFile = false;
    bool ErrorsFile = false;
    bool Console = false;
    bool Window = false;  // once it is asked for
    bool Screen = false;
    bool EngineLog = false;
};

// Stands behind the entry points of Log: it owns the places where lines go, flushes them once a second and
// after every error, and writes the lines of other threads once a frame. The thread that creates it is the
// main thread. Until then, and after its end, lines go to standard error.
class LogService : public SceneBehaviourSingleton<LogService> {
public:
    explicit LogService(const LogOutputs& outputs = {}) : _outputs(outputs) {}

    // Settings of the template. Areas may be added at any time.
    bool EnableLogToScreen = true;
    std::vector<LogTag> EnableLogTags{LogTag::Vantle,
                                      LogTag::AI,
                                      LogTag::Dice,
                                      LogTag::Combat,
                                      LogTag::Game,
                                      LogTag::KingsDec,
                                      LogTag::NetworkGame,
                                      LogTag::Matchmaking,
                                      LogTag::Peril,
                                      LogTag::Explore,
                                      LogTag::Player,
                                      LogTag::TileEncounter,
                                      LogTag::GameplayVisualization,
                                      LogTag::TurnManager,
                                      LogTag::Gameplay,
                                      LogTag::SaveGame,
                                      LogTag::Animation};

    // After an error is written on the main thread: its area, its kind and its text with the stack trace.
    inline static WeakEvent<LogTag, LogErrorType, const std::string&> EventError;
    // Each line as the main thread writes it, for those who only watch: they log nothing.
    inline static WeakEvent<LogType, const std::string&> EventLine;
    // Once, when the log file has first grown past its limit and begun anew.
    inline static WeakEvent<> EventOnceMaxLogSizeExceeded;

    // The master switch of the areas.
    static void SetEnableLogging(bool enable);
    static bool IsLogTagEnabled(LogTag tag);
    // The errors written on the main thread since the start.
    static int NumErrors() { return _numErrors; }
    // Whether the command line gave the log file's path.
    static bool IsPathOverridden() { return _isPathOverridden; }

    // Renames the log file, lines included. The name comes before the log's own and may be empty.
    void SetName(const std::string& name);
    void SetPath(const std::filesystem::path& path);
    // The paths of the files that hold only warnings or errors, if there are any.
    void SetPathWarnings(const std::filesystem::path& path);
    void SetPathErrors(const std::filesystem::path& path);
    std::filesystem::path OutputFilePath() const;
    // The path of the previous run's log.
    const std::filesystem::path& GetLastLogFilePath() const { return _lastLogFilePath; }
    bool HasLastLogFile() const;
    // Copies the present log or the previous one, or its last bytes. False when there is none, and on threads
    // other than the main thread. Throws std::filesystem::filesystem_error when the file can't be read.
    bool CopyToStream(std::ostream& stream, bool copyLastLogFile, std::optional<int> maxSize = {});

    // Opens the console window, where the build may have one.
    void ShowConsole();

    // On the main thread only; elsewhere it does nothing.
    static void Flush();

    // For the entry points of Log.
    static bool IsUp();
    // A line of another thread waits for the next frame. Returns whether the line was written at once.
    static bool Write(LogType type, const std::string& line);
    // Counts, writes and flushes an error, then announces it.
    static void WriteError(LogTag tag, LogErrorType type, const std::string& text, const std::string& line);

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDrawGui(Vantle::ImmediateGui& gui) override;
    void OnSceneLoaded() override { FlushSinks(); }
    void OnQuit() override { FlushSinks(); }

private:
    using Collections = std::initializer_list<LoggerCollection*>;

    template <class Sink>
    Sink* AddSink(std::unique_ptr<Sink> sink, Collections collections);
    // The path comes from the command line if it has the flag.
    LoggerFile* AddFile(const std::string& logName, std::string_view pathFlag, Collections collections);
    void OpenLogFile(Collections collections);
    void ReadMaxLogSize();
    void OnMaxLogSizeExceeded();
    void EnableTags() const;
    void RememberPath() const;

    LoggerCollection& CollectionFor(LogType type) { return IsError(type) ? _allError : _allWarn; }
    void WriteLines(const std::vector<LoggerInternalBuffer::LogLine>& lines);
    void FlushSinks();
    Vantle::Routine FlushPeriodically();

    inline static int _numErrors = 0;
    inline static bool _isPathOverridden = false;
    inline static int _inEventErrorRaiseCount = 0;
    bool _isRaisingMaxLogSizeExceeded = false;

    LogOutputs _outputs;
    std::tm _startTime{};
    std::filesystem::path _lastLogFilePath;
    std::vector<std::unique_ptr<LoggerAbstract>> _sinks;
    LoggerCollection _allWarn;
    LoggerCollection _allError;
    // Among the sinks, or null.
    LoggerFile* _writeToFile = nullptr;
    LoggerFile* _writeToWarningsFile = nullptr;
    LoggerFile* _writeToErrorsFile = nullptr;
    LoggerMemory* _writeToMemory = nullptr;
    LoggerScreen* _writeToScreen = nullptr;
    LoggerConsoleWindow* _writeToWindow = nullptr;
    std::vector<LoggerFile*> _namedFiles;  // those whose path the command line doesn't give
};

}  // namespace Veskaran::Common
