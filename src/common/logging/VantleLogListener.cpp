/*
 * Filters the lines that the engine reports and hands the rest to Log. OnEnable registers a
 * callback with this object as its context; OnEngineLine then picks the log level and the list of
 * harmless texts by the type of the line. OnDestroy ends the listening under the same pointer.
 */
#include "common/logging/VantleLogListener.h"

#include <algorithm>
#include <span>

#include "common/logging/Log.h"
#include "common/logging/LoggerConsole.h"

namespace Veskaran::Common {
namespace {

constexpr std::string_view HarmlessErrors[] = {
    "MoviePlayback::LoadMovieData got NULL!",
    "NAT target 0 not connected to NAT facilitator",
    "RemoteDebugServer: Failed to listen to server port",
    "Cannot resolve facilitator address",
    "Desired shader compiler platform 15 is not available in shader blob",
    "Shader is not supported on this GPU (none of subshaders/fallbacks are suitable)",
    "Shader Shader is not supported on this GPU (none of subshaders/fallbacks are suitable)",
};
constexpr std::string_view HarmlessWarnings[] = {
    "Failed to load GpuProgram from binary shader data",
    "FMOD_StudioSystem: detected Vantle",
    "GpuProgram creation error: shader program type is unrecognised",
    "Shader Unsupported",
};

// Only the start has to match, so "Shader Unsupported: Water" is hidden by "Shader Unsupported".
bool IsVisible(std::string_view text, std::span<const std::string_view> harmless) {
    return std::none_of(harmless.begin(), harmless.end(),
                        [&](std::string_view start) { return text.starts_with(start); });
}

}  // namespace

void VantleLogListener::OnEnable() {
    // Set before listening starts: at first it is the id of no thread, and a line compared with
    // that would be dropped.
    _mainThread = std::this_thread::get_id();
    Vantle::EngineLog::Listen(
        [](void* listener, LogType type, std::string_view text) {
            static_cast<const VantleLogListener*>(listener)->OnEngineLine(type, text);
        },
        this);
}

void VantleLogListener::OnDestroy() { Vantle::EngineLog::StopListening(this); }

void VantleLogListener::OnEngineLine(LogType type, std::string_view text) const {
    // Lines that come while LoggerVantle is writing are left out, so that its own output isn't
    // logged a second time.
    if (std::this_thread::get_id() != _mainThread || LoggerVantle::IsWriting()) return;
    if (type == LogType::Error || type == LogType::Exception) {
        if (IsVisible(text, HarmlessErrors)) Log::ErrorWithoutStack(LogErrorType::Exception, text);
    } else if (type != LogType::Log) {
        if (IsVisible(text, HarmlessWarnings)) Log::Warn(text);
    }
}

}  // namespace Veskaran::Common
