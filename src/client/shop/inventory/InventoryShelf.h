#pragma once

#include "services/inventory/Inventory.h"

// Which of the player's things are listed, in what order, and which of them are in use.
namespace Veskaran::QuorvelVantle {

VantleCommon::Inventory& CurrentInventory();

struct InventoryItemFilter {
    std::vector<QuorvelEngine::InventoryDisplayType> DisplayTypes;  // none for all
    bool MarketableOnly = false;
    bool TransmogrifiableOnly = false;

    bool Accepts(const QuorvelEngine::InventoryAsset& asset) const;

    SAVED_RECORD(InventoryItemFilter)
};

// The stacks that pass the filter: those in use first, then the others in the grid's order.
std::vector<VantleCommon::InventoryStackPtr> ListStacks(const VantleCommon::InventoryList& items,
                                                        const InventoryItemFilter& filter);

// Every load makes new stacks, so screens remember assets and ask here. Null when none is left.
VantleCommon::InventoryStackPtr FindStack(const VantleCommon::InventoryList& items,
                                          const QuorvelEngine::InventoryAsset* asset);
int CountOf(const VantleCommon::InventoryList& items, const QuorvelEngine::InventoryAsset* asset);

bool IsItemEquipped(const VantleCommon::InventoryItem& item);
// Puts the item to use, or takes it off if it is in use and its kind allows that.
void ToggleEquipped(const VantleCommon::InventoryItem& item);

}  // namespace Veskaran::QuorvelVantle
