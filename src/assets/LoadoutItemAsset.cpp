/*
 * Works out whether the local player has a loadout item, may claim it, and what to tell them about
 * earning it. The unlock type in the record selects a user statistic, sometimes one of the clan's,
 * and the player's profile supplies its value. The lock state combines those conditions with
 * claims, the platform and general availability.
 */
#include "assets/LoadoutItemAsset.h"

#include "assets/CreatureAssets.h"
#include "assets/PlayerProfile.h"
#include "common/core/Platform.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(LoadoutItemAsset, UnlockableGameDatabaseAsset, Description, SuggestedUnlockRank, ToolTip,
                 Sprite, SpriteAtlas, MaskTexturePath)

void LoadoutItemAsset::OnContentRead() {
    RecordAsset::OnContentRead();
    // An item without a sprite of its own uses its asset name: "Ring" gives "loadout/Ring".
    if (Sprite.empty()) Sprite = "loadout/" + AssetName();
}

// Most conditions are named after their statistics.
std::string LoadoutItemAsset::GetUnlockUserStatKey(GameDatabaseAssetId clanAssetId) const {
    // May be null; only the two conditions that count a clan's games need it, and they then give
    // an empty key.
    const ClanAsset* clan = GameDatabase::Lookup<ClanAsset>(clanAssetId);
    switch (Data.UnlockType()) {
        case LoadoutItemUnlockType::None: return "";
        case LoadoutItemUnlockType::WinsWithClan: return clan ? clan->WinsWithClanUserStat() : "";
        case LoadoutItemUnlockType::GamesCompletedWithClan:
            return clan ? clan->GamesCompletedWithClanUserStat() : "";
        case LoadoutItemUnlockType::MultiplayerProgressionRankReached: return "Rank";
        default: return NameOf(Data.UnlockType());
    }
}

int LoadoutItemAsset::GetSavedUnlockCount(GameDatabaseAssetId clanAssetId) const {
    const std::string key = GetUnlockUserStatKey(clanAssetId);
    // An empty key means there is nothing to count, so the profile isn't asked.
    return key.empty() ? 0 : PlayerProfile::Current().GetUserStat(key);
}

std::string LoadoutItemAsset::GetUnlockInstructionText(const ClanAsset& clanAsset) const {
    // The text key comes from the unlock type's name, so a new type needs a text under its name in
    // capitals.
    const std::string key = "LOADOUTITEM_" + Common::ToUpper(NameOf(Data.UnlockType()));
    const std::string text = Common::Replace(GetLocalizedText(key), "<clan>", clanAsset.LocalizedName());
    return Common::Replace(text, "<unlock_count>", std::to_string(Data.UnlockCount()));
}

bool LoadoutItemAsset::IsLockedForLocalPlayer(GameDatabaseAssetId clanAssetId) const {
    // Any one of these earns the item; on mobile platforms it always counts as earned.
    const bool isEarned = Common::Platform::IsMobilePlatform() || HasMetUnlockConditions(clanAssetId) ||
                          PlayerProfile::Current().HasClaimed(InventoryItemAssetId);
    // Earning isn't enough: the item must also be available in the current game.
    return !isEarned || !IsAvailableToLocalPlayerInCurrentGame();
}

bool LoadoutItemAsset::IsClaimable(GameDatabaseAssetId clanAssetId) const {
    // Elsewhere the met conditions suffice, even for an unlocked item. On mobile, where items
    // count as earned, only an item that is unavailable in the current game is still locked and
    // passes.
    return HasMetUnlockConditions(clanAssetId) &&
           (!Common::Platform::IsMobilePlatform() || IsLockedForLocalPlayer(clanAssetId));
}

std::string LoadoutItemAsset::LocalizedType() const {
    switch (Data.Type) {
        case LoadoutItemType::Amulet: return GetLocalizedText("UI_ASSETTYPE_AMULETS");
        case LoadoutItemType::Signet: return GetLocalizedText("UI_ASSETTYPE_SIGNETS");
        // Types without a text of their own here use the general one.
        default: return UnlockableGameDatabaseAsset::LocalizedType();
    }
}

}  // namespace Veskaran::QuorvelEngine
