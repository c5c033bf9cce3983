#pragma once

#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "common/logging/LoggerAbstract.h"

namespace Veskaran::Common {

// Holds the lines of other threads until the main thread takes them.
class LoggerInternalBuffer {
public:
    struct LogLine {
        LogType Type;
        std::string Line;
    };

    void Open() {
        const std::lock_guard guard(_lock);
        _isOpen = true;
    }
    // False while nobody would take the line.
    bool Add(LogType type, const std::string& line) {
        const std::lock_guard guard(_lock);
        if (_isOpen) _lines.push_back({type, line});
        return _isOpen;
    }
    std::vector<LogLine> TakeAll() {
        const std::lock_guard guard(_lock);
        return std::exchange(_lines, {});
    }
    std::vector<LogLine> Close() {
        const std::lock_guard guard(_lock);
        _isOpen = false;
        return std::exchange(_lines, {});
    }

private:
    std::mutex _lock;
    std::vector<LogLine> _lines;
    bool _isOpen = false;
};

}  // namespace Veskaran::Common
