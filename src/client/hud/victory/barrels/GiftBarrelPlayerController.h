#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "engine/Forward.h"
#include "services/inventory/InventoryItem.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UI3DItemPreview;
class UILabel;

// One gift, with its name in the colour of its rarity.
class GiftBarrelRewardItemController : public Vantle::SceneBehaviour {
public:
    // The barrel stays unseen until it is shown.
    void Initialise(const VantleCommon::InventoryItem& item);
    void ShowItem();

private:
    Vantle::WeakReference<UILabel> _nameLabel;
    Vantle::WeakReference<UI3DItemPreview> _itemPreview;
    Vantle::WeakReference<Vantle::Transform> _targetWidget;
    Vantle::Prefab _revealParticle;
    FMODAudioEvent _revealAudio;

    SAVED_RECORD(GiftBarrelRewardItemController)
};

// One player on a barrel's page, above the gifts that they got.
class GiftBarrelPlayerController : public Vantle::SceneBehaviour {
public:
    // Without items the portrait is grey.
    void Initialise(const QuorvelEngine::Player& player, VantleCommon::InventoryItems items);
    Vantle::Routine ShowItems();
    void Clear();
    const VantleCommon::InventoryItems& Items() const { return _gifts; }

private:
    Vantle::WeakReference<Vantle::UISprite> _portrait;
    Vantle::WeakReference<UILabel> _playerNameLabel;
    Vantle::WeakReference<Vantle::Transform> _itemGrid;
    Vantle::Prefab _itemControllerPrefab;

    VantleCommon::InventoryItems _gifts;
    std::vector<Vantle::WeakReference<GiftBarrelRewardItemController>> _items;

    SAVED_RECORD(GiftBarrelPlayerController)
};

}  // namespace Veskaran::QuorvelVantle
