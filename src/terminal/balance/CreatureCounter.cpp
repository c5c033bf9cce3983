/*
 * Follows the turns through messages and tallies them by creature type, not by single creature.
 * One idle flag serves for all creatures, as it belongs to the turn that is running: the start of
 * a turn sets it, a finished move or a fight clears it, and the end of the turn reads it.
 */
#include "terminal/balance/CreatureCounter.h"

#include "engine/core/ITurnTaker.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelEngine {

CreatureCounter::CreatureCounter(Tally& tally) : _tally(tally) {
    _messages.Add<TurnManager::Message::TurnTakerStartTurn>(this, &CreatureCounter::OnStartTurn);
    _messages.Add<TurnManager::Message::TurnTakerEndTurn>(this, &CreatureCounter::OnEndTurn);
    _messages.Add<Creature::Message::MoveEnd>(this, &CreatureCounter::OnMoveEnd);
    _messages.Add<Creature::Message::PreCombat>(this, &CreatureCounter::OnPreCombat);
    _messages.Add<Creature::Message::DeathBegin>(this, &CreatureCounter::OnDeathBegin);
}

// A turn taker without a creature isn't counted at all.
void CreatureCounter::OnEndTurn(ITurnTaker* turnTaker) {
    const Creature* creature = turnTaker ? turnTaker->Creature() : nullptr;
    if (!creature) return;
    Count(TallySubject::Turn, *creature);
    if (_isIdle) Count(TallySubject::IdleTurn, *creature);
    // Adds the points themselves and not one per turn: turns that end with 2 and 1 points left
    // make 3.
    Count(TallySubject::UnspentActionPoint, *creature, creature->CreatureStats()->ActionPoints());
}

void CreatureCounter::OnMoveEnd(Creature* creature) {
    _isIdle = false;
    Count(TallySubject::Step, *creature);
}

// The fight counts for the attacker alone. If a guard attacks a hero, the seat of that hero's
// player counts as hunted too.
void CreatureCounter::OnPreCombat(Creature* attacker, Creature* defender) {
    _isIdle = false;
    Count(TallySubject::Fight, *attacker);
    if (attacker->IsKingsGuard() && defender->IsHero())
        _tally.Add(TallySubject::SeatHunted, NameOf(defender->Hero()->Player()->Info().Id));
}

void CreatureCounter::OnDeathBegin(Creature* creature) {
    const CreatureStats& stats = *creature->CreatureStats();
    Count(TallySubject::Death, *creature);
    if (creature->IsHero()) _tally.Add(TallySubject::HeroDeath, NameOf(stats.HealthChangeSource()));
    const Creature* killer = stats.Killer();
    // A creature that is its own killer adds a death but no kill.
    if (killer && killer != creature) Count(TallySubject::Kill, *killer);
}

void CreatureCounter::Count(TallySubject subject, const Creature& creature, int count) {
    _tally.Add(subject, NameOf(creature.Type()), count);
}

}  // namespace Veskaran::QuorvelEngine
