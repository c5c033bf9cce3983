#include "client/shop/inventory/FrontendInventoryGridCameraController.h"

#include "assets/economy/InventoryAssets.h"
#include "client/ui/widgets/UIModelView.h"
#include "stage/ui/UITexture.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using DisplayType = QuorvelEngine::InventoryDisplayTypeAsset;

SAVED_MEMBERS(FrontendInventoryGridCameraController, SelectedSlot, ChestSlot, KeySlot, _inspectLights)

Transform& FrontendInventoryGridCameraController::PlaceOf(UIWidget& widget) {
    auto place =
        std::ranges::find_if(_places, [&](const Place& known) { return known.Widget.Target() == &widget; });
    if (place == _places.end()) {
        Vantle::Transform& studio = SceneObject().Component<UIModelView>()->Origin();
        place = _places.insert(place, {&widget, &World::NewObject("Place", &studio).Transform()});
    }
    Follow(*place);
    return *place->Origin.Target();
}

Vector3 FrontendInventoryGridCameraController::GetUIGridItemPosition(const UIWidget& widget) {
    return SceneObject().Component<UIModelView>()->Origin().TransformPoint(
        InStudio(widget.Transform().Position()));
}

void FrontendInventoryGridCameraController::Clear(UIWidget& widget) {
    for (Vantle::Transform* child : std::vector(PlaceOf(widget).Children())) {
        child->SceneObject().SetActive(false);
        World::Destroy(child->SceneObject());
    }
}

InventoryItemModel* FrontendInventoryGridCameraController::ShowItemInGrid(const Item& item,
                                                                          UIWidget& targetRenderWidget) {
    InventoryItemModel* model = Replace(item, targetRenderWidget, &DisplayType::GridPositioningData);
    if (model) model->GrowIn(0.5f);
    return model;
}

InventoryItemModel* FrontendInventoryGridCameraController::AddItemToTransmogrify(const Item& item,
                                                                                 UIWidget& slot) {
    return Replace(item, slot, &DisplayType::TransmogGridPositioningData);
}

InventoryItemModel* FrontendInventoryGridCameraController::AddItemToChestSlot(const Item& item) {
    return Replace(item, *ChestSlot.Target(), &DisplayType::OpenPositioningData);
}

InventoryItemModel* FrontendInventoryGridCameraController::AddItemToKeySlot(const Item& item) {
    return Replace(item, *KeySlot.Target(), &DisplayType::OpenPositioningData);
}

InventoryItemModel* FrontendInventoryGridCameraController::AddItemToSelectedSlot(const Item& item,
                                                                                 bool clearExisting) {
    if (clearExisting) ClearSelectedSlot();
    InventoryItemModel* model = InventoryItemModel::Create(item, PlaceOf(*SelectedSlot.Target()),
                                                           &DisplayType::InspectPositioningData);
    if (model) model->Shift({0, 0, model->DisplayType().FrontendGridInspectZOffset});
    return model;
}

void FrontendInventoryGridCameraController::ClearSelectedSlot() {
    _inspectLights.Disable();
    Clear(*SelectedSlot.Target());
}

void FrontendInventoryGridCameraController::SetInspectLights(
    QuorvelEngine::InventoryDisplayType displayType) {
    _inspectLights.Set(displayType, PlaceOf(*SelectedSlot.Target()));
}

InventoryItemModel* FrontendInventoryGridCameraController::Replace(
    const Item& item, UIWidget& widget, InventoryItemModel::Positioning positioning) {
    Clear(widget);
    return InventoryItemModel::Create(item, PlaceOf(widget), positioning);
}

void FrontendInventoryGridCameraController::OnLateUpdate() {
    uint64_t poses = IsAnimated;
    for (const Place& place : _places) {
        Follow(place);
        if (!place.Origin->SceneObject().ActiveSelf()) continue;
        for (const Vantle::Transform* model : place.Origin->Children())
            poses = (poses * 31 + model->SceneObject().Serial()) * 31 + model->Version();
    }
    if (std::exchange(_drawnPoses, poses) != poses)
        SceneObject().Component<UIModelView>()->SetStill(!IsAnimated);
}

// A widget's z counts too: the key's lies in front of the chest's.
Vector3 FrontendInventoryGridCameraController::InStudio(const Vector3& interfacePoint) const {
    const float unitsPerPoint =
        SceneObject().Component<UIModelView>()->ViewHeight / SceneObject().Component<UITexture>()->Height();
    return Transform().InverseTransformPoint(interfacePoint) * unitsPerPoint;
}

void FrontendInventoryGridCameraController::Follow(const Place& place) const {
    const Vantle::Transform& widget = place.Widget->Transform();
    const Vector3 middle = InStudio(widget.Position());
    const float height = InStudio(widget.TransformPoint({0, place.Widget->Height(), 0})).y - middle.y;
    place.Origin->SceneObject().SetActive(place.Widget->SceneObject().ActiveInHierarchy());
    place.Origin->SetLocalPosition(middle);
    place.Origin->SetLocalScale(Vector3::One * height);
}

}  // namespace Veskaran::QuorvelVantle
