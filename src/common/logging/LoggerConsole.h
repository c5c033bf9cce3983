#pragma once

#include <cstdio>

#include "common/logging/LoggerAbstract.h"

namespace Veskaran::Common {

// Writes to standard output or standard error.
class LoggerConsole : public LoggerAbstract {
public:
    explicit LoggerConsole(std::FILE* stream) : _stream(stream) {}
    void WriteLine(LogType, std::string_view line) override {
        std::fprintf(_stream, "%.*s\n", int(line.size()), line.data());
    }

private:
    std::FILE* _stream;
};

// For a console window of the app's own. No platform has one yet, so its lines go nowhere.
class LoggerConsoleWindow : public LoggerAbstract {
public:
    void WriteLine(LogType, std::string_view) override {}
};

// Hands lines to the engine's own log, except while another is on its way there.
class LoggerVantle : public LoggerAbstract {
public:
    static bool IsWriting() { return _isWriting; }
    void WriteLine(LogType logType, std::string_view line) override {
        if (_isWriting) return;
        _isWriting = true;
        Vantle::EngineLog::Write(logType, line);
        _isWriting = false;
    }

private:
    inline static bool _isWriting = false;
};

}  // namespace Veskaran::Common
