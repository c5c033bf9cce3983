#include "engine/cards/OverkillConfig.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(OverkillLevelConfig, Level, Threshold, ShowOverkillLabel, CombatText, ShowSplatSprite,
              SplatSpriteName, TintBackground)
SAVED_MEMBERS(OverkillConfig, _levelConfigs)

OverkillLevelConfig OverkillConfig::GetConfigForOverkill(int) const { return {}; }

}  // namespace Veskaran::QuorvelEngine
