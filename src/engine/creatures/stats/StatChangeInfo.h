#pragma once

#include "common/saving/Saved.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

// The outcome of changing a stat. Type None means that no stat was changed or paid.
struct StatChangeInfo {
    CreatureStatsType Type = CreatureStatsType::None;
    int32_t Change = 0;
    int32_t UnclampedChange = 0;  // what was asked for, before the stat's limits

    SAVED_RECORD(StatChangeInfo)
};

}  // namespace Veskaran::QuorvelEngine
