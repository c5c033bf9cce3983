#pragma once

#include "vantle/core/Clock.h"

// The program's clock: the engine's, with the program's own time scale, a factor for debugging and a pause,
// which make up the one scale that the engine applies. Main thread only.
class Time : private Vantle::Clock {
public:
    using Clock::CaptureFrameRate;
    using Clock::DeltaTime;
    using Clock::FixedDeltaTime;
    using Clock::FixedTime;
    using Clock::FrameCount;
    using Clock::MaximumDeltaTime;
    using Clock::RealTimeSinceStart;
    using Clock::ScaledTime;
    using Clock::SetCaptureFrameRate;
    using Clock::SetMaximumDeltaTime;
    using Clock::SmoothDeltaTime;
    using Clock::TimeSinceSceneLoaded;
    using Clock::UnscaledDeltaTime;
    using Clock::UnscaledTime;

    // 0 while paused; what is set then counts from the end of the pause.
    static float TimeScale() { return _paused ? 0 : _timeScale; }
    static void SetTimeScale(float scale) { _timeScale = scale, Apply(); }
    static float DebugTimeScale() { return _debugTimeScale; }
    static void SetDebugTimeScale(float scale) { _debugTimeScale = scale, Apply(); }
    static bool Paused() { return _paused; }
    static void SetPaused(bool paused) { _paused = paused, Apply(); }
    // The scale that the engine applies at present.
    static float RealTimeScale() { return Clock::TimeScale(); }

private:
    static void Apply() { Clock::SetTimeScale(_paused ? 0 : _timeScale * _debugTimeScale); }

    inline static float _timeScale = 1;
    inline static float _debugTimeScale = 1;
    inline static bool _paused = false;
};
