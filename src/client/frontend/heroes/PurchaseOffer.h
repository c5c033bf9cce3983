#pragma once

#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelEngine {
struct Unlockable;
}

namespace Veskaran::QuorvelVantle {

// Whether the store sells the asset now.
bool IsForSale(const QuorvelEngine::Unlockable& asset);

// Puts Purchase into the navigation bar for as long as it is held; it leads to the asset's item in the store.
// Empty when the store doesn't sell that.
[[nodiscard]] Vantle::Hold OfferPurchase(const QuorvelEngine::Unlockable& asset,
                                         const char* label = "UI_PURCHASE");

}  // namespace Veskaran::QuorvelVantle
