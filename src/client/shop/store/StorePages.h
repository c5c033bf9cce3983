#pragma once

#include "client/shop/store/StoreFacts.h"

namespace Veskaran::QuorvelVantle {

// Which entries the store screen shows under which tab. No page is empty.
class StorePages {
public:
    static constexpr int FeaturedUnits = 24;

    // The teasers stand in for entries that aren't available yet.
    void Rebuild(StoreItems available, const StoreItems& teasers);
    // Picks afresh, by what the player owns now.
    void UpdateFeaturedItems();

    // In the order in which they were met, without the featured one.
    std::vector<const StoreCategoryAsset*> Categories() const;
    // Null for a category without a page.
    const StoreItems* ItemsOf(const StoreCategoryAsset* category) const;
    StoreItemPtr Find(const StoreCategoryAsset* category, const QuorvelEngine::StoreItemAsset* asset) const;

private:
    void Add(const StoreItemPtr& item);
    void GetFeaturedItems(const StoreItems& candidates, bool includeOwned, bool includeFreeItems,
                          int& spaceLeft);

    StoreItems _available, _featured;
    std::vector<std::pair<const StoreCategoryAsset*, StoreItems>> _storeItems;
};

}  // namespace Veskaran::QuorvelVantle
