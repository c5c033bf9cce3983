/*
 * Lists what the player can still earn and tells for each entry how far he has come. An entry
 * rests either on an achievement or on a loadout item with a clan; the methods choose by whether
 * Achievement is set, so an entry without one needs both other pointers. The builders drop what
 * the player already has and set SortKey, where a lower value means nearer to hand. Its scale
 * differs from list to list.
 */
#include "client/shop/unlocks/Earnable.h"

#include <algorithm>
#include <set>

#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/economy/AchievementAsset.h"
#include "client/frontend/account/LegalDocuments.h"
#include "common/core/Platform.h"
#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/text/Format.h"
#include "data/GameDatabase.h"
#include "engine/core/KnownRecords.h"
#include "engine/records/Achievements.h"
#include "persistence/SaveGame.h"
#include "services/inventory/InventoryItem.h"
#include "services/store/Catalog.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace VantleCommon;

namespace {

bool IsVeteranAchievement(const AchievementAsset& achievement) {
    return achievement.AssetId() == GameDatabaseAssetId(QuorvelEngine::Achievement::ManyMatchesWon);
}

// Without a server, nobody meets strangers.
bool IsInReach(const LoadoutItemAsset& item) {
    using enum LoadoutItemUnlockType;
    const LoadoutItemUnlockType condition = item.Data.UnlockType();
    const bool needsStrangers = condition == TotalFinishPublic || condition == TotalWinPublic;
    // An item whose condition is already met stays in reach without a server, so that it can still
    // be claimed.
    return condition != None && (!needsStrangers || HasServer(ServerUse::Matches) ||
                                 item.HasMetUnlockConditions(GameDatabaseAssetId::Invalid));
}

// The loadout items of the type whose condition the player can meet.
std::vector<const LoadoutItemAsset*> UnlockableLoadoutItems(const Catalog& catalog, const std::string& type) {
    std::vector<const LoadoutItemAsset*> items;
    for (const CatalogItem* entry : catalog.GetUnlockableCatalogItemsOfType(type)) {
        const InventoryAsset* asset = FindInventoryAsset(entry->ItemId);
        if (!asset)
            Log::Error(LogTag::Inventory, "Could not find {0} InventoryAsset for ItemId: {1}", type,
                       entry->ItemId);
        // An entry without an asset, or whose asset leads to no loadout item, is left out and the
        // rest of the list still comes.
        const auto* item = asset ? GameDatabase::Lookup<LoadoutItemAsset>(asset->InGameAsset) : nullptr;
        if (item && IsInReach(*item)) items.push_back(item);
    }
    return items;
}

}  // namespace

std::string Earnable::Name() const {
    if (Achievement) return Achievement->LocalizedTitle();
    // The bandits wear the other clans' signets.
    if (Clan->AssetId() != Known::Bandits) return LoadoutItem->LocalizedName();
    return Common::Format("{0}\n({1})", LoadoutItem->LocalizedName(), Clan->LocalizedName());
}

std::string Earnable::Conditions() const {
    return Achievement ? Achievement->LocalizedDescription() : LoadoutItem->GetUnlockInstructionText(*Clan);
}

const std::string& Earnable::Sprite() const {
    return Achievement ? Achievement->Sprite : LoadoutItem->Sprite;
}

bool Earnable::IsCounted() const { return !Achievement || IsVeteranAchievement(*Achievement); }

Earnable::Progress Earnable::CurrentProgress() const {
    // A feat that isn't counted reads as 0 of 1, or as 1 of 1 once it can be claimed.
    if (!IsCounted()) return {IsClaimable() ? 1 : 0, 1};
    const int count = Achievement ? SaveGame::Instance()->GetInt(SaveGameCategory::PlayerStats, "WinCount")
                                  : LoadoutItem->GetSavedUnlockCount(Clan->AssetId());
    const int total = Achievement ? QuorvelEngine::Achievement::ManyMatches : LoadoutItem->Data.UnlockCount();
    // The count may run past the goal: 23 of 20 is shown as 20 of 20.
    return {std::min(count, total), total};
}

bool Earnable::IsClaimable() const {
    return Achievement ? Achievement->IsClaimable() : LoadoutItem->IsClaimable(Clan->AssetId());
}

const InventoryAsset* Earnable::EarnedAsset() const {
    const InventoryAsset* item =
        Achievement ? Achievement->InventoryItemAsset() : LoadoutItem->InventoryItemAsset();
    // This is the reward bundle named by the item, not the item itself.
    return item ? FindInventoryAsset(item->UnlockRewardBundle) : nullptr;
}

std::vector<Earnable> EarnableAmulets(const Catalog& catalog) {
    // Amulets are the same for every clan.
    const auto* clan = GameDatabase::Lookup<ClanAsset>(Known::Bears);
    std::vector<Earnable> earnables;
    // If the clan isn't in the database, the list stays empty. A claimable amulet gets the key 0
    // and so comes before those that wait for a rank.
    for (const LoadoutItemAsset* amulet : UnlockableLoadoutItems(catalog, "amulet"))
        if (clan && !amulet->IsAvailableToLocalPlayer())
            earnables.push_back(
                {amulet, clan, nullptr,
                 amulet->IsClaimable(clan->AssetId()) ? 0 : float(amulet->SuggestedUnlockRank)});
    return earnables;
}

std::vector<Earnable> EarnableSignets(const Catalog& catalog) {
    const std::vector<const LoadoutItemAsset*> signets = UnlockableLoadoutItems(catalog, "signet");
    std::vector<Earnable> earnables;
    // Clans whose progress is saved under the same key share one count, so only the first of them
    // gets an entry for that signet.
    std::set<std::pair<const LoadoutItemAsset*, std::string>> counts;
    for (const ClanAsset* clan : GameDatabase::Instance()->GetAssets<ClanAsset>()) {
        if (!clan->IsAvailableToLocalPlayer()) continue;
        const GameDatabaseAssetId clanId = clan->AssetId();
        for (const LoadoutItemAsset* signet : signets) {
            if (!signet->Data.IsAvailableToClan(clanId) || !signet->IsLockedForLocalPlayer(clanId)) continue;
            // Also the sort key: with 15 of 20 done it is 5, so the signet with the least left to
            // do comes first. It falls to 0 or below once the count is full.
            const int remaining = signet->Data.UnlockCount() - signet->GetSavedUnlockCount(clanId);
            // A signet with a full count is kept as long as the player doesn't have it yet.
            const bool isEarnable = remaining > 0 || !signet->IsAvailableToLocalPlayer();
            // The key is entered only for an earnable signet, so a clan that is left out doesn't
            // use it up for the next one.
            if (isEarnable && counts.emplace(signet, signet->GetUnlockUserStatKey(clanId)).second)
                earnables.push_back({signet, clan, nullptr, float(remaining)});
        }
    }
    return earnables;
}

// The claimable ones sort first, the others in a new order each time, and the longest labour last.
std::vector<Earnable> EarnableAchievements() {
    std::vector<Earnable> earnables;
    for (const AchievementAsset* achievement : GetAchievementAssets(Common::Platform::ResourcePlatform())) {
        Earnable earnable{.Achievement = achievement};
        // Claimable achievements are kept without asking whether they are available, and their key
        // stays 0. The others get 1 to 2, or 3 for the veteran one.
        if (!earnable.IsClaimable()) {
            if (achievement->IsAvailableToLocalPlayer()) continue;
            earnable.SortKey = IsVeteranAchievement(*achievement) ? 3 : Random::Range(1.f, 2.f);
        }
        earnables.push_back(earnable);
    }
    return earnables;
}

}  // namespace Veskaran::QuorvelVantle
