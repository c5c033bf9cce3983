#pragma once

namespace Vantle {

// The frame clock, in seconds. Everything but the real time stands still within a frame. A point in time is a
// double: after some days a float counts in frames.
class Clock {
public:
    // Begins the next frame.
    static void Tick();
    // Starts over, as when the program starts.
    static void Restart();
    static void OnSceneLoaded();

    static int FrameCount();
    static float DeltaTime();
    static float UnscaledDeltaTime();
    static float SmoothDeltaTime();
    static double ScaledTime();
    static double UnscaledTime();
    static double TimeSinceSceneLoaded();
    static double RealTimeSinceStart();

    static float FixedDeltaTime();
    // The start of the fixed step that the present time falls into.
    static double FixedTime();
    // The number of fixed steps that have begun in this frame.
    static int FixedStepsDue();

    static float TimeScale();
    static void SetTimeScale(float scale);
    // The most that one frame may add to the scaled time.
    static float MaximumDeltaTime();
    static void SetMaximumDeltaTime(float seconds);
    // With a rate above 0 every frame lasts exactly its part of a second, however long it really takes.
    static int CaptureFrameRate();
    static void SetCaptureFrameRate(int framesPerSecond);
};

}  // namespace Vantle
