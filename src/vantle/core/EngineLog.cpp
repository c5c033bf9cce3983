#include "vantle/core/EngineLog.h"

#include <cstdio>
#include <exception>
#include <mutex>

namespace Vantle {
namespace {

struct Listening {
    // A listener may write itself.
    std::recursive_mutex Lock;
    EngineLog::Listener Listener = nullptr;
    void* Context = nullptr;
};

Listening& CurrentListening() {
    static Listening listening;
    return listening;
}

}  // namespace

void EngineLog::Write(LogType type, std::string_view text) {
    Listening& listening = CurrentListening();
    const std::lock_guard guard(listening.Lock);
    if (listening.Listener)
        listening.Listener(listening.Context, type, text);
    else
        std::fprintf(stderr, "%.*s\n", int(text.size()), text.data());
}

void EngineLog::WriteFailure(std::string_view what) {
    std::string text(what);
    try {
        throw;
    } catch (const std::exception& failure) {
        text.append(": ").append(failure.what());
    } catch (...) {
        text.append(": unknown failure");
    }
    Write(LogType::Exception, text);
}

void EngineLog::Listen(Listener listener, void* context) {
    Listening& listening = CurrentListening();
    const std::lock_guard guard(listening.Lock);
    listening.Listener = listener;
    listening.Context = context;
}

void EngineLog::StopListening(void* context) {
    Listening& listening = CurrentListening();
    const std::lock_guard guard(listening.Lock);
    if (listening.Context == context) listening.Listener = nullptr;
}

}  // namespace Vantle
