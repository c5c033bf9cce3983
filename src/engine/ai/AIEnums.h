#pragma once

#include "common/core/Enum.h"

namespace Veskaran::QuorvelEngine {

// How much of a computer player's reasoning runs. Outside the prologue every one is Normal.
ENUM(AILevel, int, Inactive, PrologueFollowPresetPath, PrologueSimple, Normal)

}  // namespace Veskaran::QuorvelEngine
