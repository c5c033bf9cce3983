/*
 * Condenses a resolved roll into counts of its dice by result, which CombatResult keeps for each
 * fighter.
 */
#include "engine/combat/CombatRollResult.h"

#include "common/text/Format.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceRollResolver.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(CombatRollResult, Hits, Pierces, Shields, Reflects, Poisons)

CombatRollResult CombatRollResult::From(const DiceRollResolver& resolver) {
    CombatRollResult result;
    // Hit and block dice go into the same counters, so the result no longer tells which pool a die
    // came from.
    for (const auto* dice : {&resolver.HitResults(), &resolver.BlockResults()})
        for (const SymbolResolutionData& die : *dice) switch (die.Resolution) {
                case DiceResolution::Hit: ++result.Hits; break;
                case DiceResolution::Pierce: ++result.Pierces; break;
                case DiceResolution::Block: ++result.Shields; break;
                case DiceResolution::Reflect: ++result.Reflects; break;
                case DiceResolution::Poison: ++result.Poisons; break;
                // A Miss is counted nowhere, so the counts can add up to less than the dice
                // rolled: Hit, Miss and Block give one hit, one shield and nothing for the third
                // die.
                default: break;
            }
    return result;
}

std::string CombatRollResult::ToString() const {
    return Common::Format("[RollResult: Hits={0} Pierces={1} Shields={2} Reflects={3} Poisons={4}]", Hits,
                          Pierces, Shields, Reflects, Poisons);
}

}  // namespace Veskaran::QuorvelEngine
