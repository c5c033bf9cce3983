/*
 * Makes the displayed object for an inventory item by looking up what its in-game asset is: a die,
 * a badge, a creature skin or something else. A bundle is first replaced by the first thing in it.
 * The result is wrapped in a plain root, so that callers can pose it with ApplyPositioning without
 * losing a turn that the model itself needs.
 */
#include "client/items/ItemModels.h"

#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "assets/MetaGameAssets.h"
#include "client/board/ModelObjects.h"
#include "client/dice/PhysicalDie.h"
#include "data/GameDatabase.h"
#include "services/inventory/InventoryItem.h"
#include "stage/animation/Animator.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;

namespace {

SceneObject* CreateDisplayDie(const DieAsset& skin) {
    auto* die = Prefab("dice/Die").Create<PhysicalDie>();
    if (!die) return nullptr;
    die->Init(skin, nullptr);
    die->SetTrailRendererEnabled(false);
    // Frozen, so that the die stays where the display puts it.
    die->SetFrozen(true);
    return &die->SceneObject();
}

SceneObject* CreateDisplayHero(const CreatureSkinAsset& skin) {
    const auto* hero = GameDatabase::Lookup<HeroAsset>(skin.Creature);
    SceneObject* figure =
        hero ? CreateModel(hero->HeroSelectModelPrefabPath, nullptr, skin.AssetName()) : nullptr;
    if (!figure) return nullptr;
    figure->AddComponent<Animator>("hero-select");
    // This turn is on the figure and not on the root, whose rotation ApplyPositioning overwrites.
    figure->Transform().SetLocalRotation(Quaternion::Euler({0, 180, 0}));
    return figure;
}

SceneObject* CreateSceneObject(const InventoryAsset& asset, GameDatabaseAssetId inGameAsset) {
    if (const auto* die = GameDatabase::Lookup<DieAsset>(inGameAsset)) return CreateDisplayDie(*die);
    // A badge uses the shared display prefab with its own texture on it.
    if (const auto* badge = GameDatabase::Lookup<BadgeAsset>(inGameAsset))
        return CreateModel(asset.DisplayPrefab, nullptr, badge->BadgeTexture);
    const auto* skin = GameDatabase::Lookup<CreatureSkinAsset>(inGameAsset);
    // A skin with a display prefab of its own is shown by that; only one without it becomes a hero
    // figure.
    if (skin && asset.DisplayPrefab.empty()) return CreateDisplayHero(*skin);
    return CreateModel(asset.DisplayPrefab, nullptr);
}

}  // namespace

const InventoryAsset& DisplayedAsset(const InventoryAsset& asset) {
    // Goes one level down: a bundle inside a bundle isn't opened. An empty bundle, or one whose
    // first asset can't be found, stands for itself.
    if (asset.Type != InventoryItemType::Bundle || asset.Bundle.Items.empty()) return asset;
    const InventoryAsset* first = VantleCommon::FindInventoryAsset(asset.Bundle.Items.front().Item);
    return first ? *first : asset;
}

SceneObject* CreateItemModel(const VantleCommon::InventoryItem& item, Transform* parent) {
    if (!item.Asset()) return nullptr;
    const InventoryAsset& shown = DisplayedAsset(*item.Asset());
    SceneObject* model =
        CreateSceneObject(shown, &shown == item.Asset() ? item.InGameAsset() : shown.InGameAsset);
    if (!model) return nullptr;
    SceneObject& root = World::NewObject(shown.AssetName(), parent);
    const auto layer = root.Layer();
    model->Transform().SetParent(&root.Transform());
    // The model was created without a parent, so the layer that the root had under its parent is
    // put on everything below it.
    root.SetLayerRecursively(layer);
    return &root;
}

void ApplyPositioning(Transform& model, const PositioningData& positioning) {
    model.SetLocalPosition(positioning.Offset);
    model.SetLocalRotation(Quaternion::Euler(positioning.Rotation));
    model.SetLocalScale(positioning.Scale);
}

}  // namespace Veskaran::QuorvelVantle
