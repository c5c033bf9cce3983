#include "engine/ai/planning/CombatForecast.h"

#include <algorithm>
#include <array>
#include <limits>

#include "common/core/Random.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/simulation/SimDiceRollConfig.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffectDelegates.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/Bounty.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Locked dice explode before the throw.
int CountDice(SimDiceRollConfig& dice) {
    int earned = 0;
    for (const DiceSymbol symbol : dice.ExtraLockedDice())
        earned +=
            dice.RollResolver()->ResolveExplode({.Symbol = symbol, .ResolveType = RollResolveType::Locked});
    if (BaseGame::Instance()->ExplodePoolEnabled()) earned = std::min(earned, dice.ExplodePoolCount());
    return dice.UnrolledCount() + int(dice.ExtraLockedDice().size()) + earned;
}

void CountInto(CombatForecast::Side& side, const SimCreature& fighter, const Creature& original) {
    SimDiceRollConfig& dice = *fighter.CurrentDiceRollConfig();
    side.Dice = CountDice(dice);
    side.Stat = fighter.CurrentCombatConfig()->CombatStat();
    side.FromStat = dice.StatDiceCount();
    side.FromRot = dice.RotDiceCount();
    side.Squire = original.Squire();
    if (original.Hero() && !fighter.CurrentCombatConfig()->Ambushed())
        side.CardsToBurn = std::min(int(original.Hero()->Player()->Cards().size()), side.Dice);
}

// Copies don't hear that a fight begins.
void ApplyBountyPower(const SimCreature& fighter, const BaseCreature& opponent) {
    const BaseHero* hero = fighter.BaseHero();
    if (!hero) return;
    for (StatusEffect* effect : fighter.BaseCreatureStatusEffectManager()->StatusEffects().Snapshot())
        if (effect->DiceBuff() &&
            effect->DiceBuff()->DiceBuffDelegateType == StatusEffectDiceBuffDelegateType::Butcher)
            StatusEffectDelegates::LockDiceForBounty(*effect, *hero, opponent);
}

// The item that a fighter copies from its opponent is drawn when the fight begins.
bool MayCopyItem(const Creature& fighter, const Creature& opponent) {
    return fighter.StatusEffectManager()->DoesGrantSimplePersistentEffect(
               SimplePersistentEffectType::CopyItem) &&
           std::ranges::any_of(opponent.EquippedItems(), &Card::IsValidToCopy);
}

// Copies don't shoot, since plans leave what lies between two fights out of account.
int CountFirstBlows(SimCreature& attacker, const Creature& defender) {
    if (!defender.IsCurrentlyVisibleTo(&attacker)) return 0;
    return int(std::ranges::count_if(
        attacker.BaseCreatureStatusEffectManager()->StatusEffects().Snapshot(), [](StatusEffect* effect) {
            return effect->IsActiveOfType(PersistentEffectType::PreCombatOpponentEffect);
        }));
}

SymbolResolutionData ResultOf(const Card& card, DiceRollResolver& roll) {
    return roll.ResolveSymbol(card.Symbol(), RollResolveType::Burned, card.Type());
}

// Throws all dice of both, with those that they steal, and at most so many that they earn. The first side
// burns cards in place of its first dice.
void ThrowDice(std::array<SimDiceRollConfig*, 2> pools, std::array<int, 2> dice, std::array<int, 2> explodes,
               const std::vector<Card*>& cards, Random& random) {
    auto card = cards.begin();
    constexpr int MostThrows = 200;  // some effects let dice explode or change hands for ever
    for (int thrown = 0; thrown < MostThrows && dice[0] + dice[1] > 0; ++thrown) {
        const size_t side = dice[0] > 0 ? 0 : 1;
        DiceRollResolver& roll = *pools[side]->RollResolver();
        // Also drawn for a burnt card, or the other dice would fall differently.
        const auto symbol = DiceSymbol(random.Next(int(DiceSymbol::Count)));
        const SymbolResolutionData die = side == 0 && card != cards.end()
                                             ? ResultOf(**card++, roll)
                                             : roll.ResolveSymbol(symbol, RollResolveType::Rolled);
        if (die.Resolution == DiceResolution::Stolen)
            ++dice[1 - side];
        else
            roll.PushResolution(die);
        const int earned = std::min(roll.ResolveExplode(die), explodes[side]);
        explodes[side] -= earned;
        dice[side] += earned - 1;
    }
}

// The Health that the way to the defender's tile takes after the fight: from whoever moves there, and from
// whoever has to turn back.
struct WayPrice {
    int There, Back;
};

WayPrice WayPriceOf(const Creature& attacker, const Creature& defender) {
    const Tile* tile = defender.GetTile();
    const int byPoison = attacker.HasActiveStatus(SpecialStatusType::Poisoned)
                             ? tile->GetMovementCost(attacker.CreatureStats())
                             : 0;
    return {defender.IsKing() ? 0 : HealthForStep(attacker, *tile), byPoison};
}

// Nobody has to burn all that he holds. So the card that helps most is burnt, and then the next, as long as
// one still does.
template <typename Function>
std::vector<Card*> BestCards(std::vector<Card*> hand, const Function& chanceWith) {
    std::vector<Card*> burnt;
    for (double chance = chanceWith(burnt); !hand.empty();) {
        auto best = hand.end();
        for (auto card = hand.begin(); card != hand.end(); ++card) {
            burnt.push_back(*card);
            if (const double with = chanceWith(burnt); with > chance) {
                chance = with;
                best = card;
            }
            burnt.pop_back();
        }
        if (best == hand.end()) break;
        burnt.push_back(*best);
        hand.erase(best);
    }
    return burnt;
}

// Fights it out on the copies, always with the same dice, so that the same question has the same answer.
void EstimateChances(CombatForecast& forecast, SimCreature& attacker, SimCreature& defender,
                     const std::vector<Card*>& hand, const WayPrice& way) {
    constexpr int Fights = 1000, FightsToChoose = 100;  // the cards
    const std::array pools{attacker.CurrentDiceRollConfig(), defender.CurrentDiceRollConfig()};
    const std::array before{*pools[0]->RollResolver(), *pools[1]->RollResolver()};
    const std::array dice{forecast.Attacker.Dice - int(pools[0]->ExtraLockedDice().size()),
                          forecast.Defender.Dice - int(pools[1]->ExtraLockedDice().size())};
    // Locked dice have had their share already.
    const auto explodesLeft = [&](size_t side) {
        return BaseGame::Instance()->ExplodePoolEnabled()
                   ? pools[side]->ExplodePoolCount() - (dice[side] - pools[side]->UnrolledCount())
                   : std::numeric_limits<int>::max();
    };
    const std::array explodes{explodesLeft(0), explodesLeft(1)};
    forecast.IsCornered = CombatResult(&attacker, &defender).IsDefenderCornered(false);
    const bool holdsGround = CombatResult(&attacker, &defender).HoldsGround();
    struct Outcome {
        double Kills, Pushes, Deaths, HealthLost;
    };
    const auto fightOut = [&](const std::vector<Card*>& ownCards, int cardsOfDefender, int fights) {
        Random random(1);
        const int health = attacker.SimCreatureStats().Health();
        int kills = 0, pushes = 0, deaths = 0, healthLost = 0;
        for (int fight = 0; fight < fights; ++fight) {
            for (int card = 0; card < cardsOfDefender; ++card)
                pools[1]->RollResolver()->PushResolution(
                    {.Symbol = DiceSymbol::Sword, .Resolution = DiceResolution::Hit});
            ThrowDice(pools, dice, explodes, ownCards, random);
            CombatResult result(&attacker, &defender);
            result.QuickBattleResolution(pools[0], pools[1]);
            const int taken = result.GetDamageTaken(CombatRole::Attacker),
                      dealt = result.GetDamageTaken(CombatRole::Defender);
            const bool isStruckDown = taken >= health, strikesDown = dealt >= forecast.HitsToKill;
            const bool wins = !isStruckDown && (strikesDown || dealt > taken),
                       isKilled = (strikesDown && !forecast.Defender.Squire) || (forecast.IsCornered && wins),
                       isDrivenBack = wins && !isKilled && !holdsGround;
            const int left = isStruckDown && forecast.Attacker.Squire ? health : health - taken;
            const bool dies = left <= std::max(isKilled || isDrivenBack ? way.There : way.Back, 0);
            deaths += dies;
            if (!dies) healthLost += std::min(taken, health);
            kills += !dies && isKilled;
            pushes += !dies && isDrivenBack;
            for (size_t side = 0; side < pools.size(); ++side) *pools[side]->RollResolver() = before[side];
        }
        // One more kill and one more death are assumed: what happened in no trial fight may still happen.
        return Outcome{(kills + 1.) / (fights + 2), double(pushes) / fights, (deaths + 1.) / (fights + 2),
                       double(healthLost) / std::max(fights - deaths, 1)};
    };
    const Outcome byDice = fightOut({}, 0, Fights);
    forecast.ChanceToKillAndLive = byDice.Kills;
    forecast.ChanceToDriveBack = byDice.Pushes;
    forecast.ChanceToDie = byDice.Deaths;
    forecast.HealthLost = byDice.HealthLost;
    const std::vector<Card*> burnt = BestCards(
        hand, [&](const std::vector<Card*>& cards) { return fightOut(cards, 0, FightsToChoose).Kills; });
    forecast.ChanceToKillByCards =
        burnt.empty() ? byDice.Kills : std::max(byDice.Kills, fightOut(burnt, 0, Fights).Kills);
    const Outcome atWorst = fightOut({}, std::min(forecast.Defender.CardsToBurn, dice[1]), Fights);
    forecast.ChanceToDieByCards = atWorst.Deaths;
    forecast.HealthLostByCards = atWorst.HealthLost;
}

void CountReward(CombatForecast& forecast, SimCreature& killer, SimCreature& victim) {
    const SimCreatureStats& stats = killer.SimCreatureStats();
    const int prestige = stats.Prestige(), gold = stats.Gold();
    killer.ProcessKillerEffects(&victim);
    forecast.PrestigeForKill = stats.Prestige() - prestige;
    forecast.GoldForKill = stats.Gold() - gold;
}

}  // namespace

CombatForecast CombatForecast::Of(Creature& attacker, Creature& defender) {
    NewAIPlayer observer(PlayerType::AI, {});  // has no seat, and holds the copies
    SimCreature &own = observer.GetSimTarget(attacker), &theirs = observer.GetSimTarget(defender);
    // A copy without an open level is brought up to date whenever the other one refers to it.
    const SimLevel ownLevel(own.Root(), SimChangeSourceType::Combat),
        theirLevel(theirs.Root(), SimChangeSourceType::Combat);
    CombatForecast forecast;
    forecast.Attacker.MayHaveMore = MayCopyItem(attacker, defender);
    forecast.Defender.MayHaveMore = MayCopyItem(defender, attacker);
    forecast.FirstBlows = CountFirstBlows(own, defender);
    if (BaseHero* hero = own.BaseHero()) {
        const BountyLevel before = hero->Bounty()->Level();
        hero->PreCombat(&defender);
        forecast.MakesTraitor =
            before != BountyLevel::Traitor && hero->Bounty()->Level() == BountyLevel::Traitor;
    }
    forecast.HitsToKill = std::max(theirs.SimCreatureStats().Health() - forecast.FirstBlows, 0);
    ApplyBountyPower(own, theirs);
    ApplyBountyPower(theirs, own);
    Combat combat;
    combat.SimStart(&own, &theirs, BaseGame::Instance()->TurnManager()->CurrentPhase());
    CountInto(forecast.Attacker, own, attacker);
    CountInto(forecast.Defender, theirs, defender);
    EstimateChances(forecast, own, theirs,
                    attacker.Hero() ? attacker.Hero()->Player()->Cards() : std::vector<Card*>(),
                    WayPriceOf(attacker, defender));
    own.LeaveCombat();
    theirs.LeaveCombat();
    CountReward(forecast, own, theirs);
    return forecast;
}

}  // namespace Veskaran::QuorvelEngine
