#include "client/shop/inventory/FrontendInventoryGridCameraController.h"
#include "client/shop/inventory/InventoryItemSlot.h"
#include "client/shop/inventory/InventoryState.h"
#include "client/shop/inventory/InventoryStateCategoryButton.h"
#include "client/shop/inventory/InventoryStateChestController.h"
#include "client/shop/inventory/InventoryStateGridController.h"
#include "client/shop/inventory/InventoryStateOpenItem.h"
#include "client/shop/inventory/InventoryStateSelectedItem.h"
#include "client/shop/inventory/InventoryStateTransmogrify.h"
#include "client/shop/inventory/TransmogrifyVortex.h"

namespace Veskaran::QuorvelVantle {

void RegisterInventoryComponents() {
    Vantle::RegisterComponents<InventoryState, InventoryStateGridController, InventoryStateCategoryButton,
                               InventoryItemSlot, InventoryTransmogrifyItemSlot, InventoryItemCaption,
                               FrontendInventoryGridCameraController, InventoryStateItemRenderTool>();
    Vantle::RegisterComponents<InventoryStateSelectedItem, InventoryStateOpenItem,
                               InventoryStateChestController, InventoryStateTransmogrify,
                               TransmogrifyVortex>();
}

}  // namespace Veskaran::QuorvelVantle
