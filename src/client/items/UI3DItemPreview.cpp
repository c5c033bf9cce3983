/*
 * Stages a model in a UIModelView, with a zoom and offset chosen by display type. Each
 * initialisation throws away the old stage and builds a container with an item object inside it.
 * The container carries the framing and the backing effect, while the item object holds the model,
 * so the two can be handled apart.
 */
#include "client/items/UI3DItemPreview.h"

#include <algorithm>

#include "client/board/ModelObjects.h"
#include "client/fx/ParticleSystemController.h"
#include "client/items/ItemModels.h"
#include "client/ui/widgets/UIModelView.h"
#include "services/inventory/InventoryItem.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;

SAVED_MEMBERS(UI3DItemPreview::DisplayTypeCameras, DisplayTypes, Zoom, Offset)
SAVED_MEMBERS(UI3DItemPreview, Cameras, DefaultCamera)

void UI3DItemPreview::Initialise(const VantleCommon::InventoryItem& inventoryItem, const Prefab& backParticle,
                                 float backingParticleScale) {
    const InventoryAsset* asset = inventoryItem.Asset();
    // The camera goes by the asset's own display type, whereas the pose below goes by the
    // displayed asset, which for a bundle is its first content.
    Vantle::Transform& item = SetUpStage(asset ? GetCamera(asset->DisplayType()) : DefaultCamera);
    Vantle::SceneObject* model = CreateItemModel(inventoryItem, &item);
    // Without a model the item object is removed and its reference cleared; the empty container
    // stays until the next set-up.
    if (!model) return DestroyObject(std::exchange(_item, nullptr));

    if (const InventoryDisplayTypeAsset* type = DisplayedAsset(*asset).DisplayTypeAsset())
        ApplyPositioning(model->Transform(), type->InspectPositioningData);
    // The effect hangs on the container, so it shares the zoom but doesn't turn with the item.
    if (auto* effect = ParticleSystemController::Create(backParticle, &_itemContainer->Transform(), {}, {},
                                                        Vector3::One * backingParticleScale))
        effect->Play();
}

void UI3DItemPreview::InitialiseWithModel(const std::string& model) {
    CreateModel(model, &SetUpStage(DefaultCamera));
}

const UI3DItemPreview::DisplayTypeCameras& UI3DItemPreview::GetCamera(InventoryDisplayType type) const {
    for (const DisplayTypeCameras& camera : Cameras)
        if (std::ranges::count(camera.DisplayTypes, type)) return camera;
    return DefaultCamera;
}

Vantle::Transform& UI3DItemPreview::SetUpStage(const DisplayTypeCameras& camera) {
    // The previous model and effect are children of the old container and go with it.
    DestroyObject(_itemContainer);
    _itemContainer = &World::NewObject("Container", nullptr);
    _item = &World::NewObject("Item", &_itemContainer->Transform());
    SceneObject().Component<UIModelView>()->Place(*_itemContainer.Target());
    // Offset and zoom are set after Place, so these are the values that stand.
    _itemContainer->Transform().SetLocalPosition(camera.Offset);
    _itemContainer->Transform().SetLocalScale(Vector3::One * camera.Zoom);
    return _item->Transform();
}

}  // namespace Veskaran::QuorvelVantle
