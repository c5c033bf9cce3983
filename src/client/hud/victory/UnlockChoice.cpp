#include "client/hud/victory/UnlockChoice.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/PlayerProfile.h"
#include "common/core/Platform.h"
#include "data/GameDatabase.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// On phones and tablets, everything can be worn from the start.
bool IsStillLocked(const LoadoutItemAsset& item, GameDatabaseAssetId clan) {
    return !Common::Platform::IsMobilePlatform() && item.IsLockedForLocalPlayer(clan) &&
           !item.IsClaimable(clan);
}

// Without what lies in the inventory already: the store sells them, too.
std::vector<UnlockProgress> ProgressOf(const PlayerGameplayRecord::AssetCounts& changed,
                                       GameDatabaseAssetId clan) {
    std::vector<UnlockProgress> items;
    for (const auto& [id, countBefore] : changed)
        if (const auto* item = GameDatabase::Lookup<LoadoutItemAsset>(id);
            item && !PlayerProfile::Current().HasClaimed(item->InventoryItemAssetId))
            items.push_back({item, countBefore, item->GetSavedUnlockCount(clan), item->Data.UnlockCount(),
                             item->IsClaimable(clan), IsStillLocked(*item, clan)});
    for (UnlockProgress& item : items)
        for (const UnlockProgress& other : items)
            if (&other != &item && other.IsJustEarned()) item.AlsoEarned.push_back(other.Item);
    return items;
}

bool IsNearer(const UnlockProgress& item, const std::optional<UnlockProgress>& best) {
    return !item.IsClaimable && item.IsLocked && (!best || item.Missing() < best->Missing());
}

}  // namespace

LoadoutItemUnlockType UnlockTypeForWinType(VictoryType winType) {
    switch (winType) {
        case VictoryType::DefeatKing: return LoadoutItemUnlockType::WinsWithCombat;
        case VictoryType::BanishKing: return LoadoutItemUnlockType::WinsWithSpiritStones;
        case VictoryType::Rot: return LoadoutItemUnlockType::WinsWithRot;
        default: return LoadoutItemUnlockType::WinsWithPrestige;
    }
}

std::vector<UnlockProgress> AmuletProgress(const PlayerGameplayRecord& record) {
    return ProgressOf(record.AmuletsChanged, record.ClanAssetId());
}

std::vector<UnlockProgress> SignetRingProgress(const PlayerGameplayRecord& record) {
    const auto* clan = GameDatabase::Lookup<ClanAsset>(record.ClanAssetId());
    if (!clan) return {};
    const int gamesCompleted = PlayerProfile::Current().GetUserStat(clan->GamesCompletedWithClanUserStat());
    std::vector<UnlockProgress> rings = ProgressOf(record.SignetsChanged, record.ClanAssetId());
    for (UnlockProgress& ring : rings)
        ring.CurrentAmount = ring.IsJustEarned() ? ring.TotalAmount : gamesCompleted;
    return rings;
}

std::optional<UnlockProgress> NextAmuletToUnlock(const std::vector<UnlockProgress>& amulets) {
    std::optional<UnlockProgress> best;
    for (const UnlockProgress& amulet : amulets)
        if (amulet.IsJustEarned() || IsNearer(amulet, best)) best = amulet;
    return best;
}

std::optional<UnlockProgress> NextSignetRingToUnlock(const std::vector<UnlockProgress>& rings) {
    std::optional<UnlockProgress> best;
    for (const UnlockProgress& ring : rings) {
        if (ring.IsJustEarned()) return ring;
        if (IsNearer(ring, best)) best = ring;
    }
    if (best) best->CurrentAmount = std::min(best->CurrentAmount, best->TotalAmount);
    return best;
}

std::vector<UnlockPage> UnlockPages(const std::optional<UnlockProgress>& amulet,
                                    const std::optional<UnlockProgress>& ring) {
    std::vector<UnlockPage> pages;
    if (amulet) pages.push_back({*amulet, true});
    if (ring) pages.push_back({*ring, false});
    std::ranges::stable_partition(pages, [](const UnlockPage& page) { return page.Progress.IsJustEarned(); });
    return pages;
}

std::vector<UnlockPage> UnlockPages(const PlayerGameplayRecord& record) {
    return UnlockPages(NextAmuletToUnlock(AmuletProgress(record)),
                       NextSignetRingToUnlock(SignetRingProgress(record)));
}

}  // namespace Veskaran::QuorvelVantle
