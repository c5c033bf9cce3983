/*
 * Keeps one state for the whole program and moves it on once per frame. Tick measures the real
 * time since the last tick, scales and caps it, and derives the running times and the fixed steps
 * due. The getters hand these out unchanged until the next Tick.
 */
#include "vantle/core/Clock.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace Vantle {
namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr float FixedStep = 0.02f;
constexpr float Smoothing = 0.2f;

struct ClockState {
    SteadyClock::time_point Start = SteadyClock::now();
    double LastTick = 0;
    int FrameCount = 0;
    int FixedStepsDue = 0;
    float DeltaTime = 0;
    float UnscaledDeltaTime = 0;
    float SmoothDeltaTime = 0;
    double Time = 0;
    double UnscaledTime = 0;
    double SceneLoadedAt = 0;
    float TimeScale = 1;
    float MaximumDeltaTime = 1.f / 3;
    int CaptureFrameRate = 0;

    double RealTime() const { return std::chrono::duration<double>(SteadyClock::now() - Start).count(); }
};

ClockState& State() {
    static ClockState state;
    return state;
}

}  // namespace

void Clock::Tick() {
    ClockState& state = State();
    const double now = state.RealTime();
    state.UnscaledDeltaTime =
        state.CaptureFrameRate > 0 ? 1.f / state.CaptureFrameRate : float(now - state.LastTick);
    // Kept up even at a capture rate, so that the first frame after it doesn't measure the whole
    // capture.
    state.LastTick = now;
    // The cap comes after the scale: a frame of 0.25 s at scale 2 gives 0.5 and is cut to a third.
    // UnscaledTime still gets the full 0.25.
    state.DeltaTime = std::min(state.UnscaledDeltaTime * state.TimeScale, state.MaximumDeltaTime);
    state.SmoothDeltaTime += (state.DeltaTime - state.SmoothDeltaTime) * Smoothing;
    // Counts the step borders crossed, so it must be taken before Time grows: from 0.03 to 0.065
    // the floor goes from 1 to 3, and two steps are due. A short frame may have none.
    const double stepsBefore = std::floor(state.Time / FixedStep);
    state.Time += state.DeltaTime;
    state.FixedStepsDue = int(std::floor(state.Time / FixedStep) - stepsBefore);
    state.UnscaledTime += state.UnscaledDeltaTime;
    ++state.FrameCount;
}

// This also resets the settings, such as the time scale and the capture rate.
void Clock::Restart() { State() = ClockState(); }
void Clock::OnSceneLoaded() { State().SceneLoadedAt = State().Time; }

int Clock::FrameCount() { return State().FrameCount; }
float Clock::DeltaTime() { return State().DeltaTime; }
float Clock::UnscaledDeltaTime() { return State().UnscaledDeltaTime; }
float Clock::SmoothDeltaTime() { return State().SmoothDeltaTime; }
double Clock::ScaledTime() { return State().Time; }
double Clock::UnscaledTime() { return State().UnscaledTime; }
double Clock::TimeSinceSceneLoaded() { return State().Time - State().SceneLoadedAt; }
// While capturing, this follows the frames instead of the real clock.
double Clock::RealTimeSinceStart() { return CaptureFrameRate() > 0 ? UnscaledTime() : State().RealTime(); }

float Clock::FixedDeltaTime() { return FixedStep; }
double Clock::FixedTime() { return std::floor(State().Time / FixedStep) * FixedStep; }

int Clock::FixedStepsDue() { return State().FixedStepsDue; }

float Clock::TimeScale() { return State().TimeScale; }
void Clock::SetTimeScale(float scale) { State().TimeScale = scale; }
float Clock::MaximumDeltaTime() { return State().MaximumDeltaTime; }
void Clock::SetMaximumDeltaTime(float seconds) { State().MaximumDeltaTime = seconds; }
int Clock::CaptureFrameRate() { return State().CaptureFrameRate; }
void Clock::SetCaptureFrameRate(int framesPerSecond) { State().CaptureFrameRate = framesPerSecond; }

}  // namespace Vantle
