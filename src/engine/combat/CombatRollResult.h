#pragma once

#include <string>

#include "common/saving/Saved.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// The number of a fighter's dice with each result.
struct CombatRollResult {
    int Hits = 0;
    int Pierces = 0;
    int Shields = 0;
    int Reflects = 0;
    int Poisons = 0;

    static CombatRollResult From(const DiceRollResolver& resolver);

    std::string ToString() const;
    bool operator==(const CombatRollResult&) const = default;

    SAVED_RECORD(CombatRollResult)
};

}  // namespace Veskaran::QuorvelEngine
