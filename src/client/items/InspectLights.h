#pragma once

#include "assets/AssetEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The lamp that is lit for an item which is shown large, by what kind of thing it is.
class InspectLights {
public:
    struct DisplayTypeLights {
        std::vector<QuorvelEngine::InventoryDisplayType> DisplayTypes;
        Vantle::Prefab LightGO;

        SAVED_RECORD(DisplayTypeLights)
    };

    // Lights those for the type, or else the default one, around the item's place.
    void Set(QuorvelEngine::InventoryDisplayType type, Vantle::Transform& place);
    void Disable();

private:
    std::vector<DisplayTypeLights> _lights;
    Vantle::Prefab _defaultLightGO;
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _lit;

    SAVED_RECORD(InspectLights)
};

}  // namespace Veskaran::QuorvelVantle
