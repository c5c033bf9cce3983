#pragma once

#include <string>

#include "assets/Forward.h"
#include "client/ui/tooltips/ToolTip.h"

namespace Veskaran::QuorvelEngine {
class InventoryCollectionAsset;
}

namespace Veskaran::VantleCommon {
class InventoryItem;
}

namespace Veskaran::QuorvelVantle {

// The tooltip of an inventory item, and the words in which every screen tells of one. Their colours are for a
// dark ground.
class InventoryAssetToolTip : public GenericToolTip {
public:
    static constexpr std::string_view CheckMark = "✔", TooltipTextColor = "A89B56";

    // Gives the controller the tooltip of the item that stands for these dice. It leaves out their
    // collection, which would cover half a fight.
    static void Describe(ToolTipController& controller, const QuorvelEngine::DieAsset& die);

    // In the colour of the item's rarity.
    static std::string GenerateItemTitle(const VantleCommon::InventoryItem& item);
    // "Outfit · Gudgeon", "Signet Ring · Rabbit": its kind and, unless it suits everybody, for whom it is.
    static std::string GenerateKind(const QuorvelEngine::InventoryAsset& itemAsset);
    // Only dice have their rarity named.
    static std::string GenerateRarity(const QuorvelEngine::InventoryAsset& itemAsset);
    // With a line for each item of the collection, if there is one; a chest lists its own.
    static std::string GenerateItemDescription(
        const VantleCommon::InventoryItem& item,
        const QuorvelEngine::InventoryCollectionAsset* collectionAsset);
    static std::string GenerateTags(const QuorvelEngine::InventoryAsset& itemAsset);
    static std::string_view GetCheckMark(bool isOwned);
};

// Null for an item that belongs to none.
const QuorvelEngine::InventoryCollectionAsset* CollectionOf(const QuorvelEngine::InventoryAsset& asset);

}  // namespace Veskaran::QuorvelVantle
