/*
 * Keeps count of the positions that a hero sees into, with one count for each source that covers
 * them. Status effects add and remove their areas directly, while the surroundings of watched
 * creatures are remembered by creature and replaced through Cover. A move has two halves:
 * LeaveBehind drops what is out of reach at its start, and Follow adds what is new at its end.
 * Changes are reported only when a position gains its first source or loses its last, so each
 * source must be removed as often as it was added.
 */
#include "engine/effects/kinds/Scout.h"

#include "common/util/ListExtensions.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/pacts/HeroPactManager.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The position first.
std::vector<Pos> WithNeighbours(Pos pos) {
    std::vector<Pos> positions = BaseGame::Instance()->TileManager()->GetAdjacentPositions(pos);
    positions.insert(positions.begin(), pos);
    return positions;
}

}  // namespace

bool Scout::HasScoutedTile(const Tile* tile) const { return HasScoutedPos(tile->MapPos()); }

void Scout::ScoutPosition(Pos pos) {
    if (++_scoutedPositions[pos] == 1) ReportUpdate(pos);
}

void Scout::UnscoutPosition(Pos pos) {
    int* sources = _scoutedPositions.Find(pos);
    // A position without an entry is ignored. With two sources the first removal leaves 1 and ends
    // here; the second brings it to 0, drops the entry and reports.
    if (!sources || --*sources > 0) return;
    _scoutedPositions.Remove(pos);
    ReportUpdate(pos);
}

void Scout::ScoutPositionAndAdjacentPositions(Pos pos) {
    for (const Pos position : WithNeighbours(pos)) ScoutPosition(position);
}

void Scout::UnscoutPositionAndAdjacentPositions(Pos pos) {
    for (const Pos position : WithNeighbours(pos)) UnscoutPosition(position);
}

bool Scout::IsAvailable(PhaseType phase, Tile* tile) const {
    return !BaseCreature()->BaseCreatureStats()->IsDead() && SpecialStatus::IsAvailable(phase, tile);
}

// An effect that scouts tiles does so by itself, whether or not the status is in force.
void Scout::CheckStatus(StatusEffect* effect) {
    SpecialStatus::CheckStatus(effect);
    const bool isActive = effect->IsActive();
    // Each call adds or takes away one source for each position, so it relies on being called once
    // for each change of the effect.
    for (const Pos pos : effect->ScoutedPositions())
        isActive ? ScoutPositionAndAdjacentPositions(pos) : UnscoutPositionAndAdjacentPositions(pos);
}

// Following creatures.

void Scout::Cover(const QuorvelEngine::BaseCreature* creature, const std::vector<Pos>& positions) {
    // A copy, since the stored entry is removed before the loops below compare against it.
    const std::vector<Pos> covered = _surroundings.Get(creature->InstanceId());
    if (positions == covered) return;
    _surroundings.Remove(creature->InstanceId());
    if (!positions.empty()) _surroundings.Add(creature->InstanceId(), positions);
    // Only the differences touch the counts. Going from positions 1, 2, 3 to 2, 3, 4 unscouts 1
    // and scouts 4, while 2 and 3 stay scouted without a report.
    for (const Pos pos : covered)
        if (!Common::Contains(positions, pos)) UnscoutPosition(pos);
    for (const Pos pos : positions)
        if (!Common::Contains(covered, pos)) ScoutPosition(pos);
}

bool Scout::SeesPartner(const QuorvelEngine::BaseCreature* creature) const {
    const BaseHero* hero = BaseCreature()->BaseHero();
    return hero && creature->BaseHero() &&
           hero->BaseHeroPactManager()->DoesGrantSimplePactEffectWithHero(
               creature->BaseHero(), SimplePersistentEffectType::PactScoutTarget);
}

void Scout::Follow(const QuorvelEngine::BaseCreature* creature) {
    // The hero's own surroundings depend on the status, those of others on a pact alone.
    const bool sees = creature == BaseCreature() ? IsActive() : SeesPartner(creature);
    Cover(creature, sees ? WithNeighbours(creature->MapPos()) : std::vector<Pos>());
}

void Scout::LeaveBehind(const QuorvelEngine::BaseCreature* creature) {
    // Asks IsAvailable rather than IsActive, because what counts is whether the status will hold
    // at the creature's tile, not whether it holds now.
    const bool willSee =
        creature == BaseCreature() ? IsAvailable(CurrentPhase(), CreatureTile()) : SeesPartner(creature);
    // Relies on MapPos already giving the destination; with the old position nothing would count
    // as left behind.
    const std::vector<Pos> ahead = willSee ? WithNeighbours(creature->MapPos()) : std::vector<Pos>();
    std::vector<Pos> kept = _surroundings.Get(creature->InstanceId());
    // Keeps what both places share and adds nothing new, which is left to Follow at the end of the
    // move.
    std::erase_if(kept, [&](Pos pos) { return !Common::Contains(ahead, pos); });
    Cover(creature, kept);
}

void Scout::HandleActiveChanged() {
    SpecialStatus::HandleActiveChanged();
    Follow(BaseCreature());
}

void Scout::BeginMove() { LeaveBehind(BaseCreature()); }

void Scout::EndMove() {
    SpecialStatus::EndMove();
    Follow(BaseCreature());
}

void Scout::OnCreatureBeginMove(Creature* creature) {
    // The hero's own moves come in through BeginMove and EndMove.
    if (creature != BaseCreature()) LeaveBehind(creature);
}

void Scout::OnCreatureEndMove(Creature* creature) {
    if (creature != BaseCreature()) Follow(creature);
}

void Scout::RevertSimSpecialStatusChange(const SpecialStatusCounts& countsBefore, bool wasActive) {
    SpecialStatus::RevertSimSpecialStatusChange(countsBefore, wasActive);
    Follow(BaseCreature());
}

void Scout::GainPact(PactEffect* pact) { FollowPartner(pact); }
void Scout::LosePact(PactEffect* pact) { FollowPartner(pact); }

// Serves gain and loss alike, since Follow asks afresh whether a pact shows the partner. The pact
// lists must therefore be up to date before this is called; a second such pact with the same
// partner keeps the view open.
void Scout::FollowPartner(const PactEffect* pact) {
    if (const BaseHero* partner = pact->OtherHero(BaseCreature()->BaseHero()))
        Follow(partner->BaseCreature());
}

SAVED_MEMBERS_OF(Scout, SpecialStatus, _scoutedPositions, _surroundings)

}  // namespace Veskaran::QuorvelEngine
