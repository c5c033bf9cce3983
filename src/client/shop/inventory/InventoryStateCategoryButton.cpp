/*
 * Passes a tab's press and hover on to the InventoryState above it in the scene, which must exist
 * and which then lists the tab's Filter or shows its tooltip.
 */
#include "client/shop/inventory/InventoryStateCategoryButton.h"

#include "client/shop/inventory/InventoryState.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(InventoryStateCategoryButton, Vantle::UIToggle, Filter, HideIfEmpty, DisableOnPlatforms,
                 TooltipStringId)

void InventoryStateCategoryButton::Activate() {
    SceneObject().ComponentAbove<InventoryState>()->SetCategory(*this);
}

void InventoryStateCategoryButton::OnHover(bool isOver) {
    UIToggle::OnHover(isOver);
    SceneObject().ComponentAbove<InventoryState>()->SetTooltip(isOver ? TooltipStringId : "");
}

}  // namespace Veskaran::QuorvelVantle
