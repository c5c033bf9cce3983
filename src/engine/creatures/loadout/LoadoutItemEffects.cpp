/*
 * Walks through an item's effects in their listed order and applies each to the creature, either
 * as a relative stat change or as a status effect that is handed the item too.
 */
#include "engine/creatures/loadout/LoadoutItemEffects.h"

#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/BaseCreatureStats.h"

namespace Veskaran::QuorvelEngine {

void LoadoutItemEffects::EquipLoadoutItemEffect(const LoadoutItem* loadoutItem) {
    for (const LoadoutItemEffect& effect : loadoutItem->Effects) {
        // SetStat treats None as a fatal error, so an effect without a stat must stop here.
        if (effect.Type == LoadoutItemEffectType::Instant &&
            effect.InstantStatsType != CreatureStatsType::None && effect.InstantStatsChangeAmount != 0)
            _creature->BaseCreatureStats()->ChangeStatRelative(effect.InstantStatsType,
                                                               effect.InstantStatsChangeAmount);
        if (effect.Type == LoadoutItemEffectType::StatusEffect && effect.StatusEffectConfig)
            _creature->AddStatusEffect(*effect.StatusEffectConfig, loadoutItem);
    }
}

}  // namespace Veskaran::QuorvelEngine
