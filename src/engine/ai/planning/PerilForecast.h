#pragma once

#include <vector>

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// A hero's dice and chances against the peril of a tile, before he walks onto it. The rules of perils work
// them out on a copy, so nothing in play changes.
struct PerilForecast {
    int Dice = 0;
    std::vector<DiceSymbol> OpenSymbols;  // those that locked dice don't match already
    double Chance = 0;                    // of matching them all by dice alone
    double ChanceWithCards = 0;           // if he also burns what of his hand helps most
    double ChanceToLive = 0;              // the same, where each symbol that isn't matched takes a heart

    static PerilForecast Of(Creature& hero, const Tile& tile);
};

}  // namespace Veskaran::QuorvelEngine
