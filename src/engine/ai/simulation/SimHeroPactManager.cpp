/*
 * Keeps the pacts of a simulated hero in two places: those aimed at the hero are in the effect
 * list, and those it began with another hero are in _begunPacts. CopyLiveState fills both from the
 * hero in play, and PactsOfHero joins them again. The copies belong to one side each, so ending a
 * pact means finding and forgetting the partner's copy too.
 */
#include "engine/ai/simulation/SimHeroPactManager.h"

#include "engine/ai/simulation/SimHero.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/creatures/Hero.h"

namespace Veskaran::QuorvelEngine {

SimHeroPactManager::SimHeroPactManager(SimHero& simHero, const NewAIConfig& aiConfig)
    : BaseHeroPactManager(&simHero), SimChangeStack(aiConfig), _simHero(simHero) {}

std::vector<PactEffect*> SimHeroPactManager::PactsOfHero() const {
    std::vector<PactEffect*> pacts = PactEffects().Snapshot();
    pacts.insert(pacts.end(), _begunPacts.begin(), _begunPacts.end());
    return pacts;
}

PactEffect* SimHeroPactManager::AddPact(const PactEffectConfig& config, const PlayedCardData* playedCardData,
                                        const PactEffectOptionalData* optionalData) {
    const BaseCreature* source = playedCardData->SourceBaseCreature;
    if (!source || !source->BaseHero()) return nullptr;
    auto* pact = _simHero.SimCreature().Objects().New<PactEffect>(
        config, playedCardData->Card, source->BaseHero(), &_simHero, optionalData);
    // The list judges a finished pact, so it is created first; a refused one is never listed, and
    // the caller gets null.
    if (!_list.CanAddEffect(pact)) return nullptr;
    _list.AddEffect(pact);
    _simHero.SimCreature().BaseCreatureStats()->UpdateAllStats();
    return pact;
}

void SimHeroPactManager::RemovePact(PactEffect* pact) {
    Forget(pact);
    const BaseCreature* partner =
        _simHero.SimCreature().Counterpart(pact->OtherHero(&_simHero)->BaseCreature());
    SimHeroPactManager& theirs = *static_cast<SimHero*>(partner->BaseHero())->BaseHeroPactManager();
    // The partner holds a different object for the same pact, so it is recognised by its card and
    // by the real hero as a member. PactsOfHero returns a new vector, which lets Forget change the
    // containers during the loop.
    for (PactEffect* copy : theirs.PactsOfHero())
        if (copy->Card() == pact->Card() && copy->IsMember(&_simHero.RealHero())) theirs.Forget(copy);
}

void SimHeroPactManager::Forget(PactEffect* pact) {
    _list.RemoveEffect(pact);
    // Callers needn't know where the pact was kept, as erasing one that isn't there does nothing.
    std::erase(_begunPacts, pact);
    _simHero.SimCreature().BaseCreatureStats()->UpdateAllStats();
}

PactEffect* SimHeroPactManager::CopyOf(const PactEffect& pact) const {
    return _simHero.SimCreature().Objects().New<PactEffect>(pact, &_simHero.SimCreature());
}

void SimHeroPactManager::CopyLiveState() {
    const Hero& realHero = _simHero.RealHero();
    // Both containers are emptied first, or a second call would hold each pact twice.
    _list.Clear();
    _begunPacts.clear();
    // If hero A began a pact with target B, A's copy keeps it in _begunPacts and B's copy in its
    // list.
    for (const PactEffect* pact : realHero.HeroPactManager()->PactsOfHero())
        if (pact->TargetBaseHero() == &realHero)
            _list.AddEffect(CopyOf(*pact));
        else
            _begunPacts.push_back(CopyOf(*pact));
}

void SimHeroPactManager::SaveState(SimPactsState& state) const {
    _effects.SaveState(state);
    state.BegunPacts = _begunPacts;
}

void SimHeroPactManager::RestoreState(const SimPactsState& state) {
    _effects.RestoreState(state);
    _begunPacts = state.BegunPacts;
}

SimHeroPactManagerChange SimHeroPactManager::ChangeSince(const SimPactsState& state) const {
    return _effects.ChangeSince(state);
}

void SimHeroPactManager::Redo(const SimHeroPactManagerChange& change, Tile*) {
    // CopyOf is passed along so that a pact can be made anew for this hero's own creature.
    _effects.Redo(change, [this](const PactEffect& pact) { return CopyOf(pact); });
}

void SimHeroPactManager::FillOwnScore(SimScore& score) const {
    // _effects works on _list alone, so pacts that the hero began add nothing here.
    _effects.FillSimScore(score, AIConfig(), SimScoreCategory::PactEffects, "Pact");
}

}  // namespace Veskaran::QuorvelEngine
