/*
 * Creates the lamps that match an item's display type under a given place, and removes them again.
 */
#include "client/items/InspectLights.h"

#include <algorithm>

#include "client/board/ModelObjects.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(InspectLights::DisplayTypeLights, DisplayTypes, LightGO)
SAVED_MEMBERS(InspectLights, _lights, _defaultLightGO)

void InspectLights::Set(QuorvelEngine::InventoryDisplayType type, Vantle::Transform& place) {
    // The lamps of the previous item go first, so sets never add up.
    Disable();
    for (const DisplayTypeLights& entry : _lights)
        if (std::ranges::count(entry.DisplayTypes, type))
            _lit.emplace_back(entry.LightGO.Instantiate(&place));
    if (_lit.empty()) _lit.emplace_back(_defaultLightGO.Instantiate(&place));
}

void InspectLights::Disable() {
    for (Vantle::SceneObject* lamp : std::exchange(_lit, {})) DestroyObject(lamp);
}

}  // namespace Veskaran::QuorvelVantle
