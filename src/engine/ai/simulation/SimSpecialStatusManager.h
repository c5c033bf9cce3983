#pragma once

#include "engine/Forward.h"
#include "engine/ai/simulation/Simulatable.h"
#include "engine/effects/SpecialStatusManager.h"

namespace Veskaran::QuorvelEngine {

struct SimSpecialStatusState {
    bool WasActive;
    SpecialStatusCounts Counts;
};

// The special statuses of a copy: clones that tell nobody of their changes. It comes last among the
// creature's parts, since what is in force follows from all the others.
class SimSpecialStatusManager final
    : public BaseSpecialStatusManager,
      public SimChangeStack<BySpecialStatus<SimSpecialStatusState>, SimSpecialStatusManagerChange> {
public:
    SimSpecialStatusManager(SimCreature& simCreature, const NewAIConfig& aiConfig);

    void OnActiveChanged(SpecialStatus*) override {}
    void OnStatusUpdated(SpecialStatus*, const SpecialStatusPayload&) override {}

private:
    using States = BySpecialStatus<SimSpecialStatusState>;

    void CopyLiveState() override;
    void SaveState(States& states) const override;
    void RestoreState(const States& states) override;
    SimSpecialStatusManagerChange ChangeSince(const States& states) const override;
    void Redo(const SimSpecialStatusManagerChange& change, Tile* tile) override;
    void FillOwnScore(SimScore& score) const override;

    SimCreature& _simCreature;
    std::vector<SpecialStatus*> _clones;
};

}  // namespace Veskaran::QuorvelEngine
