#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

ENUM(CardType, int, Invalid = -1, Follower, Item, Treasure, Spell, Trickery, PalacePeril, KingTreasure,
     PlayerDeck)

}  // namespace Veskaran::QuorvelEngine
