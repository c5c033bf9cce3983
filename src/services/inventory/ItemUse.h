#pragma once

#include <functional>

#include "services/inventory/InventoryItem.h"

namespace Veskaran::VantleCommon {

// Tells how many of an item a player has.
using ItemCount = std::function<int(const InventoryAsset&)>;

// Whether the player gains anything by one more of the item. Otherwise it is neither sold to him nor made
// from what he has. What he wears or throws is of use once. After that, and for a mere scrap from the start,
// it depends on what can still be made of it.
bool IsOfUse(const InventoryAsset& item, const ItemCount& count);

}  // namespace Veskaran::VantleCommon
