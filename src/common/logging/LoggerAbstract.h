#pragma once

#include <string_view>
#include <vector>

#include "vantle/core/EngineLog.h"

namespace Veskaran::Common {

using Vantle::LogType;

// Whether a line of this kind tells of an error.
constexpr bool IsError(LogType type) {
    return type == LogType::Error || type == LogType::Assert || type == LogType::Exception;
}

// A place where log lines go. Used on the main thread only.
class LoggerAbstract {
public:
    virtual ~LoggerAbstract() = default;

    virtual void WriteLine(LogType logType, std::string_view line) = 0;
    virtual void Flush() {}
};

// Several places in the order of their addition. It doesn't own them.
class LoggerCollection : public LoggerAbstract {
public:
    void Add(LoggerAbstract* logger) {
        if (logger) _loggers.push_back(logger);
    }
    void WriteLine(LogType logType, std::string_view line) override {
        for (LoggerAbstract* logger : _loggers) logger->WriteLine(logType, line);
    }
    void Flush() override {
        for (LoggerAbstract* logger : _loggers) logger->Flush();
    }

private:
    std::vector<LoggerAbstract*> _loggers;
};

}  // namespace Veskaran::Common
