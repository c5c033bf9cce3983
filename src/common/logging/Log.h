#pragma once

#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>

#include "common/logging/LogTag.h"
#include "common/text/Format.h"

// Raised by Log::FatalError once its text is written.
class FatalErrorException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// The entry points for log lines, callable from any thread. A disabled tag costs a look into a table.
// A message without arguments is written as it stands; with arguments it is a composite format.
class Log {
public:
    template <class... T>
    static void Trace(const T&...) {}

    template <class... T>
    static void Warn(LogTag tag, std::string_view message, const T&... arguments) {
        if (IsLogTagEnabled(tag)) WriteWarning(tag, message, {Argument(arguments)...});
    }
    template <class... T>
    static void Warn(std::string_view message, const T&... arguments) {
        Warn(LogTag::None, message, arguments...);
    }

    template <class... T>
    static void Error(LogTag tag, std::string_view message, const T&... arguments) {
        ErrorType(tag, LogErrorType::None, message, arguments...);
    }
    template <class... T>
    static void Error(std::string_view message, const T&... arguments) {
        ErrorType(LogTag::None, LogErrorType::None, message, arguments...);
    }
    template <class... T>
    static void ErrorType(LogTag tag, LogErrorType type, std::string_view message, const T&... arguments) {
        if (IsLogTagEnabled(tag)) WriteError(tag, type, true, message, {Argument(arguments)...});
    }
    template <class... T>
    static void ErrorWithoutStack(LogErrorType type, std::string_view message, const T&... arguments) {
        WriteError(LogTag::None, type, false, message, {Argument(arguments)...});
    }

    template <class... T>
    [[noreturn]] static void FatalError(std::string_view message, const T&... arguments) {
        WriteFatalError(message, {Argument(arguments)...});
    }

    // Both report when the test fails, and return the test.
    template <class... T>
    static bool CheckWarn(LogTag tag, bool test, std::string_view message, const T&... arguments) {
        if (!test) Warn(tag, message, arguments...);
        return test;
    }
    template <class... T>
    static bool CheckError(LogTag tag, bool test, std::string_view message, const T&... arguments) {
        if (!test) WriteError(tag, LogErrorType::None, true, message, {Argument(arguments)...});
        return test;
    }

    static bool IsLogTagEnabled(LogTag tag);
    // The line as it is written, with the time of day, the prefix and the area before the text.
    static std::string FormatMessage(std::string_view prefix, LogTag tag, std::string_view text);
    // Does nothing off the main thread.
    static void Flush();

private:
    using Argument = Veskaran::Common::FormatArgument;
    using Arguments = std::initializer_list<Argument>;

    static void WriteWarning(LogTag tag, std::string_view message, Arguments arguments);
    static void WriteError(LogTag tag, LogErrorType type, bool withStack, std::string_view message,
                           Arguments arguments);
    [[noreturn]] static void WriteFatalError(std::string_view message, Arguments arguments);
};
