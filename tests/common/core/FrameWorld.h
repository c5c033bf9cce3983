#pragma once

#include "tests/common/core/ServiceWorld.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/Application.h"

namespace Veskaran::Common {

// An empty world whose clock runs by frames.
class FrameWorld : public ServiceWorld, public Vantle::Trackable {
protected:
    static constexpr int FramesPerSecond = 20;

    FrameWorld() { Vantle::Clock::SetCaptureFrameRate(FramesPerSecond); }
    ~FrameWorld() override { Vantle::Clock::SetCaptureFrameRate(0); }

    static void Frames(int count = 1) {
        while (count-- > 0) Vantle::Application::RunFrame();
    }
    static void Seconds(float seconds) { Frames(int(seconds * FramesPerSecond)); }
    // False when it hasn't come to hold within the time.
    static bool RunUntil(const std::function<bool()>& holds, int seconds = 60) {
        for (int frames = seconds * FramesPerSecond; frames > 0 && !holds(); --frames) Frames();
        return holds();
    }
};

}  // namespace Veskaran::Common
