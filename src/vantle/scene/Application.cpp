#include "vantle/scene/Application.h"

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
    while (!ExitCode) {
        const auto start = std::chrono::steady_clock::now();
        frame();
        if (FramesPerSecond > 0)
            std::this_thread::sleep_until(start + std::chrono::microseconds(1'000'000 / FramesPerSecond));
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
    Preferences::Save();
}

void Application::SetTargetFrameRate(int framesPerSecond) { FramesPerSecond = framesPerSecond; }
int Application::TargetFrameRate() { return FramesPerSecond; }

}  // namespace Vantle
