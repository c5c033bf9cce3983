#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

ENUM(DiceSource, int, Card, Rot, Explode, Fight, Wits, Spirit, LoadoutItem, SpecialStatus, Stolen, Pact,
     AISim, BaseExplodePool)
ENUM(RollResolveType, int, Rolled, Burned, Locked)
// What a resolved die does; also known as SymbolResolver::Resolution.
ENUM(DiceResolution, int, Hit, Pierce, Miss, Block, Perils, Stolen, Reflect, Poison)

}  // namespace Veskaran::QuorvelEngine
