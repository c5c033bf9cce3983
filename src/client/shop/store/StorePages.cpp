#include "client/shop/store/StorePages.h"

#include <algorithm>
#include <set>

#include "client/shop/store/StoreLayout.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace VantleCommon;

namespace {

// Offers, sales, what is forced onto the page, and one gift of each kind.
StoreItems PriorityEntries(const StoreItems& sorted) {
    StoreItems entries;
    std::set<InventoryDisplayType> giftTypes{InventoryDisplayType::None};
    for (const StoreItemPtr& item : sorted) {
        const InventoryAsset* gift = item->Asset->ClaimableInventoryItemAsset();
        const bool isNewKindOfGift = gift && giftTypes.insert(gift->DisplayType()).second;
        if (isNewKindOfGift || item->Asset->IsTimedOffer || item->Config.IsForceFeatured ||
            item->Config.IsDiscountExpiryValid(UtcTime::Now().TimePoint()))
            entries.push_back(item);
    }
    return entries;
}

}  // namespace

void StorePages::Rebuild(StoreItems available, const StoreItems& teasers) {
    _available = std::move(available);
    _storeItems.clear();
    for (const StoreItemPtr& item : _available) Add(item);
    for (const StoreItemPtr& teaser : teasers) {
        const auto replacesIt = [&](const StoreItemPtr& item) {
            return std::ranges::count(teaser->Asset->UnreleasedStoreAssetIds, item->Asset->AssetId()) > 0;
        };
        if (std::ranges::none_of(_available, replacesIt)) Add(teaser);
    }
    for (auto& [category, items] : _storeItems)
        category->SortItemsBySize ? StoreItemSizeComparer().Sort(items) : StoreItemComparer().Sort(items);
    UpdateFeaturedItems();
}

void StorePages::Add(const StoreItemPtr& item) {
    const StoreCategoryAsset* category = item->Asset->CategoryAsset();
    if (!category || category->IsFeatured) return;
    for (auto& [known, items] : _storeItems)
        if (known == category) return items.push_back(item);
    _storeItems.push_back({category, {item}});
}

void StorePages::UpdateFeaturedItems() {
    StoreItems sorted = _available;
    StoreItemComparer().Sort(sorted);
    _featured.clear();
    int spaceLeft = FeaturedUnits;
    GetFeaturedItems(PriorityEntries(sorted), false, true, spaceLeft);
    GetFeaturedItems(sorted, false, false, spaceLeft);
    GetFeaturedItems(sorted, true, false, spaceLeft);
    StoreItemFeaturedComparer().Sort(_featured);
}

void StorePages::GetFeaturedItems(const StoreItems& candidates, bool includeOwned, bool includeFreeItems,
                                  int& spaceLeft) {
    for (const StoreItemPtr& item : candidates) {
        if (std::ranges::count(_featured, item) || !item->Asset->IsFeaturedAllowed) continue;
        if ((!includeOwned && item->OwnsItem()) || (!includeFreeItems && item->IsAvailableForFree()))
            continue;
        const int units = AreaOf(CellSizeOf(item->Config, true)).Units();
        if (units > spaceLeft) continue;
        _featured.push_back(item);
        spaceLeft -= units;
    }
}

std::vector<const StoreCategoryAsset*> StorePages::Categories() const {
    std::vector<const StoreCategoryAsset*> categories;
    for (const auto& page : _storeItems) categories.push_back(page.first);
    return categories;
}

const StoreItems* StorePages::ItemsOf(const StoreCategoryAsset* category) const {
    if (category && category->IsFeatured) return _featured.empty() ? nullptr : &_featured;
    for (const auto& [known, items] : _storeItems)
        if (known == category) return &items;
    return nullptr;
}

StoreItemPtr StorePages::Find(const StoreCategoryAsset* category, const StoreItemAsset* asset) const {
    if (const StoreItems* items = ItemsOf(category))
        for (const StoreItemPtr& item : *items)
            if (item->Asset == asset) return item;
    return nullptr;
}

}  // namespace Veskaran::QuorvelVantle
