/*
 * Works out how likely a hero is to match the symbols of a peril, by calculation instead of random
 * throws. A throwaway copy of the hero goes to the tile, the rules build its dice pool there, and
 * the outcome is condensed into a Roll. MatchingOdds then averages over what each die may show and
 * tries out which cards to burn. The same odds tell, in a challenge under way, whether a card is
 * of any use.
 */
#include "engine/ai/planning/PerilForecast.h"

#include <algorithm>
#include <array>
#include <map>
#include <numeric>

#include "common/util/ListExtensions.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/simulation/SimDiceRollConfig.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/combat/DicePools.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffect.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr int Sides = int(DiceSymbol::Count), EndlessPool = -1;

using Tally = std::array<int, Sides>;

Tally Count(const std::vector<DiceSymbol>& symbols) {
    Tally tally{};
    for (const DiceSymbol symbol : symbols) ++tally[size_t(symbol)];
    return tally;
}

// What is left of a roll: the slots that are open, by their symbols, and the dice to fill them.
struct Roll {
    Tally Open{};
    Tally LimitedExplodes{};
    int Dice = 0;
    int ExplodePool = EndlessPool;
    int MayStayOpen = 0;

    bool IsMatched() const { return std::accumulate(Open.begin(), Open.end(), 0) <= MayStayOpen; }
    // MayStayOpen takes part in the comparison too, so one table of known odds can serve rolls
    // that forgive different numbers of open slots.
    auto operator<=>(const Roll&) const = default;
};

// Goes through all that the dice may show, one after the other.
class MatchingOdds {
public:
    explicit MatchingOdds(const std::vector<DiceSymbol>& explodes) : _explodes(Count(explodes)) {}

    // Takes every side as equally likely. Leaving a side that changes nothing out of the mean
    // equals throwing until another shows: were there 6 sides, with one die, one open symbol and
    // one other symbol that explodes without end, the chance would be 1 / 5.
    double Of(const Roll& roll) {
        if (roll.IsMatched()) return 1;
        if (roll.Dice < 1) return 0;
        if (const auto known = _known.find(roll); known != _known.end()) return known->second;
        double matched = 0;
        int usefulSides = 0;
        for (size_t side = 0; side < Sides; ++side) {
            const Roll next = After(roll, side);
            if (next == roll) continue;  // exploded for nothing, and is thrown again
            matched += Of(next);
            ++usefulSides;
        }
        // The divisor can't be zero: an unmatched roll has at least one open symbol, and the side
        // that shows it always changes the roll.
        return _known[roll] = matched / usefulSides;
    }

    // Nobody has to burn all that fits: each card costs a die, which may be needed for what no card shows.
    // Dice that explosions earn are always thrown: no card can take their place.
    double OfBest(const Roll& roll, Tally hand, int burnableDice) {
        // Burning nothing more is the first candidate. With 6 sides and no explosions, two dice
        // match two different symbols with a chance of 2 / 36; burning a card for one of them
        // leaves a die for the other, which makes 1 / 6.
        double best = Of(roll);
        if (burnableDice < 1) return best;
        for (size_t side = 0; side < Sides; ++side) {
            if (hand[side] < 1 || roll.Open[side] < 1) continue;
            --hand[side];
            best = std::max(best, OfBest(After(roll, side), hand, burnableDice - 1));
            ++hand[side];
        }
        return best;
    }

    // A burnt card takes the place of a die, and shows its own symbol.
    Roll After(Roll roll, size_t side) const {
        --roll.Dice;
        if (roll.Open[side] > 0) --roll.Open[side];
        if (roll.IsMatched()) return roll;
        const bool isLimited = _explodes[side] == 0;
        if (isLimited && roll.LimitedExplodes[side] < 1) return roll;
        if (isLimited) --roll.LimitedExplodes[side];
        // A limited explosion is used up even if the pool is empty and no die is earned.
        if (roll.ExplodePool == 0) return roll;
        if (roll.ExplodePool != EndlessPool) --roll.ExplodePool;
        ++roll.Dice;
        return roll;
    }

private:
    Tally _explodes;
    std::map<Roll, double> _known;
};

Tally SymbolsInHand(const Creature& hero) {
    Tally symbols{};
    // A symbol from Count upwards has no place in the tally and would index past its end.
    for (const Card* card : hero.Hero()->Player()->Cards())
        if (card->Symbol() < DiceSymbol::Count) ++symbols[size_t(card->Symbol())];
    return symbols;
}

Roll RollOf(const BaseDiceRollConfig& dice, const PerilChallenge& challenge) {
    const auto situation = StatusEffectSituation::InPerils(challenge.Phase());
    Roll roll{Count(challenge.UnfilledSymbols()), Count(dice.BaseCreature()->GetLimitedExplodes(situation)),
              dice.UnresolvedCount()};
    if (BaseGame::Instance()->ExplodePoolEnabled())
        roll.ExplodePool = dice.ExplodePoolCount() - dice.PendingExplodeCount();
    return roll;
}

}  // namespace

PerilForecast PerilForecast::Of(Creature& hero, const Tile& tile) {
    NewAIPlayer observer(PlayerType::AI, {});  // has no seat, and holds the copies
    SimCreature& walker = observer.GetSimTarget(hero);
    // The copy moves and updates its effects before the pool is built, so that the pool is worked
    // out for the tile ahead and not for the one where the hero stands.
    walker.BeginMove(tile.MapPos(), CreatureMoveType::Move, SimpleTransaction::Create());
    walker.UpdateStatusEffects();

    const PhaseType phase = BaseGame::Instance()->TurnManager()->CurrentPhase();
    PerilChallenge challenge(walker.BaseHero()->BasePlayer(), phase, tile.Peril(), nullptr);
    SimDiceRollConfig dice(&walker, &challenge, phase);
    walker.OnBeginPerilChallenge(&dice);
    BuildPerilDicePool(challenge, &dice);
    walker.OnEndPerilChallenge();

    const std::vector<DiceSymbol> explodes = walker.GetExplodes(StatusEffectSituation::InPerils(phase));
    PerilForecast forecast{dice.UnrolledCount(), challenge.UnfilledSymbols()};
    Roll roll = RollOf(dice, challenge);
    // Locked dice explode, too.
    int earned = int(std::ranges::count_if(
        dice.ExtraLockedDice(), [&](DiceSymbol symbol) { return Common::Contains(explodes, symbol); }));
    // With three locked dice that explode and 2 left in the pool, min(3, 2) = 2 dice are earned
    // and the pool drops to 0. They raise roll.Dice but not forecast.Dice, so no card can be burnt
    // in their place.
    if (roll.ExplodePool != EndlessPool) {
        earned = std::min(earned, roll.ExplodePool);
        roll.ExplodePool -= earned;
    }
    roll.Dice += earned;
    MatchingOdds odds(explodes);
    forecast.Chance = odds.Of(roll);
    forecast.ChanceWithCards = odds.OfBest(roll, SymbolsInHand(hero), forecast.Dice);
    // One heart has to remain after the step: with 4 health and a step that costs 1, up to 4 - 1 -
    // 1 = 2 symbols may stay open. Health is read from the real hero, who hasn't paid for the step
    // yet.
    roll.MayStayOpen = std::max(hero.CreatureStats()->Health() - HealthForStep(hero, tile) - 1, 0);
    forecast.ChanceToLive = odds.OfBest(roll, SymbolsInHand(hero), forecast.Dice);
    return forecast;
}

bool PerilForecast::IsHelpedBy(const Card& card, const PerilChallenge& challenge,
                               const BaseDiceRollConfig& dice) {
    if (!dice.RollResolver()->HelpsWhenBurnt(card)) return false;
    // Where damage goes by the symbol, a match is worth having even if others stay open.
    const bool countsEachSymbol = Common::FindBy(
        challenge.Peril()->Card()->Effects(), CardEffectType::DamagePerFailedPerilSymbol, &CardEffect::Type);
    if (countsEachSymbol) return true;
    // With three open symbols, two dice and no explosions, a card that fills one leaves two
    // symbols to a single die: the odds are 0, and it doesn't help. With two open symbols, one is
    // left for one die, and it does.
    MatchingOdds odds(dice.BaseCreature()->GetExplodes(StatusEffectSituation::InPerils(challenge.Phase())));
    return odds.Of(odds.After(RollOf(dice, challenge), size_t(card.Symbol()))) > 0;
}

}  // namespace Veskaran::QuorvelEngine
