#pragma once

#include <string_view>

namespace Vantle {

enum class LogType : int { Error, Assert, Warning, Log, Exception };

// The engine layer's own log: what it has to report, and a place where others may write. Lines go to standard
// error and to whoever listens. May be used from any thread.
class EngineLog {
public:
    using Listener = void (*)(void* context, LogType type, std::string_view text);

    static void Write(LogType type, std::string_view text);
    // Reports the exception that is being handled.
    static void WriteFailure(std::string_view what);

    static void Listen(Listener listener, void* context);
    static void StopListening(void* context);
};

}  // namespace Vantle
