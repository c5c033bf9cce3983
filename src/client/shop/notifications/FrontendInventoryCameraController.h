#pragma once

#include "client/items/InspectLights.h"

namespace Veskaran::VantleCommon {
class InventoryItem;
}

namespace Veskaran::QuorvelVantle {

class InventoryCoin;

// Beside a UIModelView, shows one item large, or the coin that is tossed for it.
class FrontendInventoryCameraController : public Vantle::SceneBehaviour {
public:
    // In place of the last one. A currency also flies to its balance.
    void ShowItem(const VantleCommon::InventoryItem& item);
    void ClearUnlockNotification();

    // The coin is the caller's to destroy. Null where the item, or the template, isn't one.
    InventoryCoin* ShowInventoryCoin(const VantleCommon::InventoryItem& item);
    InventoryCoin* ShowInventoryCoin(const Vantle::Prefab& coinFlipPrefab);

    void SetInspectLights(QuorvelEngine::InventoryDisplayType displayType);
    void DisableLights() { _lights.Disable(); }

private:
    Vantle::Transform& ItemLocator() const;

    InspectLights _lights;
    Vantle::WeakReference<Vantle::SceneObject> _currentSceneObject;

    SAVED_RECORD(FrontendInventoryCameraController)
};

}  // namespace Veskaran::QuorvelVantle
