#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

ENUM(CardAction, int, None, Instant, Follower, Equip, Peril)
ENUM(CardSource, int, Draw, Quest, Dungeon, Stolen, Card, Unequip, InitialEquip, Prologue, Debug, LoadoutItem,
     King, Pact)

}  // namespace Veskaran::QuorvelEngine
