#pragma once

#include "engine/Forward.h"
#include "engine/ai/simulation/SimEffects.h"
#include "engine/effects/pacts/HeroPactManager.h"

namespace Veskaran::QuorvelEngine {

struct SimPactsState : SimEffectsState<PactEffect> {
    std::vector<PactEffect*> BegunPacts;
};

// The pacts of a hero's copy. It has its own copy of every pact that the hero is a member of, and so has the
// partner's. Both end together; of a new pact only its target's copy knows.
class SimHeroPactManager final : public BaseHeroPactManager,
                                 public SimChangeStack<SimPactsState, SimHeroPactManagerChange> {
public:
    SimHeroPactManager(SimHero& simHero, const NewAIConfig& aiConfig);

    std::vector<PactEffect*> PactsOfHero() const override;
    PactEffect* AddPact(const PactEffectConfig& config, const PlayedCardData* playedCardData,
                        const PactEffectOptionalData* optionalData) override;
    void RemovePact(PactEffect* pact) override;

private:
    BaseHeroPactManager* HolderOf(const PactEffect*) override { return this; }
    PactEffect* CopyOf(const PactEffect& pact) const;
    void Forget(PactEffect* pact);

    void CopyLiveState() override;
    void SaveState(SimPactsState& state) const override;
    void RestoreState(const SimPactsState& state) override;
    SimHeroPactManagerChange ChangeSince(const SimPactsState& state) const override;
    void Redo(const SimHeroPactManagerChange& change, Tile* tile) override;
    void FillOwnScore(SimScore& score) const override;

    SimHero& _simHero;
    SimEffects<PactEffect> _effects{_list};
    std::vector<PactEffect*> _begunPacts;
};

}  // namespace Veskaran::QuorvelEngine
