#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

ENUM(CombatType, int, None, Quick, Interactive)
ENUM(CombatState, int, None, Start, BattlePrep, CombatVisualization, CardBurning, DiceRolling, Resolution,
     Result)
ENUM(CombatRole, int, Attacker, Defender)
ENUM(CombatantType, int, PrimaryCombatant, SecondaryCombatant)
ENUM(OverkillLevel, int, None, KillingBlow, Overkill, Slaughter, Annihilation, Humiliation)
ENUM(SpecialOverkillOutcome, int, None, PreventOpponentDice)

}  // namespace Veskaran::QuorvelEngine
