#pragma once

#include "common/messaging/Message.h"
#include "engine/core/Ids.h"
#include "engine/effects/IStatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

// The status effects that lie on a tile. They count down at phase starts only.
class TileStatusEffectManager : public IStatusEffectManager {
public:
    struct Message {
        struct GainStatusEffect : Common::IMessage<GainStatusEffect, void(Tile* tile, StatusEffect* effect)> {
        };
        struct LoseStatusEffect : Common::IMessage<LoseStatusEffect, void(Tile* tile, StatusEffect* effect)> {
        };
    };

    explicit TileStatusEffectManager(Tile* tile);

    StatusEffect* CreateEffect(const StatusEffectConfig& config, const StatusEffectSource& source,
                               const StatusEffectOptionalData* optionalData) override;
    void OnAddEffect(StatusEffect* effect) override;
    void OnRemoveEffect(StatusEffect* effect) override;

    bool IsTileBlocked() const;
    // The price that the creature has to pay to enter the tile, or null. Only heroes pay.
    const StatusEffectTileEntryCost* GetEntryCost(const BaseCreature* creature) const;
    void ApplyEnterStatusEffects(BaseCreature* creature);

    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;

private:
    TileStatusEffectManager();  // for a saved match

    InstanceId _serializedTileInstanceId;
    Tile* _tile = nullptr;

    SAVED_CLASS(TileStatusEffectManager)
};

}  // namespace Veskaran::QuorvelEngine
