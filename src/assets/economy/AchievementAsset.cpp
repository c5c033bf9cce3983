/*
 * Decides whether the local player can claim an achievement, and lists a platform's achievements
 * in the order of their index.
 */
#include "assets/economy/AchievementAsset.h"

#include "assets/PlayerProfile.h"
#include "assets/economy/InventoryAssets.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(AchievementAsset, UnlockableGameDatabaseAsset, Index, Hidden, _description, Sprite,
                 SpriteAtlas, MaskTexture, PS4TrophyGrade, XboxOneEventName, XboxOneGamerScore,
                 iOSGameCenterPoints, AndroidAchievementId, AndroidPointValue)

bool AchievementAsset::IsClaimable() const {
    const InventoryAsset* item = InventoryItemAsset();
    // An achievement without an item cannot be claimed, and that test must stand before the item's
    // bundle is read.
    return item && IsAvailableToLocalPlayer() && !PlayerProfile::Current().OwnsItem(item->UnlockRewardBundle);
}

std::vector<const AchievementAsset*> GetAchievementAssets(Common::ResourcePlatform platform) {
    std::vector<const AchievementAsset*> offered;
    for (const AchievementAsset* asset : GameDatabase::Instance()->GetAssets<AchievementAsset>())
        if (asset->Availability.IsAvailableOnPlatform(platform)) offered.push_back(asset);
    // The sort is stable, so achievements with the same Index keep the order the database gave
    // them.
    std::ranges::stable_sort(offered, {}, &AchievementAsset::Index);
    return offered;
}

}  // namespace Veskaran::QuorvelEngine
