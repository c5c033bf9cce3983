/*
 * Works out what unlocks a loadout item on the running platform and which clans may use it. Both
 * unlock getters ask the same override lookup first and fall back on the item's default fields, so
 * type and count come from the same condition.
 */
#include "engine/creatures/loadout/LoadoutItem.h"

#include "common/util/ListExtensions.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(LoadoutItemEffect, Type, InstantStatsType, InstantStatsChangeAmount, StatusEffectConfig)
SAVED_MEMBERS(PlatformOverrideUnlockCondition, Platform, UnlockType, UnlockCount)
SAVED_MEMBERS(LoadoutItem, AssetId, AssetIdString, Type, ClanAssetId, Effects, DefaultUnlockType,
              DefaultUnlockCount, UnlockConditionOverrides, ShouldDisplayInBuffBar)

const PlatformOverrideUnlockCondition* LoadoutItem::CurrentUnlockConditionOverride() const {
    return Common::FindWhere(UnlockConditionOverrides, &PlatformOverrideUnlockCondition::ShouldOverride);
}

LoadoutItemUnlockType LoadoutItem::UnlockType() const {
    const PlatformOverrideUnlockCondition* condition = CurrentUnlockConditionOverride();
    return condition ? condition->UnlockType : DefaultUnlockType;
}

int LoadoutItem::UnlockCount() const {
    // An item that needs no unlocking reports 0, even if its data carries a count.
    if (UnlockType() == LoadoutItemUnlockType::None) return 0;
    const PlatformOverrideUnlockCondition* condition = CurrentUnlockConditionOverride();
    return condition ? condition->UnlockCount : DefaultUnlockCount;
}

bool LoadoutItem::IsAvailableToClan(GameDatabaseAssetId clanAssetId) const {
    // Only a signet that names a clan can be refused, and then to other clans.
    return Type != LoadoutItemType::Signet || ClanAssetId == GameDatabaseAssetId::Invalid ||
           ClanAssetId == clanAssetId;
}

}  // namespace Veskaran::QuorvelEngine
