/*
 * Plays the dice of two finished rolls against each other, one hit at a time. The constructor
 * copies both rolls into queues; each Strike takes dice from the front and passes the outcome to
 * the CombatResult, which books the damage. Dice are used up, so the order of strikes affects what
 * is left for later ones.
 */
#include "engine/combat/DiceClashes.h"

#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceRollResolver.h"

namespace Veskaran::QuorvelEngine {
namespace {

std::deque<DiceResolution> ResolutionsOf(const std::vector<SymbolResolutionData>& dice) {
    std::deque<DiceResolution> resolutions;
    for (const SymbolResolutionData& die : dice) resolutions.push_back(die.Resolution);
    return resolutions;
}

DiceResolution TakeFirst(std::deque<DiceResolution>& dice) {
    // An empty pool acts as a Miss, so a hit without a block die against it goes through.
    if (dice.empty()) return DiceResolution::Miss;
    const DiceResolution first = dice.front();
    dice.pop_front();
    return first;
}

}  // namespace

DiceClashes::DiceClashes(CombatResult& result, const BaseDiceRollConfig& attackerDice,
                         const BaseDiceRollConfig& defenderDice)
    : _result(result) {
    const auto diceOf = [](const DiceRollResolver* roll) {
        return Dice{ResolutionsOf(roll->HitResults()), ResolutionsOf(roll->BlockResults())};
    };
    _dice = {diceOf(attackerDice.RollResolver()), diceOf(defenderDice.RollResolver())};
}

DiceClashes::Clash DiceClashes::Strike(BaseCreature* striker) {
    using enum SymbolResolver::Outcome;
    BaseCreature* victim = _result.Opponent(striker);
    Dice &own = _dice[IndexOf(striker)], &other = _dice[IndexOf(victim)];
    const DiceResolution hit = TakeFirst(own.Hits);
    const SymbolResolver::Outcome outcome =
        CombatResult::CalculateDiceOutcome(hit, victim, TakeFirst(other.Blocks));

    std::optional<SymbolResolver::Outcome> reflected;
    // The striker must answer a reflected hit with a block die of his own, which is then missing
    // when his opponent strikes. Without one, or with a Miss, he is wounded himself.
    if (outcome == Reflect)
        reflected = TakeFirst(own.Blocks) == DiceResolution::Miss ? ReflectWound : ReflectBlock;
    const CombatResult::DiceDamage damage =
        _result.ResolveDiceDamage(striker, victim, reflected.value_or(outcome));
    // Drops the opponent's hits and blocks alike: he can't strike back, and later hits meet no
    // block.
    if (damage.SpecialOutcome == SpecialOverkillOutcome::PreventOpponentDice) other = {};
    return {outcome, reflected, damage};
}

}  // namespace Veskaran::QuorvelEngine
