#include "client/shop/notifications/FrontendInventoryCameraController.h"

#include "client/board/ModelObjects.h"
#include "client/frontend/UIVirtualCurrencyController.h"
#include "client/items/InventoryItemModel.h"
#include "client/shop/notifications/InventoryCoin.h"
#include "client/ui/widgets/UIModelView.h"
#include "services/inventory/InventoryItem.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;

SAVED_MEMBERS(FrontendInventoryCameraController, _lights)

Transform& FrontendInventoryCameraController::ItemLocator() const {
    return SceneObject().Component<UIModelView>()->Origin();
}

void FrontendInventoryCameraController::ShowItem(const VantleCommon::InventoryItem& item) {
    ClearUnlockNotification();
    InventoryItemModel* model =
        InventoryItemModel::Create(item, ItemLocator(), &InventoryDisplayTypeAsset::UnlockPositioningData);
    if (!model) return;
    _currentSceneObject = &model->SceneObject();
    model->GrowIn(0.3f);
    model->StartIdleRotation();

    const InventoryAsset& asset = *item.Asset();
    SetInspectLights(asset.DisplayType());
    if (asset.Type == InventoryItemType::VirtualCurrency)
        UIVirtualCurrencyController::PlayCurrencyAddedEffect(
            asset.VirtualCurrencyCode, Transform().Position(), std::max(item.Amount, 1));
}

void FrontendInventoryCameraController::ClearUnlockNotification() {
    DestroyObject(std::exchange(_currentSceneObject, nullptr));
    DisableLights();
}

InventoryCoin* FrontendInventoryCameraController::ShowInventoryCoin(const VantleCommon::InventoryItem& item) {
    const InventoryAsset& asset = *item.Asset();
    return asset.DisplayType() == InventoryDisplayType::Coin ? ShowInventoryCoin(Prefab(asset.DisplayPrefab))
                                                             : nullptr;
}

InventoryCoin* FrontendInventoryCameraController::ShowInventoryCoin(const Prefab& coinFlipPrefab) {
    const Template* form = Template::Load(coinFlipPrefab.Path());
    if (!form || !form->Original().Component<InventoryCoin>()) return nullptr;
    auto* coin = coinFlipPrefab.Create<InventoryCoin>();
    SceneObject().Component<UIModelView>()->Place(coin->SceneObject());
    SetInspectLights(InventoryDisplayType::Coin);
    return coin;
}

void FrontendInventoryCameraController::SetInspectLights(InventoryDisplayType displayType) {
    _lights.Set(displayType, ItemLocator());
}

}  // namespace Veskaran::QuorvelVantle
