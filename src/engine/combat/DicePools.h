#pragma once

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// Both fill the dice pools of an encounter, on every peer alike, from stats, Rot, effects and special
// statuses. The order counts: dice are taken only from those that are there already.
void BuildCombatDicePools(CombatConfig& primary, CombatConfig& secondary);
void BuildPerilDicePool(PerilChallenge& challenge, BaseDiceRollConfig* dice);

}  // namespace Veskaran::QuorvelEngine
