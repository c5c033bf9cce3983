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

    // Whether burning the card does anything for a hero who faces the peril with these dice. Most perils ask
    // for every symbol: then it doesn't if too few dice are left for the others.
    static bool IsHelpedBy(const Card& card, const PerilChallenge& challenge, const BaseDiceRollConfig& dice);
};

}  // namespace Veskaran::QuorvelEngine
