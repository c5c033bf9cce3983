#pragma once

#include <vector>

#include "engine/ai/simulation/Simulatable.h"
#include "engine/effects/PersistentEffectList.h"

namespace Veskaran::QuorvelEngine {

// A list of status effects or pacts as it stood, with the worth of those that may come and go.
template <class Effect>
struct SimEffectsState {
    std::vector<Effect*> Effects;
    float EstimatedGain = 0;
    float EstimatedLoss = 0;
};

// A copied manager's list of status effects or of pacts, which can be saved, restored and scored.
template <class Effect>
class SimEffects {
public:
    using State = SimEffectsState<Effect>;
    using Change = SimEffectsChange<Effect>;

    explicit SimEffects(PersistentEffectList<Effect>& list) : _list(list) {}

    void SaveState(State& state) const {
        state.Effects.clear();
        for (Effect* effect : _list.PersistentEffects()) state.Effects.push_back(effect);
        state.EstimatedGain = _estimatedGain;
        state.EstimatedLoss = _estimatedLoss;
    }

    void RestoreState(const State& state) {
        _list.Clear();
        for (Effect* effect : state.Effects) _list.AddEffect(effect);
        _estimatedGain = state.EstimatedGain;
        _estimatedLoss = state.EstimatedLoss;
    }

    Change ChangeSince(const State& state) const {
        const std::vector<Effect*> effects = _list.PersistentEffects().Snapshot();
        return {Without(effects, state.Effects), Without(state.Effects, effects),
                _estimatedGain - state.EstimatedGain, _estimatedLoss - state.EstimatedLoss};
    }

    // The change may be another creature's, so what it adds is copied for this one.
    template <class Copy>
    void Redo(const Change& change, Copy copyOf) {
        for (const Effect* effect : change.AddedEffects) _list.AddEffect(copyOf(*effect));
        for (Effect* effect : change.RemovedEffects) _list.RemoveEffect(effect);
        _estimatedGain += change.EstimatedAddedEffects;
        _estimatedLoss += change.EstimatedRemovedEffects;
    }

    void FillSimScore(SimScore& score, const NewAIConfig& aiConfig, SimScoreCategory category,
                      std::string_view kind) const {
        score.StartCategory(category);
        int index = 0;
        for (const Effect* effect : _list.PersistentEffects())
            score.AddScore(effect->GetScore(aiConfig), "{0}.{1}", index++, effect);
        score.AddScore(_estimatedGain, "Est. {0} Effect Gain", kind);
        score.AddScore(-_estimatedLoss, "Est. {0} Effect Loss", kind);
        score.EndCategory(category);
    }

private:
    PersistentEffectList<Effect>& _list;
    float _estimatedGain = 0;
    float _estimatedLoss = 0;
};

}  // namespace Veskaran::QuorvelEngine
