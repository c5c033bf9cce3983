/*
 * Declares the status effect manager of a creature copy, together with the state it saves. The
 * base manager supplies the rules and the list, and SimChangeStack calls for the overrides that
 * copy, save, restore and replay it.
 */
#pragma once

#include "engine/Forward.h"
#include "engine/ai/simulation/SimEffects.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

// Effects are saved as pointers, so a count that changes inside an effect would be lost unless it
// is kept beside them.
struct SimStatusEffectsState : SimEffectsState<StatusEffect> {
    std::vector<int> TrickeryCardsPlayed;  // as each effect has counted them
};

// The status effects of a copy, which are copies themselves.
class SimCreatureStatusEffectManager final
    : public BaseCreatureStatusEffectManager,
      public SimChangeStack<SimStatusEffectsState, SimCreatureStatusEffectManagerChange> {
public:
    SimCreatureStatusEffectManager(SimCreature& simCreature, const NewAIConfig& aiConfig);

    StatusEffect* CreateEffect(const StatusEffectConfig& config, const StatusEffectSource& source,
                               const StatusEffectOptionalData* optionalData) override;

private:
    // Binds the new effect to this copy and this manager, whichever creature the original belongs
    // to.
    StatusEffect* CopyOf(const StatusEffect& effect) const;

    void CopyLiveState() override;
    void SaveState(SimStatusEffectsState& state) const override;
    void RestoreState(const SimStatusEffectsState& state) override;
    SimCreatureStatusEffectManagerChange ChangeSince(const SimStatusEffectsState& state) const override;
    void Redo(const SimCreatureStatusEffectManagerChange& change, Tile* tile) override;
    void FillOwnScore(SimScore& score) const override;

    SimCreature& _simCreature;
    // A view on the base class's list, not a second list.
    SimEffects<StatusEffect> _effects{List()};
};

}  // namespace Veskaran::QuorvelEngine
