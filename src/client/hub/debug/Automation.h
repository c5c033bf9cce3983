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

}  // namespace Veskaran::QuorvelVantle
