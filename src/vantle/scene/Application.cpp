#include "vantle/scene/Application.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <thread>
#include <utility>

#include "vantle/core/Clock.h"
#include "vantle/core/Preferences.h"
#include "vantle/scene/World.h"

namespace Vantle {
namespace {

std::optional<int> ExitCode;
int FramesPerSecond = 0;

}  // namespace

int Application::Run(std::string scene, const std::function<void()>& frame) {
    ExitCode.reset();
    World::LoadScene(std::move(scene));
    for (auto due = std::chrono::steady_clock::now(); !ExitCode;) {
        frame();
        if (FramesPerSecond <= 0) continue;
        // Counted from the last frame's due time, so that oversleeping doesn't add up.
        due = std::max(due + std::chrono::microseconds(1'000'000 / FramesPerSecond),
                       std::chrono::steady_clock::now());
        std::this_thread::sleep_until(due);
    }
    World::Quit();
    World::Clear();
    Preferences::Save();
    return *ExitCode;
}

void Application::Quit(int exitCode) { ExitCode = exitCode; }
bool Application::IsQuitting() { return ExitCode.has_value(); }

void Application::RunFrame() {
    Clock::Tick();
    World::RunFrame();
    Preferences::SaveMeanwhile();
}

void Application::SetTargetFrameRate(int framesPerSecond) { FramesPerSecond = framesPerSecond; }

}  // namespace Vantle
