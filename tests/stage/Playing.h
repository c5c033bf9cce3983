/*
 * Gives tests a world that they fill from prefab text and play through frame by frame. Make
 * registers a text and instantiates it at once; Run then ticks the clock ahead of each world
 * frame, so a test decides how much time passes. World and Clock are static, hence the destructor
 * puts them back for the next test.
 */
#pragma once

#include <gtest/gtest.h>

#include <cmath>

#include "data/content/Prefab.h"
#include "stage/StageComponents.h"
#include "stage/templates/TemplateFiles.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Vantle {

// An empty world on a clock of 64 frames a second, whose sums are exact.
class Playing : public testing::Test {
protected:
    static constexpr float Frame = 1.f / 64;

    Playing() {
        RegisterStageComponents();
        RegisterTemplateFiles();
        Clock::Restart();
        Clock::SetCaptureFrameRate(64);
        Clock::Tick();
    }
    ~Playing() override {
        World::Clear();
        Clock::SetTimeScale(1);
        Clock::SetCaptureFrameRate(0);
    }

    // Rounds to whole frames: .5f is 32 of them, while .1f is 6.4 and so runs 6.
    static void Run(float seconds) {
        for (long frame = std::lround(seconds / Frame); frame > 0; --frame) {
            Clock::Tick();
            World::RunFrame();
        }
    }
    static SceneObject& Make(std::string text, Transform* parent = nullptr) {
        RegisterTemplateText("tests/Made", std::move(text));
        return *Prefab("tests/Made").Instantiate(parent);
    }
};

inline testing::AssertionResult IsNear(const Vector3& found, const Vector3& wanted, float tolerance = 1e-3f) {
    return testing::AssertionResult(Approx(found, wanted, tolerance))
           << "found " << found.x << ' ' << found.y << ' ' << found.z;
}

}  // namespace Vantle
