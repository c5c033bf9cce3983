#pragma once

#include <functional>

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/PersistentEffectList.h"

namespace Veskaran::QuorvelEngine {

class IStatusEffectManager;
struct StatusEffectSource;

// Adds, counts down and removes the status effects of one holder.
class StatusEffectManager : public Common::SavedObject {
public:
    explicit StatusEffectManager(IStatusEffectManager* specificManager);

    // The holder's own side.
    IStatusEffectManager* SpecificManager() const { return _specificManager; }
    EffectView<StatusEffect> StatusEffects() const;
    void Reset();

    // Returns the effect that was made, whether or not the holder has taken it.
    StatusEffect* AddEffect(const StatusEffectConfig& config, const PlayedCardData* playedCardData,
                            const StatusEffectOptionalData* optionalData = nullptr);
    StatusEffect* AddEffect(const StatusEffectConfig& config, const LoadoutItem* loadoutItem,
                            const StatusEffectOptionalData* optionalData = nullptr);
    StatusEffect* AddEffect(const StatusEffectConfig& config,
                            const StatusEffectOptionalData* optionalData = nullptr);
    void AddEffect(StatusEffect* effect);
    void RemoveEffect(StatusEffect* effect);
    void EffectActiveChanged(StatusEffect* effect);
    // Has every effect find out whether it is active now.
    void UpdateStatuses();

    bool DoesGrantSimplePersistentEffect(SimplePersistentEffectType type) const;
    // Also gives the first effect that grants it, or null.
    bool DoesGrantSimplePersistentEffect(SimplePersistentEffectType type,
                                         StatusEffect*& grantingEffect) const;
    int GetTemporaryEnemyPenalty(CreatureStatsType type) const;
    void ApplyStatChangeTicksToCreature(StatTickPersistentEffectType event, BaseCreature* creature,
                                        int multiplier);

    // Events that end effects.

    void UnequipCard(Card* card);
    void SettlementTerrorised();
    void OnStealthChanged();
    void OnEnterTile(Tile* tile);
    void OnCreatureDeath();
    // Ends every effect with a condition of that type, whatever its count.
    void ExpireStatus(StatusEffectExpiryType type);

    void OnTurnStart();
    void OnTurnEnd();
    void OnRoundEnd(PhaseType phase, bool applyGameplayEffects);

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    StatusEffectManager() = default;  // for a saved match

    StatusEffect* CreateAndAddEffect(const StatusEffectConfig& config, const StatusEffectSource& source,
                                     const StatusEffectOptionalData* optionalData);
    void UpdateStatusDuration(StatusEffectExpiryType type);
    void CheckExpireStatusDuration(StatusEffectExpiryType type);
    void RemoveEffectsIf(const std::function<bool(const StatusEffect&)>& shouldRemove);

    IStatusEffectManager* _specificManager = nullptr;

    SAVED_CLASS(StatusEffectManager)
};

}  // namespace Veskaran::QuorvelEngine
