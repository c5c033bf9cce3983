#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

ENUM(PerilChallengeType, int, None, Quick, Interactive)
ENUM(PerilChallengeState, int, None, Start, BuildDiceRollConfig, CardBurning, DiceRolling, Resolution, Result)
ENUM(PerilChallengeResult, int, Win, Lose, MovedOffTile, Death, ForceEndTurn)

}  // namespace Veskaran::QuorvelEngine
