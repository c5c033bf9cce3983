#include "client/session/economy/InventoryAssetToolTip.h"

#include <cmath>
#include <cstdio>

#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/session/MetaGame.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/Platform.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "services/inventory/Inventory.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Common::Format;
using Common::Platform;
using VantleCommon::InventoryItem;
using VantleCommon::StringTable;

namespace {

std::string InRarityColor(InventoryItemRarity rarity, const std::string& text) {
    const Vantle::Color color = InventoryAsset::GetRarityColor(rarity);
    const auto byte = [](float channel) { return unsigned(std::lround(channel * 255)) & 0xFF; };
    char tag[9];
    std::snprintf(tag, sizeof tag, "[%02X%02X%02X]", byte(color.r), byte(color.g), byte(color.b));
    return tag + text + "[-]";
}

// The line of the item that is being described stands out; for a chest, those of all that are owned do.
std::string CheckList(const InventoryCollectionAsset& collection, const InventoryAsset& described) {
    const auto* inventory = MetaGame::Instance()->Service<VantleCommon::Inventory>();
    const bool isChest = described.DisplayType() == InventoryDisplayType::Chest;
    // An unseen tick keeps its room.
    const char* missingColor = Platform::IsMobilePlatform() ? "888888" : "00000000";
    std::string list = "\n";
    for (GameDatabaseAssetId id : collection.InventoryAssets) {
        const InventoryAsset* asset = VantleCommon::FindInventoryAsset(id);
        if (!asset) continue;
        const bool isOwned = inventory && inventory->OwnsItem(asset), isDescribed = asset == &described;
        const char* markColor = !isOwned ? missingColor : isChest || isDescribed ? "FFFFFF" : "888888";
        const std::string title = InventoryItem(*asset).LocalizedTitle();
        list += Format("\n[{0}]{1}[-]  {2}", markColor, InventoryAssetToolTip::GetCheckMark(isOwned),
                       InRarityColor(asset->Rarity, isDescribed ? "[b]" + title + "[/b]" : title));
    }
    return list;
}

std::string TextColorTag() {
    return Platform::IsMobilePlatform() ? "" : Format("[{0}]", InventoryAssetToolTip::TooltipTextColor);
}

}  // namespace

const InventoryCollectionAsset* CollectionOf(const InventoryAsset& asset) {
    return GameDatabase::Lookup<InventoryCollectionAsset>(asset.CollectionAsset);
}

void InventoryAssetToolTip::Describe(ToolTipController& controller, const DieAsset& die) {
    const InventoryAsset* asset = die.InventoryItemAsset();
    const InventoryItem item(asset ? *asset : *VantleCommon::Inventory::ClassicDieAsset());
    controller.UpdateToolTip("hud/tooltips/InventoryAsset", GenerateItemTitle(item),
                             GenerateItemDescription(item, nullptr));
}

std::string InventoryAssetToolTip::GenerateItemTitle(const InventoryItem& item) {
    return InRarityColor(item.Asset()->Rarity, item.LocalizedTitle());
}

std::string InventoryAssetToolTip::GenerateKind(const InventoryAsset& itemAsset) {
    const std::string kind =
        itemAsset.DisplayTypeAsset() ? itemAsset.DisplayTypeAsset()->LocalizedDisplayType() : "";
    if (const HeroAsset* hero = HeroWhoWears(itemAsset.InGameAsset))
        return kind + " · " + hero->LocalizedName();
    const auto* ring = GameDatabase::Lookup<LoadoutItemAsset>(itemAsset.InGameAsset);
    const auto* clan = ring ? GameDatabase::Lookup<ClanAsset>(ring->Data.ClanAssetId) : nullptr;
    return clan ? kind + " · " + clan->LocalizedName() : kind;
}

std::string InventoryAssetToolTip::GenerateRarity(const InventoryAsset& itemAsset) {
    if (itemAsset.DisplayType() != InventoryDisplayType::DiceSkin) return "";
    return InRarityColor(itemAsset.Rarity, InventoryAsset::GetRarityName(itemAsset.Rarity));
}

std::string InventoryAssetToolTip::GenerateItemDescription(const InventoryItem& item,
                                                           const InventoryCollectionAsset* collectionAsset) {
    const InventoryAsset& asset = *item.Asset();
    if (asset.DisplayType() == InventoryDisplayType::Chest) collectionAsset = CollectionOf(asset);
    return Format("{0}{1} \n\n{2}{3}", TextColorTag(), GenerateKind(asset), item.LocalizedDescription(),
                  collectionAsset ? CheckList(*collectionAsset, asset) : "");
}

std::string InventoryAssetToolTip::GenerateTags(const InventoryAsset& itemAsset) {
    if (itemAsset.DisplayType() != InventoryDisplayType::DiceSkin) return "";
    return Format("{0}:\n{1}{2}\n", StringTable::Text("UI_INVENTORY_TAGS"), TextColorTag(),
                  StringTable::Text(itemAsset.IsTransmog ? "UI_INVENTORY_TRANSMOGRIFIABLE"
                                                         : "UI_INVENTORY_NOT_TRANSMOGRIFIABLE"));
}

std::string_view InventoryAssetToolTip::GetCheckMark(bool isOwned) {
    if (!Platform::IsMobilePlatform()) return CheckMark;
    return isOwned ? "[x]" : "[  ]";
}

}  // namespace Veskaran::QuorvelVantle
