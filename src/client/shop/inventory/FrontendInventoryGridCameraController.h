#pragma once

#include "client/items/InspectLights.h"
#include "client/items/InventoryItemModel.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// The models of the inventory screen. All stand in the one UIModelView beside it, each in a place that lies
// behind a widget: the place moves, grows, comes and goes with the widget, and one unit fills its height.
class FrontendInventoryGridCameraController : public Vantle::SceneBehaviour {
public:
    using Item = VantleCommon::InventoryItem;

    Vantle::WeakReference<Vantle::UIWidget> SelectedSlot, ChestSlot, KeySlot;
    // Without animation, the picture is drawn anew only when a model has come, gone or moved as a whole.
    bool IsAnimated = false;

    Vantle::Transform& PlaceOf(Vantle::UIWidget& widget);
    // The point of the studio that is seen at the widget.
    Vantle::Vector3 GetUIGridItemPosition(const Vantle::UIWidget& widget);
    void Clear(Vantle::UIWidget& widget);

    // A shown item replaces what stood in its place. Null for an item without a model.
    InventoryItemModel* ShowItemInGrid(const Item& item, Vantle::UIWidget& targetRenderWidget);
    InventoryItemModel* AddItemToTransmogrify(const Item& item, Vantle::UIWidget& slot);
    InventoryItemModel* AddItemToChestSlot(const Item& item);
    InventoryItemModel* AddItemToKeySlot(const Item& item);
    InventoryItemModel* AddItemToSelectedSlot(const Item& item, bool clearExisting = true);
    void ClearSelectedSlot();
    // Until the selected slot is cleared.
    void SetInspectLights(QuorvelEngine::InventoryDisplayType displayType);

protected:
    void OnLateUpdate() override;

private:
    struct Place {
        Vantle::WeakReference<Vantle::UIWidget> Widget;
        Vantle::WeakReference<Vantle::Transform> Origin;
    };

    InventoryItemModel* Replace(const Item& item, Vantle::UIWidget& widget,
                                InventoryItemModel::Positioning positioning);
    Vantle::Vector3 InStudio(const Vantle::Vector3& interfacePoint) const;
    void Follow(const Place& place) const;

    InspectLights _inspectLights;

    std::vector<Place> _places;
    uint64_t _drawnPoses = 0;  // a digest of them

    SAVED_RECORD(FrontendInventoryGridCameraController)
};

// Marks the view in which the inventory's models are drawn.
class InventoryStateItemRenderTool : public Vantle::SceneBehaviour {};

}  // namespace Veskaran::QuorvelVantle
