#pragma once

#include "common/core/Enum.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelVantle {

ENUM(PanelSide, int, Left, Right)

// Tells a side of an encounter's screen whom it shows, with the notice "OnBattleablePanelInfo".
struct BattleablePanelInfo {
    QuorvelEngine::Creature* Creature;
    QuorvelEngine::PhaseType Phase;
    PanelSide Side;
};

// Tells the peril screen what is tested, with the notice "OnPerilPanelInfo".
struct PerilPanelInfo {
    QuorvelEngine::CreatureStatsType PerilStatType;
    int ResistHits;  // the hero's value of that stat
};

}  // namespace Veskaran::QuorvelVantle
