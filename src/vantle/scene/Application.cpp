/*
 * Runs the program from its first scene to its exit code. A request to quit is just a stored exit
 * code that Run checks between frames, so the frame that asks for it still completes.
 */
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

std::optional<int> requestedExitCode;
int targetFrameRate = 0;

}  // namespace

int Application::Run(std::string scene, const std::function<void()>& frame) {
    // Forgets a request from before the run. One made while the scene loads counts, and then no
    // frame runs.
    requestedExitCode.reset();
    World::LoadScene(std::move(scene));
    for (auto due = std::chrono::steady_clock::now(); !requestedExitCode;) {
        frame();
        if (targetFrameRate <= 0) continue;
        // Counted from the last frame's due time, so that oversleeping doesn't add up.
        due = std::max(due + std::chrono::microseconds(1'000'000 / targetFrameRate),
                       std::chrono::steady_clock::now());
        std::this_thread::sleep_until(due);
    }
    World::Quit();
    World::Clear();
    // Comes last, so that preferences changed during the shutdown are saved too.
    Preferences::Save();
    return *requestedExitCode;
}

void Application::Quit(int exitCode) { requestedExitCode = exitCode; }
bool Application::IsQuitting() { return requestedExitCode.has_value(); }

void Application::Close() {
    // A true answer leaves it to the program to call Quit later.
    if (!AskBeforeClosing || !AskBeforeClosing()) Quit();
}

void Application::RunFrame() {
    Clock::Tick();
    World::RunFrame();
    Preferences::SaveMeanwhile();
}

void Application::SetTargetFrameRate(int framesPerSecond) { targetFrameRate = framesPerSecond; }

}  // namespace Vantle
