#pragma once

#include <string>
#include <vector>

#include "common/saving/Saved.h"

namespace Veskaran::QuorvelEngine {

enum class OverkillLevel : int;

// How the views show one level of damage beyond death.
struct OverkillLevelConfig {
    OverkillLevel Level = {};
    int Threshold = 0;
    bool ShowOverkillLabel = false;
    std::string CombatText;
    bool ShowSplatSprite = false;
    std::string SplatSpriteName;
    bool TintBackground = false;

    SAVED_RECORD(OverkillLevelConfig)
};

// The authored levels, by ascending threshold.
struct OverkillConfig {
    std::vector<OverkillLevelConfig> _levelConfigs;

    // The highest level whose threshold the overkill reaches, else the first. An empty table gives no level.
    const OverkillLevelConfig& GetConfigForOverkill(int overkill) const;

    SAVED_RECORD(OverkillConfig)
};

}  // namespace Veskaran::QuorvelEngine
