#pragma once

#include <string>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/weak/WeakEvent.h"

namespace Veskaran::QuorvelVantle {

ENUM(AutomationScripts, int, None, Play1MP)
ENUM(AutomationHeroSelect, int, None, Random, FastRandom)

// Tells analytics which automated job runs the game. In a player's run it is empty.
class AutomationManager : public Common::SceneBehaviourSingleton<AutomationManager> {
public:
    INNER_ENUM(TestResult, int, None, Complete, Failure, NMA, RunTimeExceeded, TimedOut, Errors, Crash)

    struct Events {
        inline static Common::WeakEvent<TestResult> Exit;
    };

    std::string JobName;
    std::string JobId;
    std::string JobUrl;
};

// The base of what such a job may do.
class AutomationTask : public Vantle::SceneBehaviour {};
class AutomationSP : public AutomationTask {};
class AutomationMP : public AutomationTask {};

// Checks on a device that saving works.
class AutomationTests : public AutomationTask {
public:
    // Writes a record and reads it back, once a frame. Failures go to the log.
    static Vantle::Routine Test(int count);
};

}  // namespace Veskaran::QuorvelVantle
