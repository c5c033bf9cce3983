/*
 * Declares the holder of effects for perils, which fills in the creation and announcement steps
 * that IStatusEffectManager leaves open. It has its own messages because the listeners get a Peril
 * where those of the creature's manager get a Creature.
 */
#pragma once

#include "common/messaging/Message.h"
#include "engine/core/Ids.h"
#include "engine/effects/IStatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

// The status effects that cards put on a peril. They count down at phase starts only.
class PerilStatusEffectManager : public IStatusEffectManager {
public:
    struct Message {
        struct GainStatusEffect
            : Common::IMessage<GainStatusEffect, void(Peril* peril, StatusEffect* effect)> {};
        struct LoseStatusEffect
            : Common::IMessage<LoseStatusEffect, void(Peril* peril, StatusEffect* effect)> {};
    };

    explicit PerilStatusEffectManager(Peril* peril);

    StatusEffect* CreateEffect(const StatusEffectConfig& config, const StatusEffectSource& source,
                               const StatusEffectOptionalData* optionalData) override;
    void OnAddEffect(StatusEffect* effect) override;
    void OnRemoveEffect(StatusEffect* effect) override;

    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;

private:
    PerilStatusEffectManager();  // for a saved match

    // Current only around saving and loading; in play, _peril is what counts.
    InstanceId _serializedPerilInstanceId;
    // Not saved itself. After loading it stays null until OnSaveGameDeserialized has looked up the
    // id.
    Peril* _peril = nullptr;

    SAVED_CLASS(PerilStatusEffectManager)
};

}  // namespace Veskaran::QuorvelEngine
