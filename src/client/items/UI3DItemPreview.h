#pragma once

#include "assets/AssetEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::VantleCommon {
class InventoryItem;
}

namespace Veskaran::QuorvelVantle {

// Shows an inventory item as a live model in the UIModelView beside it.
class UI3DItemPreview : public Vantle::SceneBehaviour {
public:
    // How the items of some display types are brought into the picture.
    struct DisplayTypeCameras {
        std::vector<QuorvelEngine::InventoryDisplayType> DisplayTypes;
        float Zoom = 1;
        Vantle::Vector3 Offset;

        SAVED_RECORD(DisplayTypeCameras)
    };

    std::vector<DisplayTypeCameras> Cameras;
    DisplayTypeCameras DefaultCamera;

    // A new item or model replaces what was shown. The effect plays behind the model.
    virtual void Initialise(const VantleCommon::InventoryItem& inventoryItem,
                            const Vantle::Prefab& backParticle = {}, float backingParticleScale = 1);
    void InitialiseWithModel(const std::string& model);
    void ShowPreview() { SceneObject().SetActive(true); }
    void HidePreview() { SceneObject().SetActive(false); }

    // The object that holds the model, free to be turned or moved; null when the item has none.
    Vantle::SceneObject* Item() const { return _item; }

private:
    const DisplayTypeCameras& GetCamera(QuorvelEngine::InventoryDisplayType type) const;
    Vantle::Transform& SetUpStage(const DisplayTypeCameras& camera);

    Vantle::WeakReference<Vantle::SceneObject> _itemContainer, _item;

    SAVED_RECORD(UI3DItemPreview)
};

}  // namespace Veskaran::QuorvelVantle
