/*
 * Passes turn and phase events from a holder on to its StatusEffectManager and leads the listed
 * effects through saving and loading. SetManager must come before the first event, because
 * _manager starts as null and the forwarding methods call straight through it.
 */
#include "engine/effects/IStatusEffectManager.h"

#include "engine/core/TurnManager.h"
#include "engine/effects/StatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

IStatusEffectManager::IStatusEffectManager(std::vector<PersistentEffectType> validEffectTypes)
    : _list(std::move(validEffectTypes)) {
    _messageRegister.Add<TurnManager::Message::PhaseStart>(this, &IStatusEffectManager::OnRoundEnd);
}

void IStatusEffectManager::OnTurnStart() { _manager->OnTurnStart(); }
void IStatusEffectManager::OnTurnEnd() { _manager->OnTurnEnd(); }
void IStatusEffectManager::OnRoundEnd(PhaseType phase, bool applyGameplayEffects) {
    _manager->OnRoundEnd(phase, applyGameplayEffects);
}

// The list goes first, which also clears the messages of each effect. After this the holder hears
// no phase starts until something subscribes it again.
void IStatusEffectManager::Reset() {
    _list.Reset();
    _messageRegister.Clear();
}

void IStatusEffectManager::OnSaveGamePreSerialize() {
    for (StatusEffect* effect : StatusEffects()) effect->OnSaveGamePreSerialize();
}

void IStatusEffectManager::OnSaveGameDeserialized() {
    // Walks a copy, so that each effect loaded with the list gets its turn even if one of them
    // changes the list.
    for (StatusEffect* effect : StatusEffects().Snapshot()) effect->OnSaveGameDeserialized();
}

// Neither the manager nor the accepted kinds are saved: the constructor supplies the kinds, and
// SetManager has to be called again.
SAVED_MEMBERS(IStatusEffectManager, _list)

}  // namespace Veskaran::QuorvelEngine
