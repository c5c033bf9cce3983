/*
 * Turns a message and its arguments into a finished line and hands it to LogService. Control signs
 * are replaced after formatting, so those that come in with an argument are caught too. Warnings
 * and errors then get the time, prefix and tag.
 */
#include "common/logging/Log.h"

#include "common/core/LocalTime.h"
#include "common/logging/LogService.h"
#include "common/logging/StackTrace.h"

using Veskaran::Common::Format;
using Veskaran::Common::LogService;
using Veskaran::Common::LogType;

namespace {

// Others' names and texts may hold signs that steer the terminal in which somebody reads the log. Those
// beyond ASCII come as two bytes.
void ReplaceControls(std::string& text) {
    for (size_t at = 0; at < text.size(); ++at) {
        const auto letter = uint8_t(text[at]);
        const uint8_t next = at + 1 < text.size() ? uint8_t(text[at + 1]) : 0;
        // A lone carriage return is replaced, as it would let the following text overwrite the
        // start of the line. An escape sequence such as ESC [31m ends up as "?[31m".
        const bool isLayout = letter == '\n' || letter == '\t' || (letter == '\r' && next == '\n');
        if ((letter < ' ' && !isLayout) || letter == 0x7F)
            text[at] = '?';
        else if (letter == 0xC2 && next >= 0x80 && next < 0xA0)
            text[at] = text[at + 1] = '?';
    }
}

std::string MessageText(std::string_view message,
                        std::initializer_list<Veskaran::Common::FormatArgument> arguments) {
    std::string text =
        arguments.size() == 0 ? std::string(message) : Veskaran::Common::FormatText(message, arguments);
    ReplaceControls(text);
    return text;
}

}  // namespace

bool Log::IsLogTagEnabled(LogTag tag) { return LogService::IsLogTagEnabled(tag); }

std::string Log::FormatMessage(std::string_view prefix, LogTag tag, std::string_view text) {
    // Without a tag a line reads "9:05:07: Warning: text"; with one, its name and a colon come
    // before the text.
    return Format("{0:H:mm:ss}: {1}{2}{3}{4}", Veskaran::Common::LocalTimeNow(), prefix,
                  tag == LogTag::None ? "" : Veskaran::NameOf(tag), tag == LogTag::None ? "" : ": ", text);
}

void Log::WriteWarning(LogTag tag, std::string_view message, Arguments arguments) {
    LogService::Write(LogType::Warning, FormatMessage("Warning: ", tag, MessageText(message, arguments)));
}

void Log::WriteError(LogTag tag, LogErrorType type, bool withStack, std::string_view message,
                     Arguments arguments) {
    std::string text = MessageText(message, arguments);
    // Added before the line is built, so both the line and the bare text for EventError
    // subscribers carry the stack.
    if (withStack && LogService::IsUp()) text += "\n" + Veskaran::Common::StackTrace(1);
    LogService::WriteError(tag, type, text, FormatMessage("ERROR: ", tag, text));
}

void Log::WriteFatalError(std::string_view message, Arguments arguments) {
    const std::string text = MessageText(message, arguments);
    // Goes through Write, not WriteError, so it is neither counted nor announced as an error. It
    // is written even when logging is disabled.
    LogService::Write(LogType::Error, text);
    throw FatalErrorException(text);
}

void Log::Flush() { LogService::Flush(); }
