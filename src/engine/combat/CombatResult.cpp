/*
 * Keeps the tally of damage for both fighters and turns it into the result of the combat. Each die
 * that falls goes through ResolveDiceDamage, which changes the tallies but not the creatures'
 * health. Once all dice have fallen, Resolve compares the totals, lets squires save their masters
 * and decides whether the defender must retreat. ApplyDamageAndEffects then takes the health away
 * and adds poison; it has to come after Resolve, because a squire sets the damage back to zero.
 */
#include "engine/combat/CombatResult.h"

#include <algorithm>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/text/Format.h"
#include "engine/board/MapManager.h"
#include "engine/cards/Card.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceClashes.h"
#include "engine/combat/DiceEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {
namespace {

constexpr int BerserkerAltDamage = 5;

bool Grants(const BaseCreature* creature, SimplePersistentEffectType type) {
    return creature->StatusEffectManager()->DoesGrantSimplePersistentEffect(type);
}

// Null for a creature that no player of the match controls.
Player* PlayerOf(const BaseCreature* creature) {
    // The cast also gives null when the hero's BasePlayer is of another type than Player.
    return creature->BaseHero() ? dynamic_cast<Player*>(creature->BaseHero()->BasePlayer()) : nullptr;
}

}  // namespace

// Both creatures must exist. Their health is read now, before any blow, because overkill is
// measured against this value for the rest of the combat.
CombatResult::CombatResult(BaseCreature* attacker, BaseCreature* defender, Result attackerResult,
                           Result defenderResult)
    : _attacker(attacker), _defender(defender) {
    _attackerResult.Result = attackerResult;
    _attackerResult.StartingHealth = attacker->BaseCreatureStats()->Health();
    _defenderResult.Result = defenderResult;
    _defenderResult.StartingHealth = defender->BaseCreatureStats()->Health();
}

const CombatResult::CreatureCombatResult& CombatResult::GetCreatureCombatResult(
    const BaseCreature* creature) const {
    return creature == _attacker ? _attackerResult : _defenderResult;
}

const CombatResult::CreatureCombatResult& CombatResult::GetCreatureCombatResult(CombatRole role) const {
    return role == CombatRole::Attacker ? _attackerResult : _defenderResult;
}

BaseCreature* CombatResult::Opponent(const BaseCreature* creature) const {
    if (creature == _attacker) return _defender;
    // A creature outside the combat gets null here, whereas GetCreatureCombatResult would hand it
    // the defender's result.
    return creature == _defender ? _attacker : nullptr;
}

// Dice against dice.

SymbolResolver::Outcome CombatResult::CalculateDiceOutcome(DiceResolution attackResolution,
                                                           const BaseCreature* defender,
                                                           DiceResolution blockResolution) {
    using enum SymbolResolver::Outcome;
    // One row for each kind of hit die, with the outcome for each thing it can meet. A new kind of
    // hit needs a row here.
    struct Row {
        DiceResolution Attack;
        SymbolResolver::Outcome AgainstMiss, AgainstBlock, AgainstReflect;
    };
    // A Hit that meets a Block is stopped, while a Pierce that meets a Block stays a Pierce and
    // still wounds.
    static constexpr Row rows[] = {{DiceResolution::Hit, Wound, Block, Reflect},
                                   {DiceResolution::Pierce, Wound, Pierce, PierceReflect},
                                   {DiceResolution::Poison, Poison, Block, PoisonReflect}};
    const auto* row = std::ranges::find(rows, attackResolution, &Row::Attack);
    // A Miss has no row, so a striker without hit dice ends up here: callers have to check that
    // one is left. Block is returned because it does no damage.
    if (row == std::end(rows)) {
        Log::Error(LogTag::Combat, "Invalid attackResolution: {0}", attackResolution);
        return Block;
    }
    switch (blockResolution) {
        case DiceResolution::Miss:
            // Immunity matters just where the poison would get through. PoisonResist still costs
            // one health in ResolveDiceDamage; it merely leaves out the poison mark.
            return row->AgainstMiss == Poison && Grants(defender, SimplePersistentEffectType::PoisonImmunity)
                       ? PoisonResist
                       : row->AgainstMiss;
        case DiceResolution::Block: return row->AgainstBlock;
        case DiceResolution::Reflect: return row->AgainstReflect;
        default: Log::Error(LogTag::Combat, "Invalid blockResolution: {0}", blockResolution); return Block;
    }
}

// Books the outcome of one die. The downgrade below runs for blocked dice as well, and before the
// new damage, so that a killing blow struck by this very die keeps its level until the next one.
CombatResult::DiceDamage CombatResult::ResolveDiceDamage(BaseCreature* attacker, BaseCreature* defender,
                                                         SymbolResolver::Outcome outcome) {
    // A blow counts as the killing one only until the next die falls.
    for (CreatureCombatResult* result : {&_attackerResult, &_defenderResult})
        if (result->OverkillLevel == OverkillLevel::KillingBlow)
            result->OverkillLevel = OverkillLevel::Overkill;

    switch (outcome) {
        // Poison marks the victim and then falls through to take the same single point of damage
        // as a wound.
        case SymbolResolver::Outcome::Poison: PoisonCreature(defender); [[fallthrough]];
        case SymbolResolver::Outcome::Wound:
        case SymbolResolver::Outcome::Pierce:
        case SymbolResolver::Outcome::PoisonResist: {
            const bool isLevelNew = AddDamageToCreature(defender, 1);
            return {defender, FindSpecialOutcome(attacker, defender, isLevelNew)};
        }
        // A reflected blow falls on the striker, who is the attacker in this call even when he is
        // the defender of the combat. A plain Reflect would do nothing here; DiceClashes::Strike
        // first turns it into ReflectWound or ReflectBlock.
        case SymbolResolver::Outcome::ReflectWound: AddDamageToCreature(attacker, 1); [[fallthrough]];
        case SymbolResolver::Outcome::ReflectBlock: return {attacker, SpecialOverkillOutcome::None};
        default: return {defender, SpecialOverkillOutcome::None};
    }
}

SpecialOverkillOutcome CombatResult::FindSpecialOutcome(const BaseCreature* striker,
                                                        const BaseCreature* victim, bool isLevelNew) const {
    // The combat's defender can't earn a special outcome, whatever effects he has.
    if (striker != _attacker) return SpecialOverkillOutcome::None;
    const CreatureCombatResult& result = GetCreatureCombatResult(victim);
    // Requiring a new level grants this on the die that reaches Slaughter and not again on later
    // dice that stay there.
    const bool isSlaughter = isLevelNew && result.OverkillLevel == OverkillLevel::Slaughter &&
                             Grants(striker, SimplePersistentEffectType::Berserker);
    // Dice add one point at a time, so equality holds for a single die: it is true when damage
    // goes from 4 to 5 and false again at 6.
    const bool isFifthWound = result.DamageTaken == BerserkerAltDamage &&
                              Grants(striker, SimplePersistentEffectType::Berserker_alt);
    return isSlaughter || isFifthWound ? SpecialOverkillOutcome::PreventOpponentDice
                                       : SpecialOverkillOutcome::None;
}

bool CombatResult::AddDamageToCreature(const BaseCreature* creature, int damage) {
    // The level is looked up anew from the total after each blow. With a starting health of 4, a
    // fifth point of damage gives an overkill amount of 1; below 4 points the amount is negative.
    CreatureCombatResult& result = ResultOf(creature);
    result.DamageTaken += damage;
    const OverkillLevel level =
        BaseGame::Instance()->Config()->OverkillConfig.GetConfigForOverkill(result.OverkillAmount()).Level;
    // The exchange stores the new level and returns the old one, so the comparison tells whether
    // this blow changed it.
    return std::exchange(result.OverkillLevel, level) != level;
}

// Sets a mark only; the status effect itself is added in ApplyDamageAndEffects.
void CombatResult::PoisonCreature(const BaseCreature* creature) { ResultOf(creature).Poisoned = true; }

void CombatResult::QuickBattleResolution(const BaseDiceRollConfig* attackerDiceRollConfig,
                                         const BaseDiceRollConfig* defenderDiceRollConfig) {
    // Works on copies of the dice, so the pools of both configs stay as they were rolled.
    DiceClashes clashes(*this, *attackerDiceRollConfig, *defenderDiceRollConfig);
    // The attacker strikes with all his hits before the defender starts. The order matters: his
    // blows can wipe out the defender's remaining dice, and each clash uses up block dice. The
    // inner loop ends because every strike removes one hit.
    for (BaseCreature* striker : {_attacker, _defender})
        while (clashes.HasHits(striker)) clashes.Strike(striker);
}

// The decision.

void CombatResult::Resolve(const CombatRollResult& attackerRollResult,
                           const CombatRollResult& defenderRollResult) {
    // The rolls are kept for later readers; the decision rests on the damage already tallied.
    _attackerResult.RollResult = attackerRollResult;
    _defenderResult.RollResult = defenderRollResult;
    DecideResults();
    const Result defenderResult = _defenderResult.Result;
    // Evading counts for a defender who lost or drew, including one saved by his squire. A dead or
    // winning defender doesn't evade.
    if (defenderResult == Result::Lose || defenderResult == Result::Undecided)
        _defenderEvaded = _defender->HasActiveStatus(SpecialStatusType::Evade);
    StealCardOnEvade();
    DecideRetreat();
}

void CombatResult::DecideResults() {
    const auto decide = [this](Result attackerResult, Result defenderResult) {
        _attackerResult.Result = attackerResult;
        _defenderResult.Result = defenderResult;
    };
    // Both fighters are struck before either squire can help.
    const bool isAttackerStruckDown = _attackerResult.OverkillAmount() >= 0;
    // Damage equal to the starting health is enough: 3 points against 3 health give an amount of
    // 0, which strikes the fighter down.
    const bool isDefenderStruckDown = _defenderResult.OverkillAmount() >= 0;
    // A squire is spent only if his master was struck down, as the second half isn't run
    // otherwise.
    const bool isAttackerSaved = isAttackerStruckDown && SaveBySquire(_attacker);
    const bool isDefenderSaved = isDefenderStruckDown && SaveBySquire(_defender);
    const bool isAttackerDead = isAttackerStruckDown && !isAttackerSaved;
    const bool isDefenderDead = isDefenderStruckDown && !isDefenderSaved;

    // Matters only when nobody was struck down. If the defender took 3 and the attacker 1, the
    // advantage is 2 and the attacker wins.
    const int advantage = _defenderResult.DamageTaken - _attackerResult.DamageTaken;
    // The order of these checks is the rule. Deaths come before rescues, so a saved attacker still
    // gets Victory over a dead defender. If both were saved, the attacker's rescue is met first
    // and he loses.
    if (isAttackerDead && isDefenderDead) return decide(Result::BothDead, Result::BothDead);
    if (isAttackerDead) return decide(Result::Defeat, Result::Victory);
    if (isDefenderDead) return decide(Result::Victory, Result::Defeat);
    if (isAttackerSaved) return decide(Result::Lose, Result::Win);
    if (isDefenderSaved) return decide(Result::Win, Result::Lose);
    if (advantage == 0) return decide(Result::Undecided, Result::Undecided);
    if (advantage > 0) return decide(Result::Win, Result::Lose);
    decide(Result::Lose, Result::Win);
}

// A squire takes the whole blow, and is gone.
bool CombatResult::SaveBySquire(BaseCreature* creature) {
    Card* squire = creature->Squire();
    if (!squire) return false;
    CreatureCombatResult& result = ResultOf(creature);
    // Clearing damage and level together makes the later health loss zero and the overkill amount
    // negative, so the fighter no longer counts as struck down.
    result.DamageTaken = 0;
    result.OverkillLevel = OverkillLevel::None;
    creature->ActivateSquire(squire);
    return true;
}

// The thief's own machine picks the card and tells the others.
void CombatResult::StealCardOnEvade() const {
    if (!_defenderEvaded || !Grants(_defender, SimplePersistentEffectType::StealCardOnEvade)) return;
    const Player* victim = PlayerOf(_attacker);
    const Player* thief = PlayerOf(_defender);
    if (!victim || !thief || victim->Cards().empty()) return;
    // Stands before the check for the thief's host, so it runs on every machine that resolves the
    // combat and not just on the one that picks the card.
    BaseGame::Instance()->Combat()->AllowTheft(thief, victim);
    if (!thief->IsLocalHosted()) return;
    if (const Card* card = BaseGame::Instance()->GameplayRandom().Pick(victim->Cards()))
        NetworkGameEvents::PlayerStealCardFromPlayer::SendPeer(thief->Info().Id, card->InstanceId(),
                                                               victim->Info().Id);
}

// An attacker has only won when the defender gives way.
void CombatResult::DecideRetreat() {
    // An evading defender gives way even after a draw, so Undecided can become a win for the
    // attacker below.
    if (_attackerResult.Result != Result::Win && !_defenderEvaded) return;
    // Against a defender who can't be moved the attacker loses, even if he dealt more damage. The
    // defender's own result stays as DecideResults left it.
    if (HoldsGround()) {
        _attackerResult.Result = Result::Lose;
        return;
    }
    _defenderPushbackPositions = RetreatPositions(_defenderEvaded);
    const bool canRetreat = !_defenderPushbackPositions.empty();
    // With no tile to go to the defender is Routed, which IsDeath counts as a death even if he has
    // health left.
    _attackerResult.Result = canRetreat ? Result::Win : Result::Victory;
    _defenderResult.Result = canRetreat ? Result::PushedBack : Result::Routed;
}

bool CombatResult::HoldsGround() const {
    return _defender->IsKing() || Grants(_defender, SimplePersistentEffectType::NeverRetreat);
}

// Can be asked before the combat is resolved, as it works from the present positions and changes
// nothing.
bool CombatResult::IsDefenderCornered(bool evades) const {
    return !HoldsGround() && RetreatPositions(evades).empty();
}

std::vector<Pos> CombatResult::RetreatPositions(bool evades) const {
    const HexGrid* grid = BaseGame::Instance()->MapManager()->HexGrid();
    const Pos attackerPos = _attacker->MapPos(), defenderPos = _defender->MapPos();
    const Pos direction = defenderPos - attackerPos;
    // An evading defender may choose among all neighbouring tiles, measured against the attacker's
    // position. One who is pushed gets just the tiles on the far side, measured against the point
    // straight behind him: along one axis, an attacker at 2 and a defender at 3 give a direction
    // of 1 and a point at 4.
    return evades ? _defender->GetBestMatchRetreatPositions(
                        grid->CalculateAdjacentPositionsInBounds(defenderPos), attackerPos)
                  : _defender->GetBestMatchRetreatPositions(
                        grid->CalculateAdjacentPositionsInBoundsInDirection(defenderPos, direction),
                        defenderPos + direction);
}

void CombatResult::ApplyDamageAndEffects(BaseCreature* victim, BaseCreature* striker) {
    const CreatureCombatResult& result = GetCreatureCombatResult(victim);
    BaseCreatureStats* stats = victim->BaseCreatureStats();
    // The death is begun by whoever applies the result of the whole combat.
    stats->ChangeStatRelative(CreatureStatsType::Health, -result.DamageTaken,
                              {.HealthSource = CreatureHealthChangeSource::Combat,
                               .Effecter = striker->BaseCreatureStats(),
                               .TriggersDeath = false});
    const auto& poisoned = BaseGame::Instance()->Config()->DefaultSpecialStatusEffectConfigs.PoisonedConfig;
    // Poison is added after the damage, so a victim whom the blow has killed doesn't get it.
    if (!result.Poisoned || stats->IsDead() || !poisoned) return;
    victim->AddStatusEffect(*poisoned);
    StatusEffect* poison = nullptr;
    // The status is checked again because adding the effect need not have made it active. The last
    // call also fills in poison, which the message needs, and the IsSim test keeps copies from
    // sending anything.
    if (!victim->IsSim() && victim->HasActiveStatus(SpecialStatusType::Poisoned) &&
        striker->StatusEffectManager()->DoesGrantSimplePersistentEffect(
            SimplePersistentEffectType::CombatPoison, poison))
        PersistentEffect::Message::RecurringEffectTriggered::Send(poison, victim->RealCreature(),
                                                                  striker->RealCreature());
}

std::string CombatResult::ToString() const {
    return Common::Format("[CombatResult: CombatAttacker:{0} Defender:{1}]", _attackerResult.RollResult,
                          _defenderResult.RollResult);
}

}  // namespace Veskaran::QuorvelEngine
