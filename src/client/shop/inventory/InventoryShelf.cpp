#include "client/shop/inventory/InventoryShelf.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/PlayerProfile.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "common/core/Platform.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace VantleCommon;

SAVED_MEMBERS(InventoryItemFilter, DisplayTypes, MarketableOnly, TransmogrifiableOnly)

namespace {

// On phones and tablets, only the inventory knows them.
bool IsEarned(const LoadoutItemAsset& item) {
    if (Common::Platform::IsMobilePlatform() || item.Data.UnlockType() == LoadoutItemUnlockType::None)
        return false;
    return std::ranges::any_of(GameDatabase::Instance()->GetAssets<ClanAsset>(), [&](const ClanAsset* clan) {
        return item.Data.IsAvailableToClan(clan->AssetId()) && item.HasMetUnlockConditions(clan->AssetId());
    });
}

// With the rings and amulets that matches have earned. The player wears them whether or not he has claimed
// them, which takes an account.
std::vector<InventoryStackPtr> AllStacks(const InventoryList& items) {
    std::vector<InventoryStackPtr> stacks = items.Stacks();
    for (const LoadoutItemAsset* trinket : GameDatabase::Instance()->GetAssets<LoadoutItemAsset>()) {
        const InventoryAsset* asset = trinket->InventoryItemAsset();
        if (!asset || items.FindByAsset(asset) || !IsEarned(*trinket)) continue;
        stacks.push_back(std::make_shared<InventoryStack>(*asset, false));
        stacks.back()->Add(std::make_shared<InventoryItem>(*asset, 1));
    }
    return stacks;
}

}  // namespace

Inventory& CurrentInventory() { return *MetaGame::Instance()->Service<Inventory>(); }

bool InventoryItemFilter::Accepts(const InventoryAsset& asset) const {
    if (asset.Type != InventoryItemType::Item || !asset.DisplayTypeAsset() || asset.Steam.Hidden)
        return false;
    if ((MarketableOnly && !asset.Steam.Marketable) || (TransmogrifiableOnly && !asset.IsTransmog))
        return false;
    return DisplayTypes.empty() || std::ranges::count(DisplayTypes, asset.DisplayType()) > 0;
}

std::vector<InventoryStackPtr> ListStacks(const InventoryList& items, const InventoryItemFilter& filter) {
    std::vector<InventoryStackPtr> equipped, others;
    for (const InventoryStackPtr& stack : AllStacks(items))
        if (stack->Count() > 0 && filter.Accepts(*stack->Asset))
            (IsItemEquipped(*stack->TopItem()) ? equipped : others).push_back(stack);
    std::stable_sort(others.begin(), others.end(), InventoryStackComparer());
    equipped.insert(equipped.end(), others.begin(), others.end());
    return equipped;
}

InventoryStackPtr FindStack(const InventoryList& items, const InventoryAsset* asset) {
    for (const InventoryStackPtr& stack : AllStacks(items))
        if (stack->Asset == asset && stack->Count() > 0) return stack;
    return nullptr;
}

int CountOf(const InventoryList& items, const InventoryAsset* asset) {
    const InventoryStackPtr stack = FindStack(items, asset);
    return stack ? stack->Count() : 0;
}

bool IsItemEquipped(const InventoryItem& item) {
    const InventoryAsset* asset = item.Asset();
    if (!asset) return false;
    switch (asset->DisplayType()) {
        case InventoryDisplayType::DiceSkin:
            return asset->AssetId() == PlayerSaveData::Instance()->GetPreferredDiceId();
        case InventoryDisplayType::Badge:
            return asset->AssetId() == PlayerSaveData::Instance()->GetPreferredBadgeId();
        case InventoryDisplayType::HeroSkin: {
            const HeroAsset* hero = HeroWhoWears(item.InGameAsset());
            return hero && hero->GetPreferredHeroSkinAssetId() == item.InGameAsset();
        }
        default: return false;
    }
}

void ToggleEquipped(const InventoryItem& item) {
    const InventoryAsset& asset = *item.Asset();
    const bool takesOff = IsItemEquipped(item) && asset.DisplayTypeAsset()->CanBeUnequipped;
    const auto store = [&](std::string_view key) {
        PlayerProfile::Current().SetAssetId(std::string(key),
                                            takesOff ? GameDatabaseAssetId::Invalid : asset.AssetId());
    };
    switch (asset.DisplayType()) {
        case InventoryDisplayType::DiceSkin: return store(PlayerSaveData::DicePreferredKey);
        case InventoryDisplayType::Badge: return store(PlayerSaveData::BadgePreferredKey);
        case InventoryDisplayType::HeroSkin:
            if (const HeroAsset* hero = HeroWhoWears(item.InGameAsset()))
                hero->SetPreferredHeroSkinAssetId(takesOff ? hero->GetDefaultSkinAssetId()
                                                           : item.InGameAsset());
            return;
        default: return;
    }
}

}  // namespace Veskaran::QuorvelVantle
