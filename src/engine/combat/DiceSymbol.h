#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

ENUM(DiceSymbol, int, Rot, Shield, Moon, Sun, Sword, WyldTree, Count)
ENUM(DiceSymbolFlag, int, Rot = 1, Shield = 2, Moon = 4, Sun = 8, Sword = 16, WyldTree = 32)
ENUM_FLAGS(DiceSymbolFlag)
constexpr DiceSymbolFlag FlagOf(DiceSymbol symbol) { return DiceSymbolFlag(1 << int(symbol)); }

}  // namespace Veskaran::QuorvelEngine
