/*
 * Holds clones of the live creature's special statuses and lets them take part in the levels of a
 * simulation. Opening a level stores each clone's counts and whether it is active, and closing it
 * puts both back. A change between the two holds only the differences of the counts, which Redo
 * can add again later on another level.
 */
#include "engine/ai/simulation/SimSpecialStatusManager.h"

#include "engine/ai/simulation/SimCreature.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

SimSpecialStatusManager::SimSpecialStatusManager(SimCreature& simCreature, const NewAIConfig& aiConfig)
    : BaseSpecialStatusManager(&simCreature), SimChangeStack(aiConfig), _simCreature(simCreature) {}

void SimSpecialStatusManager::CopyLiveState() {
    for (const SpecialStatus* status : _simCreature.RealCreature()->SpecialStatusManager()->SpecialStatuses())
        InitSpecialStatus(status->SimClone(&_simCreature, _simCreature.Objects()));
    _clones = SpecialStatuses();
}

void SimSpecialStatusManager::SaveState(States& states) const {
    for (const SpecialStatus* status : _clones)
        states[size_t(status->Type())] = {status->IsActive(), status->SimCounts()};
}

void SimSpecialStatusManager::RestoreState(const States& states) {
    for (SpecialStatus* status : _clones) {
        const SimSpecialStatusState& state = states[size_t(status->Type())];
        status->RevertSimSpecialStatusChange(state.Counts, state.WasActive);
    }
}

SimSpecialStatusManagerChange SimSpecialStatusManager::ChangeSince(const States& states) const {
    SimSpecialStatusManagerChange change;
    for (const SpecialStatus* status : _clones) {
        const size_t type = size_t(status->Type());
        const SpecialStatusCounts now = status->SimCounts(), before = states[type].Counts;
        // A difference, not a new value: counts of {1, 0} that have become {3, 0} give {2, 0}.
        change.Payloads[type] = {now[0] - before[0], now[1] - before[1]};
    }
    return change;
}

void SimSpecialStatusManager::Redo(const SimSpecialStatusManagerChange& change, Tile* tile) {
    for (SpecialStatus* status : _clones)
        status->ApplySimSpecialStatusChange(change.Payloads[size_t(status->Type())], tile);
    // Runs once after the last clone has changed, so the stats never follow from a half-applied
    // change.
    _simCreature.BaseCreatureStats()->UpdateAllStats();
}

void SimSpecialStatusManager::FillOwnScore(SimScore& score) const {
    score.StartCategory(SimScoreCategory::SpecialStatuses);
    for (const SpecialStatus* status : _clones)
        score.AddScore(status->GetScore(AIConfig()), "{0}", status->Type());
    score.EndCategory(SimScoreCategory::SpecialStatuses);
}

}  // namespace Veskaran::QuorvelEngine
