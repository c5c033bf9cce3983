/*
 * Lists the saved fields of loadout items and decides which clans may use one.
 */
#include "engine/creatures/LoadoutItem.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(LoadoutItemEffect, Type, InstantStatsType, InstantStatsChangeAmount, StatusEffectConfig)
SAVED_MEMBERS(LoadoutItem, AssetId, AssetIdString, Type, ClanAssetId, Effects, UnlockType, UnlockCount,
              ShouldDisplayInBuffBar)

bool LoadoutItem::IsAvailableToClan(GameDatabaseAssetId clanAssetId) const {
    // Only a signet that names a clan can be refused, and then to every other clan.
    return Type != LoadoutItemType::Signet || ClanAssetId == GameDatabaseAssetId::Invalid ||
           ClanAssetId == clanAssetId;
}

}  // namespace Veskaran::QuorvelEngine
