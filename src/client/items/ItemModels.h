#pragma once

#include "assets/Forward.h"

namespace Vantle {
class SceneObject;
class Transform;
}

namespace Veskaran::QuorvelEngine {
struct PositioningData;
}

namespace Veskaran::VantleCommon {
class InventoryItem;
}

namespace Veskaran::QuorvelVantle {

// What stands for an item in a picture: the first thing in a bundle, else the item itself.
const QuorvelEngine::InventoryAsset& DisplayedAsset(const QuorvelEngine::InventoryAsset& asset);

// The item's model as every screen shows it, on its parent's layer: a frozen die in its skin, a badge with
// its emblem, a hero who idles in the outfit (feet at the origin, facing -z), or else its DisplayPrefab. The
// object that is returned stands unturned at the parent's origin. Null for an item without a model.
Vantle::SceneObject* CreateItemModel(const VantleCommon::InventoryItem& item, Vantle::Transform* parent);

void ApplyPositioning(Vantle::Transform& model, const QuorvelEngine::PositioningData& positioning);

}  // namespace Veskaran::QuorvelVantle
