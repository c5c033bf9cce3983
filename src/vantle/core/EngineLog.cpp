#include "vantle/core/EngineLog.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <string>

#include "vantle/core/Failure.h"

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
    std::fprintf(stderr, "%.*s\n", int(text.size()), text.data());
    if (listening.Listener) listening.Listener(listening.Context, type, text);
}

void EngineLog::WriteFailure(std::string_view what) {
    // One that comes back in every frame would fill the disk overnight.
    constexpr int Plenty = 1000;
    static std::atomic<int> written = 0;
    if (written >= Plenty) return;
    Write(LogType::Exception, std::string(what) + ": " + FailureText());
    if (++written == Plenty) Write(LogType::Error, "Further failures are left out");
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
