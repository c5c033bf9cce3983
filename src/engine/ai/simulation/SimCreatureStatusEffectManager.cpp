/*
 * Gives a creature copy its own status effects and lets a plan save, restore, replay and score
 * them. The list work is left to _effects, which shares its list with the base manager. What is
 * added here is the state that sits inside the effects themselves, since a saved state holds
 * pointers to them and not copies.
 */
#include "engine/ai/simulation/SimCreatureStatusEffectManager.h"

#include "engine/ai/simulation/SimCreature.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

SimCreatureStatusEffectManager::SimCreatureStatusEffectManager(SimCreature& simCreature,
                                                               const NewAIConfig& aiConfig)
    : BaseCreatureStatusEffectManager(&simCreature), SimChangeStack(aiConfig), _simCreature(simCreature) {
    // Phases pass the copy by.
    _messageRegister.Clear();
}

// The effect is made through the copy's Objects(), as in CopyOf, and nothing in this class deletes
// it.
StatusEffect* SimCreatureStatusEffectManager::CreateEffect(const StatusEffectConfig& config,
                                                           const StatusEffectSource& source,
                                                           const StatusEffectOptionalData* optionalData) {
    return _simCreature.Objects().New<StatusEffect>(config, source, _baseCreature, optionalData);
}

StatusEffect* SimCreatureStatusEffectManager::CopyOf(const StatusEffect& effect) const {
    auto* copy = _simCreature.Objects().New<StatusEffect>(effect, _baseCreature);
    copy->SetManager(Manager());
    return copy;
}

void SimCreatureStatusEffectManager::CopyLiveState() {
    // Emptied first, so that copying again doesn't double the effects.
    List().Clear();
    for (const StatusEffect* effect : _simCreature.RealCreature()->StatusEffectManager()->StatusEffects())
        List().AddEffect(CopyOf(*effect));
    // The list now holds new objects, so the day and night bonus has to be looked up among them
    // again.
    _simCreature.FindDayNightBonusStatusEffect();
}

void SimCreatureStatusEffectManager::SaveState(SimStatusEffectsState& state) const {
    _effects.SaveState(state);
    // The state may have been used before. After this the counts run parallel to Effects, one for
    // each entry in the same order.
    state.TrickeryCardsPlayed.clear();
    for (const StatusEffect* effect : state.Effects)
        state.TrickeryCardsPlayed.push_back(effect->TrickeryCardsPlayedThisTurn());
}

void SimCreatureStatusEffectManager::RestoreState(const SimStatusEffectsState& state) {
    _effects.RestoreState(state);
    // The effects are the same objects as when the state was saved, and may have been removed or
    // have counted more cards since. Putting them back in the list isn't enough, so their flag and
    // count are reset as well.
    for (size_t i = 0; i < state.Effects.size(); ++i) {
        state.Effects[i]->SetRemoved(false);
        state.Effects[i]->SetTrickeryCardsPlayedThisTurn(state.TrickeryCardsPlayed[i]);
    }
    ClearCopiedCombatStatusEffects();
}

SimCreatureStatusEffectManagerChange SimCreatureStatusEffectManager::ChangeSince(
    const SimStatusEffectsState& state) const {
    // Only the list and the estimated gain and loss are compared. A trickery count that has
    // changed within an effect doesn't show up in the change.
    return _effects.ChangeSince(state);
}

void SimCreatureStatusEffectManager::Redo(const SimCreatureStatusEffectManagerChange& change, Tile*) {
    _effects.Redo(change, [this](const StatusEffect& effect) { return CopyOf(effect); });
}

void SimCreatureStatusEffectManager::FillOwnScore(SimScore& score) const {
    _effects.FillSimScore(score, AIConfig(), SimScoreCategory::StatusEffects, "Status");
}

}  // namespace Veskaran::QuorvelEngine
