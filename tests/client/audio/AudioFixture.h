/*
 * Gives audio tests a fresh world that moves only when a test calls Pass, so times in seconds
 * become exact numbers of frames. Sounding then reads the mixer's instances, which lets a test
 * compare what is heard with a plain string.
 */
#pragma once

#include <gtest/gtest.h>

#include "client/ClientComponents.h"
#include "client/audio/FMODAudioSource.h"
#include "client/audio/FMOD_StudioSystem.h"
#include "stage/audio/SoundBank.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/Application.h"

namespace Veskaran::QuorvelVantle {

// A world with the game's own banks, at 50 frames a second.
class AudioFixture : public testing::Test {
protected:
    void SetUp() override {
        Vantle::Clock::SetCaptureFrameRate(50);
        RegisterClientComponents();
        FMOD_StudioSystem::GenerateSingletonInstance();
        Pass(0.02f);
    }
    void TearDown() override {
        Vantle::World::Clear();
        Vantle::Clock::SetCaptureFrameRate(0);
    }

    // The half rounds to the nearest frame, as 0.06 * 50 may fall just below 3. Anything under
    // 0.01 s runs no frame.
    static void Pass(float seconds) {
        for (int frames = int(seconds * 50 + 0.5f); frames > 0; --frames) Vantle::Application::RunFrame();
    }
    // The names of what plays in a bank above volume 0, the oldest first.
    static std::string Sounding(const std::string& bank) {
        // The closing slash keeps a bank from matching another whose name merely begins the same.
        const std::string prefix = "event:/" + bank + "/";
        std::string names;
        for (const auto& instance : Vantle::Mixer::Current()->Instances())
            if (instance->State() == Vantle::SoundState::Playing && instance->Volume() > 0 &&
                instance->Event().Path.starts_with(prefix))
                names += (names.empty() ? "" : " ") + instance->Event().Path.substr(prefix.size());
        return names;
    }
};

}  // namespace Veskaran::QuorvelVantle
