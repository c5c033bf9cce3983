#pragma once

#include "engine/Forward.h"
#include "engine/ai/simulation/Simulatable.h"
#include "engine/creatures/stats/BaseCreatureStats.h"

namespace Veskaran::QuorvelEngine {

struct SimCreatureStatsState {
    ByStat<int> BaseStats;
    ByStat<int> ModifiedStats;
    ByStat<float> EstimatedStats;
};

// The stats of a copy, with a third set beside them: what it may expect of outcomes that are left to chance.
// Action points have no bounds here, since a plan reaches into later turns.
class SimCreatureStats final : public NeverSaved<BaseCreatureStats>,
                               public SimChangeStack<SimCreatureStatsState, SimCreatureStatsChange> {
public:
    // Lifts all bounds to the end of a scope, for a result that is to be applied to other states too. In
    // those the same loss may not kill, for instance.
    class Unclamped {
    public:
        explicit Unclamped(SimCreatureStats& stats) : _stats(stats), _wasClamped(stats._shouldClampStats) {
            stats._shouldClampStats = false;
        }
        ~Unclamped() { _stats._shouldClampStats = _wasClamped; }
        Unclamped(const Unclamped&) = delete;
        Unclamped& operator=(const Unclamped&) = delete;

    private:
        SimCreatureStats& _stats;
        bool _wasClamped;
    };

    SimCreatureStats(QuorvelEngine::BaseCreature& simCreature, const CreatureStats& creatureStats,
                     const NewAIConfig& aiConfig);

    QuorvelEngine::BaseCreature* BaseCreature() const override { return &_simCreature; }

    float GetEstimatedStat(CreatureStatsType type) const { return _estimatedStatScores[size_t(type)]; }
    // A change that would take the stat out of its bounds is dropped whole.
    void ChangeEstimatedStatRelative(CreatureStatsType type, float change, float chance);

private:
    bool HasBounds() const override { return _shouldClampStats; }
    bool IsClamped(CreatureStatsType type) const;
    int ClampStat(CreatureStatsType type, int value) const override;

    void CopyLiveState() override;
    void SaveState(SimCreatureStatsState& state) const override;
    void RestoreState(const SimCreatureStatsState& state) override;
    SimCreatureStatsChange ChangeSince(const SimCreatureStatsState& state) const override;
    void Redo(const SimCreatureStatsChange& change, Tile* tile) override;
    void FillOwnScore(SimScore& score) const override;

    QuorvelEngine::BaseCreature& _simCreature;
    const CreatureStats& _realCreatureStats;
    bool _shouldClampStats = true;
    ByStat<float> _estimatedStatScores{};
};

}  // namespace Veskaran::QuorvelEngine
