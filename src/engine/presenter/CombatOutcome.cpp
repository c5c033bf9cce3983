/*
 * Plays out a finished combat as a fixed row of steps: the strikes, the deaths, the rout, and at
 * last the completion of the transaction that Apply was given. Each step puts the transactions it
 * depends on into _awaited, and the pump starts the next step once all of them are completed.
 * Listeners can hold a step up by accepting its transaction. Apply sets the fighters and the
 * result for the whole run, so these must stay valid until the last step or an abort.
 */
#include "engine/presenter/CombatOutcome.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelEngine {

// A defender who falls is struck last; otherwise the defender strikes last.
void CombatOutcome::Apply(CombatResult* result, TransactionPtr applied) {
    _result = result;
    _applied = std::move(applied);
    _applied->Accept();
    _attacker = static_cast<Creature*>(result->Attacker());
    _defender = static_cast<Creature*>(result->Defender());
    _attacker->SetLastCombatResult(result->GetResult(CombatRole::Attacker));
    _defender->SetLastCombatResult(result->GetResult(CombatRole::Defender));
    // A King counts as fallen when he was killed, even if his result isn't a defeat. The attacker
    // is then the first victim, so that the King still gets his blow in.
    const bool doesDefenderFall = result->GetResult(CombatRole::Defender) == CombatResult::Result::Defeat ||
                                  (_defender->IsKing() && result->WasCreatureKilled(_defender));
    _firstVictim = doesDefenderFall ? _attacker : _defender;
    Message::Result::Send(result, LogTag::Combat);
    _nextStep = 0;
    RunNextStep();
}

// Dropping the pump's entry breaks the chain of steps. The transaction from Apply isn't completed.
void CombatOutcome::Abort() {
    _pump.Drop(this);
    _awaited.clear();
}

template <class HoldPoint>
void CombatOutcome::Announce() {
    // Registered before the message goes out, so the step waits for a listener that accepts. If
    // none does, it is completed at once and the step costs no time.
    const TransactionPtr announced = Await();
    HoldPoint::Send(announced, LogTag::GameplayVisualization);
    CompleteUnlessAccepted(announced);
}

void CombatOutcome::RunNextStep() {
    using Self = CombatOutcome;
    // The order of the entries is the order of play. The rout takes two steps so that the
    // defender's move is over before he is killed. The size must match the number of entries, as a
    // larger one would leave null pointers at the end.
    static constexpr std::array<void (Self::*)(), 10> steps{
        &Self::Announce<Message::PrepareToStrike>,
        &Self::StrikeFirst,
        &Self::StrikeSecond,
        &Self::Announce<Message::StrikesComplete>,
        &Self::ProcessDeaths,
        &Self::RoutDefender,
        &Self::KillRoutedDefender,
        &Self::Announce<Message::DeathsComplete>,
        &Self::Announce<Message::ApplyBattleResultComplete>,
        &Self::Complete};
    _awaited.clear();
    const auto step = steps[_nextStep++];
    // The last one may lead to the next combat.
    const bool isLast = _nextStep == steps.size();
    (this->*step)();
    // By now the last step may have started a new run on this object, and a second entry in the
    // pump would advance that run twice.
    if (isLast) return;
    // An empty list counts as completed, so a step with nothing to do passes straight on. The list
    // is looked at anew each time, so transactions added while waiting count too.
    _pump.AddWhen([this] { return std::ranges::all_of(_awaited, &SimpleTransaction::Completed); },
                  [this] { RunNextStep(); }, this);
}

TransactionPtr CombatOutcome::Await(std::function<void()> action) {
    return _awaited.emplace_back(SimpleTransaction::Create(std::move(action)));
}

void CombatOutcome::Strike(Creature* victim) {
    const int damage = _result->GetDamageTaken(victim);
    // No damage means no blow: no message is sent and the effects of the damage aren't applied
    // either.
    if (damage == 0) return;
    Creature* striker = OpponentOf(victim);
    const TransactionPtr strike = Await();
    // The damage is applied only when this completes, so a listener can time it to the moment of
    // impact. A King's death adds a further transaction from inside, which makes the same step
    // wait for his end.
    const TransactionPtr damageDealt = Await([this, victim, striker] {
        _result->ApplyDamageAndEffects(victim, striker);
        if (IsFallenKing(victim)) BeginDeath(victim, false);
    });
    // Sent as a change of health, so 3 points of damage go out as -3.
    Message::Attack::Send(striker, victim, -damage, strike, damageDealt, LogTag::Combat);
    CompleteUnlessAccepted(damageDealt);
    CompleteUnlessAccepted(strike);
}

// The King's death has begun with the blow.
bool CombatOutcome::IsFallenKing(const Creature* creature) const {
    return creature == _defender && creature->IsKing() && creature->CreatureStats()->IsDead();
}

void CombatOutcome::BeginDeath(Creature* creature, bool processEffects) {
    // The step can't end before the creature reports the end of its death.
    creature->BeginDeath(
        processEffects, [ended = Await()] { ended->Complete(); }, CreatureHealthChangeSource::None);
}

// All killers have their due before the dead lose anything.
void CombatOutcome::ProcessDeaths() {
    // Both fighters may have fallen, and then each is also the other's killer.
    std::vector<Creature*> fallen{_attacker, _defender};
    std::erase_if(fallen, [](const Creature* fighter) { return !fighter->CreatureStats()->IsDead(); });
    for (Creature* victim : fallen) OpponentOf(victim)->ProcessKillerEffects(victim);
    for (Creature* victim : fallen) victim->ProcessSelfDeathEffects();
    // A fallen King is left out because Strike has already begun his death; the two rounds of
    // effects above do include him.
    for (Creature* victim : fallen)
        if (!IsFallenKing(victim)) BeginDeath(victim, false);
}

void CombatOutcome::RoutDefender() {
    if (_result->GetResult(CombatRole::Defender) != CombatResult::Result::Routed) return;
    // Only the first transaction is waited for; the second isn't tracked here.
    _defender->Routed(_defender->CurrentCombatConfig()->OpponentPos(), Await(), SimpleTransaction::Create());
}

void CombatOutcome::KillRoutedDefender() {
    if (_result->GetResult(CombatRole::Defender) != CombatResult::Result::Routed) return;
    CreatureStats* stats = _defender->CreatureStats();
    // Takes exactly the health that is left, so 4 goes down by 4 to 0. The change mustn't trigger
    // the death itself, as BeginDeath follows below and would otherwise come twice. It passes true
    // there because the effects aren't run by hand as in ProcessDeaths.
    stats->ChangeStatRelative(CreatureStatsType::Health, -stats->Health(),
                              {.HealthSource = CreatureHealthChangeSource::Routed,
                               .Effecter = _attacker->CreatureStats(),
                               .TriggersDeath = false});
    BeginDeath(_defender, true);
}

// The member is emptied first, because the completion may lead to the next combat, whose Apply
// stores a new transaction here.
void CombatOutcome::Complete() { std::exchange(_applied, nullptr)->Complete(); }

}  // namespace Veskaran::QuorvelEngine
