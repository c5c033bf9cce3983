#include "common/logging/Log.h"

#include <cstdio>

namespace {

std::string MessageText(std::string_view message,
                        std::initializer_list<Veskaran::Common::FormatArgument> arguments) {
    return arguments.size() == 0 ? std::string(message) : Veskaran::Common::FormatText(message, arguments);
}

}  // namespace

bool Log::IsLogTagEnabled(LogTag) { return true; }

void Log::WriteWarning(LogTag tag, std::string_view message, Arguments arguments) {
    std::fprintf(stderr, "Warning: %s: %s\n", Veskaran::NameOf(tag).c_str(),
                 MessageText(message, arguments).c_str());
}

void Log::WriteError(LogTag tag, LogErrorType, bool, std::string_view message, Arguments arguments) {
    std::fprintf(stderr, "ERROR: %s: %s\n", Veskaran::NameOf(tag).c_str(),
                 MessageText(message, arguments).c_str());
}

void Log::WriteFatalError(std::string_view message, Arguments arguments) {
    throw FatalErrorException(MessageText(message, arguments));
}
