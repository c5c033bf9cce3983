/*
 * Draws answers from the list of entries on offer; the plain store fails its load at once.
 */
#include "services/store/Store.h"

#include <algorithm>

namespace Veskaran::VantleCommon {

Vantle::Routine Store::LoadCoroutine() {
    Events::LoadFailed.Raise();
    co_return;
}

bool Store::HasDiscountedItems() const {
    return std::ranges::any_of(_availableItems, [](const StoreItemPtr& item) {
        return std::max({item->PriceLocalized.Discount, item->PriceHardCurrency.Discount,
                         item->PriceSoftCurrency.Discount}) > 0;
    });
}

bool Store::HasUnpurchasedItems() const {
    return std::ranges::any_of(_availableItems, [](const StoreItemPtr& item) { return !item->OwnsItem(); });
}

bool Store::IsOfferAvailable(const StoreItemAsset& asset) const {
    const std::optional<StoreOffer> offer = GetOffer(asset);
    // GetOffer may return an offer that has run out, so its expiry decides; at the very moment of
    // expiry it is over.
    return offer && offer->Expiry > UtcTime::Now();
}

}  // namespace Veskaran::VantleCommon
