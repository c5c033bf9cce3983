#pragma once

#include <deque>
#include <ostream>
#include <string>

#include "common/logging/LoggerAbstract.h"

namespace Veskaran::Common {

// Keeps about the last ten megabytes of lines, for builds without a log file.
class LoggerMemory : public LoggerAbstract {
public:
    static constexpr size_t MaxMemorySize = 10 * 1024 * 1024;

    void WriteLine(LogType logType, std::string_view line) override;
    // Every line that is held, the oldest first, with a question mark for each character outside ASCII.
    void CopyToStream(std::ostream& stream) const;

private:
    std::deque<std::string> _logLines;
    size_t _memorySize = 0;
};

}  // namespace Veskaran::Common
