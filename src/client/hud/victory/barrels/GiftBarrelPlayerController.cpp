#include "client/hud/victory/barrels/GiftBarrelPlayerController.h"

#include "client/fx/ParticleSystemController.h"
#include "client/hud/tooltips/Names.h"
#include "client/items/UI3DItemPreview.h"
#include "client/ui/UILabel.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;

SAVED_MEMBERS(GiftBarrelRewardItemController, _nameLabel, _itemPreview, _targetWidget, _revealParticle,
              _revealAudio)
SAVED_MEMBERS(GiftBarrelPlayerController, _portrait, _playerNameLabel, _itemGrid, _itemControllerPrefab)

void GiftBarrelRewardItemController::Initialise(const VantleCommon::InventoryItem& item) {
    _nameLabel->SetText(item.LocalizedTitle());
    if (const InventoryItemRarity rarity = item.Asset()->Rarity; rarity != InventoryItemRarity::None)
        _nameLabel->SetColor(InventoryAsset::GetRarityColor(rarity));
    _itemPreview->Initialise(item);
    _targetWidget->SetLocalScale({});
}

void GiftBarrelRewardItemController::ShowItem() {
    Tween::To(_targetWidget, 0.3f).Scale(1).Ease(EaseType::BounceOut);
    ParticleSystemController::PlayOnce(_revealParticle, &Transform());
    _revealAudio.PlayOneShot();
}

void GiftBarrelPlayerController::Initialise(const Player& player, VantleCommon::InventoryItems items) {
    Clear();
    _gifts = std::move(items);
    _portrait->SetSprite(player.Creature()->PortraitSpriteName());
    _portrait->SetGreyscale(_gifts.empty());
    _playerNameLabel->SetPlayerText(PlayerName(player));
    for (const VantleCommon::InventoryItemPtr& gift : _gifts)
        _items.emplace_back(_itemControllerPrefab.Create<GiftBarrelRewardItemController>(_itemGrid))
            ->Initialise(*gift);
}

Routine GiftBarrelPlayerController::ShowItems() {
    for (size_t i = 0; i < _items.size(); i++) {
        _items[i]->ShowItem();
        co_await Seconds(0.2f);
    }
}

void GiftBarrelPlayerController::Clear() {
    for (GiftBarrelRewardItemController* item : _items) World::Destroy(item->SceneObject());
    _items.clear();
    _gifts.clear();
}

}  // namespace Veskaran::QuorvelVantle
