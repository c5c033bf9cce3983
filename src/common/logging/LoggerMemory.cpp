/*
 * Queues lines with a running byte count; writing drops the oldest, copying leaves them all in
 * place.
 */
#include "common/logging/LoggerMemory.h"

#include "common/text/Utf.h"

namespace Veskaran::Common {

void LoggerMemory::WriteLine(LogType, std::string_view line) {
    // Room is made before the append, so the total may exceed the limit by the newest line.
    while (_memorySize > MaxMemorySize && !_logLines.empty()) {
        _memorySize -= _logLines.front().size();
        _logLines.pop_front();
    }
    _logLines.push_back(std::string(line) + '\n');
    _memorySize += _logLines.back().size();
}

void LoggerMemory::CopyToStream(std::ostream& stream) const {
    for (const std::string& line : _logLines)
        for (const char16_t unit : ToUtf16(line)) stream.put(unit < 0x80 ? char(unit) : '?');
}

}  // namespace Veskaran::Common
