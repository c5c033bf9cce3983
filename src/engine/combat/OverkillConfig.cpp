/*
 * Finds the display settings for an amount of overkill by walking the saved table up from its
 * lowest threshold.
 */
#include "engine/combat/OverkillConfig.h"
#include "engine/combat/CombatEnums.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(OverkillLevelConfig, Level, Threshold, ShowOverkillLabel, CombatText, ShowSplatSprite,
              SplatSpriteName, TintBackground)
SAVED_MEMBERS(OverkillConfig, _levelConfigs)

const OverkillLevelConfig& OverkillConfig::GetConfigForOverkill(int overkill) const {
    static const OverkillLevelConfig none;
    const OverkillLevelConfig* reached = _levelConfigs.empty() ? &none : &_levelConfigs.front();
    // With thresholds 0, 5 and 10, an overkill of 7 stops at 10 and returns the level of 5.
    for (const OverkillLevelConfig& level : _levelConfigs) {
        if (level.Threshold > overkill) break;
        reached = &level;
    }
    return *reached;
}

}  // namespace Veskaran::QuorvelEngine
