/*
 * Holds what one tab lists and says, and tells the InventoryState above it of presses and
 * hovering.
 */
#pragma once

#include "client/shop/inventory/InventoryShelf.h"
#include "common/core/Platform.h"
#include "stage/ui/controls/UIToggle.h"

namespace Veskaran::QuorvelVantle {

// A tab above the inventory's grid.
class InventoryStateCategoryButton : public Vantle::UIToggle {
public:
    InventoryItemFilter Filter;
    bool HideIfEmpty = false;
    // On these platforms SetUpGrid switches the tab off and keeps it out of the row.
    std::vector<Common::PlatformType> DisableOnPlatforms;
    std::string TooltipStringId;

protected:
    void Activate() override;
    void OnHover(bool isOver) override;

    SAVED_RECORD(InventoryStateCategoryButton)
};

}  // namespace Veskaran::QuorvelVantle
