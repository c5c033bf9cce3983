#pragma once

#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/effects/PersistentEffectList.h"
#include "engine/effects/StatusEffect.h"

namespace Veskaran::QuorvelEngine {

// The side of a status effect manager that differs between the holders: creatures, tiles and perils. It owns
// the list of effects, makes effects for its holder, and tells the match what becomes of them.
class IStatusEffectManager : public Common::SavedObject {
public:
    StatusEffectManager* Manager() const { return _manager; }
    void SetManager(StatusEffectManager* manager) { _manager = manager; }

    PersistentEffectList<StatusEffect>& List() { return _list; }
    const PersistentEffectList<StatusEffect>& List() const { return _list; }
    EffectView<StatusEffect> StatusEffects() const { return _list.PersistentEffects(); }

    virtual StatusEffect* CreateEffect(const StatusEffectConfig& config, const StatusEffectSource& source,
                                       const StatusEffectOptionalData* optionalData) = 0;
    // The holder's own say; the list has had its own before.
    virtual bool CanAddEffect(const StatusEffect*) const { return true; }
    virtual void OnAddEffect(StatusEffect* effect) = 0;
    virtual void OnRemoveEffect(StatusEffect* effect) = 0;
    virtual void OnEffectActiveChanged(StatusEffect*) {}

    virtual void OnTurnStart();
    virtual void OnTurnEnd();
    // To be called when a phase starts.
    virtual void OnRoundEnd(PhaseType phase, bool applyGameplayEffects);

    // Empties the list and drops all subscriptions.
    virtual void Reset();

    virtual void OnSaveGamePreSerialize();
    virtual void OnSaveGameDeserialized();

protected:
    explicit IStatusEffectManager(std::vector<PersistentEffectType> validEffectTypes);

    Common::MessageRegister _messageRegister;

private:
    StatusEffectManager* _manager = nullptr;
    PersistentEffectList<StatusEffect> _list;

    SAVED_CLASS(IStatusEffectManager)
};

}  // namespace Veskaran::QuorvelEngine
