/*
 * Gathers a fight from its messages and tells it as one sentence with the dice of both sides,
 * sometimes followed by what decided it. OnPreCombat starts two empty sides, the dice messages are
 * counted into them through AddDie, and OnResult puts the sentence together from Attack and
 * Outcome and may add a rescue and a reason. The order matters: dice that come before OnPreCombat
 * find no side to go to, and OnResult needs both fighters.
 */
#include "terminal/teller/FightTeller.h"

#include <algorithm>
#include <numeric>

#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/presenter/CombatOutcome.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::Format;

// In the order in which they are shown.
constexpr struct {
    // Its value is also the index into Side::Dice.
    DiceResolution Resolution;
    std::string_view Sign;
} DiceSigns[] = {{DiceResolution::Pierce, "»"}, {DiceResolution::Hit, "×"},     {DiceResolution::Poison, "*"},
                 {DiceResolution::Block, "#"},  {DiceResolution::Reflect, "«"}, {DiceResolution::Miss, "·"}};

// In dice. A smaller one decides nothing.
constexpr int NotableEdge = 3;

}  // namespace

FightTeller::FightTeller(Telling& telling) : Teller(telling) {
    _messages.Add<TurnManager::Message::TurnTakerStartTurn>(this, &FightTeller::OnTurnStart);
    _messages.Add<Creature::Message::BowStrike>(this, &FightTeller::OnBowStrike);
    _messages.Add<Creature::Message::CannoneerShoot>(this, &FightTeller::OnCannoneerShoot);
    _messages.Add<Creature::Message::PreCombat>(this, &FightTeller::OnPreCombat);
    _messages.Add<DiceRollConfig::Message::ResolveDie>(this, &FightTeller::OnResolveDie);
    _messages.Add<DiceRollConfig::Message::ResolveBurnDie>(this, &FightTeller::AddDie);
    _messages.Add<DiceRollConfig::Message::ResolveExtraLockedDice>(this, &FightTeller::OnResolveLockedDice);
    _messages.Add<Creature::Message::ActivatedSquire>(this, &FightTeller::OnActivatedSquire);
    _messages.Add<CombatOutcome::Message::Result>(this, &FightTeller::OnResult);
}

int FightTeller::Side::DiceCount() const { return std::accumulate(Dice.begin(), Dice.end(), 0); }

// Counts what went into the pool, not how it fell: 3 in the pile, 2 locked and 1 removed make 4. A
// fighter without a config counts as 0.
int FightTeller::Side::DiceFrom(std::initializer_list<DiceSource> sources) const {
    const DiceRollConfig* config = Fighter->CurrentDiceRollConfig();
    if (!config) return 0;
    const DiceRollConfig::ConfigConfirmation& tally = config->Confirmation();
    int count = 0;
    for (const DiceSource source : sources)
        count += tally.DicePile[size_t(source)] + tally.LockedDice[size_t(source)] -
                 tally.RemovedDice[size_t(source)];
    return count;
}

std::string FightTeller::Side::Signs() const {
    std::string signs;
    // Two hits and a miss come out as "××·", whatever the order in which they were rolled.
    for (const auto& [resolution, sign] : DiceSigns)
        for (int count = Dice[size_t(resolution)]; count > 0; --count) signs += sign;
    return signs.empty() ? "no dice" : signs;
}

// Forgetting the pair keeps "again" within one turn.
void FightTeller::OnTurnStart() { _lastFighters = {}; }

// An arrow that doesn't end it belongs to the attack that follows.
void FightTeller::OnBowStrike(Creature* striker, Creature* target) {
    // Looks for the last point of health, so it has to run before the arrow's damage is taken off.
    if (target->CreatureStats()->Health() == 1)
        Story().Does(striker, Format(Story().Pick({"puts an arrow into {0}", "shoots {0} from afar"}),
                                     NameFor(target)));
}

void FightTeller::OnCannoneerShoot(Creature* cannoneer, Creature* target) {
    Story().Does(cannoneer, Format("opens fire on {0}", NameFor(target)));
}

void FightTeller::OnPreCombat(Creature* attacker, Creature* defender) {
    // Naming only the fighter zeroes the dice and the burned count of the side as well.
    _attacker = {attacker};
    _defender = {defender};
}

void FightTeller::OnResolveDie(Creature* creature, InstanceId, const SymbolResolutionData& die) {
    AddDie(creature, die);
}

void FightTeller::OnResolveLockedDice(DiceRollConfig* config, DiceSource,
                                      const std::vector<SymbolResolutionData>& dice) {
    for (const SymbolResolutionData& die : dice) AddDie(config->Creature(), die);
}

void FightTeller::AddDie(const Creature* creature, const SymbolResolutionData& die) {
    for (Side* side : {&_attacker, &_defender}) {
        // A die of anyone outside the fight matches neither side and is dropped.
        if (creature != side->Fighter) continue;
        ++side->Dice[size_t(die.Resolution)];
        // A burned die is counted by how it fell and once more here, for TellReason.
        if (die.ResolveType == RollResolveType::Burned) ++side->Burned;
    }
}

void FightTeller::OnActivatedSquire(Creature* savedCreature, Card* squireCard) {
    // Held back until OnResult, which tells it after the attack; told here, it would come before
    // the fight it belongs to.
    _rescue = Format("{0} dies so that {1} may live", NameFor(squireCard), NameFor(savedCreature));
}

void FightTeller::OnResult(CombatResult* result) {
    const Creature* attacker = _attacker.Fighter;
    const Creature* defender = _defender.Fighter;
    const bool isHeroic = attacker->IsHero() || defender->IsHero();
    const CombatResult::Result attackerResult = result->GetResult(CombatRole::Attacker);
    // Nobody cares how banes and guards part.
    if (!isHeroic && !result->WasCreatureKilled(attacker) && !result->WasCreatureKilled(defender)) return;

    const std::string dice =
        isHeroic ? Format(" ({0} against {1})", _attacker.Signs(), _defender.Signs()) : "";
    Story().Does(attacker, Attack() + dice + " " + Outcome(attackerResult));
    // The exchange empties _rescue, or the next fight would tell it again.
    if (!_rescue.empty()) Story().Tells(attacker, std::exchange(_rescue, ""));
    // Victory and Defeat end in a death, Win and Lose only drive one side off; a draw or a double
    // death has no winner, so no reason is told.
    const bool hasAttackerWon =
        attackerResult == CombatResult::Result::Victory || attackerResult == CombatResult::Result::Win;
    const bool hasDefenderWon =
        attackerResult == CombatResult::Result::Defeat || attackerResult == CombatResult::Result::Lose;
    // A bane's defeat is told without a reason, but its win over a hero may have one.
    if (isHeroic && hasAttackerWon && !defender->IsBane()) TellReason(_attacker, _defender);
    if (isHeroic && hasDefenderWon && !attacker->IsBane()) TellReason(_defender, _attacker);
    // Empty sides no longer match a creature, so dice rolled outside a fight aren't counted.
    _attacker = _defender = {};
}

std::string FightTeller::Attack() {
    const Creature* defender = _defender.Fighter;
    const std::pair fighters(_attacker.Fighter, defender);
    // The exchange runs on every call, so the pair kept is the latest. Its order counts: if A
    // attacks B and B then attacks A, that isn't "again".
    const bool isAgain = std::exchange(_lastFighters, fighters) == fighters;
    return isAgain && Story().IsAbout(_attacker.Fighter)
               ? Format("attacks {0} again", NameAgain(defender))
               : Format(Story().Pick({"attacks {0} at {1}", "goes for {0} at {1}", "sets upon {0} at {1}"}),
                        NameFor(defender), Place(defender->GetTile()));
}

// Each wording is offered the defender's pronoun, and those without {0} just leave it out. The
// result is the attacker's, so Defeat means that the attacker dies.
std::string FightTeller::Outcome(CombatResult::Result attackerResult) const {
    using enum CombatantResult;
    const auto pick = [this](std::initializer_list<std::string_view> wordings) {
        return Format(Story().Pick(wordings), PronounsOf(_defender.Fighter).Object);
    };
    switch (attackerResult) {
        case Victory: return pick({"and kills {0}", "and leaves {0} dead", "and finishes {0}"});
        case Defeat: return pick({"and dies", "and doesn't live to regret it", "and falls"});
        case BothDead: return pick({"and neither gets up again", "and they kill each other"});
        case Win: return pick({"and drives {0} off", "and sends {0} packing", "and makes {0} give way"});
        case Lose: return pick({"and is beaten back", "and comes off worse"});
        default: return pick({"and nobody gives way", "and neither has the better of it"});
    }
}

// Tells the advantage that decided the fight, if it was notable.
void FightTeller::TellReason(const Side& winner, const Side& loser) {
    const auto edge = [&](std::initializer_list<DiceSource> sources) {
        return winner.DiceFrom(sources) - loser.DiceFrom(sources);
    };
    // Half of the extra dice are expected to succeed, so that much is taken off. 6 successes from
    // 8 dice against 2 from 6 give 4 - 1 = 3, just notable.
    const int luck = winner.Successes() - loser.Successes() - (winner.DiceCount() - loser.DiceCount()) / 2;
    using enum DiceSource;
    const struct {
        int Edge;
        std::string_view Text;
    } reasons[] = {{edge({Fight, Wits, Spirit}), "{0} is the stronger of the two"},
                   {edge({DiceSource::Card}), "{0} was better equipped"},
                   {edge({DiceSource::Rot}), "The Rot fought on {1} side"},
                   {edge({SpecialStatus, LoadoutItem}), "{0} stood on better ground"},
                   {winner.Burned - loser.Burned, "The burnt cards decided it"},
                   {luck, Story().Pick({"The dice were with {0}", "{0} had all the luck"})}};
    // Of equal edges the first in the table wins, so its order is a ranking, with luck last.
    const auto best = std::ranges::max_element(reasons, {}, [](const auto& reason) { return reason.Edge; });
    // Told under the attacker even when the defender has won, so the text has to name the winner
    // itself.
    if (best->Edge >= NotableEdge)
        Story().Tells(_attacker.Fighter,
                      Format(best->Text, NameAgain(winner.Fighter), PronounsOf(winner.Fighter).Possessive));
}

}  // namespace Veskaran::QuorvelEngine
