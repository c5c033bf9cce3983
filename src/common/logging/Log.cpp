#include "common/logging/Log.h"

#include "common/core/LocalTime.h"
#include "common/logging/LogService.h"
#include "common/logging/StackTrace.h"

using Veskaran::Common::Format;
using Veskaran::Common::LogService;
using Veskaran::Common::LogType;

namespace {

std::string MessageText(std::string_view message,
                        std::initializer_list<Veskaran::Common::FormatArgument> arguments) {
    return arguments.size() == 0 ? std::string(message) : Veskaran::Common::FormatText(message, arguments);
}

}  // namespace

bool Log::IsLogTagEnabled(LogTag tag) { return LogService::IsLogTagEnabled(tag); }

std::string Log::FormatMessage(std::string_view prefix, LogTag tag, std::string_view text) {
    return Format("{0:H:mm:ss}: {1}{2}{3}{4}", Veskaran::Common::LocalTimeNow(), prefix,
                  tag == LogTag::None ? "" : Veskaran::NameOf(tag), tag == LogTag::None ? "" : ": ", text);
}

void Log::WriteWarning(LogTag tag, std::string_view message, Arguments arguments) {
    LogService::Write(LogType::Warning, FormatMessage("Warning: ", tag, MessageText(message, arguments)));
}

void Log::WriteError(LogTag tag, LogErrorType type, bool withStack, std::string_view message,
                     Arguments arguments) {
    std::string text = MessageText(message, arguments);
    if (withStack && LogService::IsUp()) text += "\n" + Veskaran::Common::StackTrace(1);
    LogService::WriteError(tag, type, text, FormatMessage("ERROR: ", tag, text));
}

void Log::WriteFatalError(std::string_view message, Arguments arguments) {
    const std::string text = MessageText(message, arguments);
    LogService::Write(LogType::Error, text);
    throw FatalErrorException(text);
}

void Log::Flush() { LogService::Flush(); }
