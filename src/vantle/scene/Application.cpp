#include "vantle/scene/Application.h"

#include <chrono>
#include <optional>
#include <thread>
#include <utility>

#include "vantle/core/Clock.h"
#include "vantle/core/Preferences.h"
#include "vantle/input/Keyboard.h"
#include "vantle/scene/World.h"

namespace Vantle {
namespace {

std::optional<int> ExitCode;
int TargetFrameRate = 0;

}  // namespace

int Application::Run(std::string scene) {
    ExitCode.reset();
    World::LoadScene(std::move(scene));
    while (!ExitCode) {
        const auto start = std::chrono::steady_clock::now();
        RunFrame();
        if (TargetFrameRate > 0)
            std::this_thread::sleep_until(start + std::chrono::microseconds(1'000'000 / TargetFrameRate));
    }
    World::Quit();
    World::Clear();
    Preferences::Save();
    return *ExitCode;
}

void Application::Quit(int exitCode) { ExitCode = exitCode; }

void Application::RunFrame() {
    Clock::Tick();
    World::RunFrame();
    Keyboard::EndFrame();
    Preferences::Save();
}

void Application::SetTargetFrameRate(int framesPerSecond) { TargetFrameRate = framesPerSecond; }

}  // namespace Vantle
