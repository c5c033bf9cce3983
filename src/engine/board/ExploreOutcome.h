#pragma once

#include "common/saving/Saved.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/Ids.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

// One entry in the pool of an exploration.
struct ExploreOutcome {
    ExploreOutcomeType Outcome = ExploreOutcomeType::Nothing;
    ExploreOutcomeSource Source = ExploreOutcomeSource::Base;

    SAVED_RECORD(ExploreOutcome)
};

// The reward of an exploration. Only the fields that belong to its type are filled.
struct ExploreResolution {
    ExploreResolutionType ResolutionType = ExploreResolutionType::Nothing;
    InstanceId CardInstanceId{};
    CreatureStatsType StatType = CreatureStatsType::None;
    int StatValue = 0;
    Pos PortalPos{};

    SAVED_RECORD(ExploreResolution)
};

}  // namespace Veskaran::QuorvelEngine
