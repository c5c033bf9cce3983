#pragma once

#include <array>
#include <deque>
#include <optional>

#include "engine/combat/CombatResult.h"

namespace Veskaran::QuorvelEngine {

// The hit and block dice of both fighters, struck against each other one by one. A screen shows each clash
// and a peer without one takes them all at once; both come to the same damage.
class DiceClashes {
public:
    struct Clash {
        SymbolResolver::Outcome Outcome;
        // The outcome of the block die's own blow, if it struck back.
        std::optional<SymbolResolver::Outcome> Reflected;
        CombatResult::DiceDamage Damage;
    };

    DiceClashes(CombatResult& result, const BaseDiceRollConfig& attackerDice,
                const BaseDiceRollConfig& defenderDice);

    bool HasHits(const BaseCreature* striker) const { return !_dice[IndexOf(striker)].Hits.empty(); }
    // Uses up the striker's next hit die, which he must have, and deals its damage.
    Clash Strike(BaseCreature* striker);

private:
    struct Dice {
        std::deque<DiceResolution> Hits, Blocks;
    };

    size_t IndexOf(const BaseCreature* creature) const { return creature != _result.Attacker(); }

    CombatResult& _result;
    std::array<Dice, 2> _dice;
};

}  // namespace Veskaran::QuorvelEngine
