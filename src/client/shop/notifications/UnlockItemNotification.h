#pragma once

#include <functional>

#include "client/audio/FMODAudioEvent.h"
#include "services/inventory/InventoryItem.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class FrontendInventoryCameraController;
class InventoryCoin;
class UILabel;
class UIShowHideTween;

// Announces an item that the player has been given: first its name, a moment later its model.
class UnlockItemNotification : public Vantle::SceneBehaviour {
public:
    using Action = std::function<void()>;

    Vantle::WeakReference<UIShowHideTween> ShowHideTween;
    Vantle::WeakReference<UILabel> Name, Purpose;
    Vantle::WeakReference<Vantle::SceneObject> Heading, DismissButtonContainer, RoyalsIcon, ShardsIcon;
    Vantle::WeakReference<FrontendInventoryCameraController> ItemCamera;
    float ShowItemDelay = 0.5f;
    Vantle::Prefab ShowParticle;
    FMODAudioEvent ShowAudio;

    // The source, which may be null, is what the item came out of.
    virtual void Show(VantleCommon::InventoryItemPtr item, const QuorvelEngine::InventoryAsset* source,
                      Action onComplete);
    void OnDismiss() { Close(_onComplete); }

protected:
    void OnWake() override;
    void NameItem(const std::string& name);
    void FinishShow();
    virtual void OfferButtons() {
        Offer(*DismissButtonContainer.Target(), "Select", [this] { OnDismiss(); });
    }
    // Shows the button in the container, and lets the gamepad's action press it too.
    void Offer(Vantle::SceneObject& container, std::string_view inputAction, Action action);
    // Hides, and runs the action unless it has run already.
    void Close(Action& action);

    VantleCommon::InventoryItemPtr _item;
    Action _onComplete;

private:
    void Hide();

    std::vector<Vantle::Hold> _glyphs;

    SAVED_RECORD(UnlockItemNotification)
};

// For a chest that can be opened on the spot.
class UnlockChestKeyNotification : public UnlockItemNotification {
public:
    Vantle::WeakReference<Vantle::SceneObject> OpenChestButtonContainer;

    using UnlockItemNotification::Show;
    void Show(VantleCommon::InventoryItemPtr item, const QuorvelEngine::InventoryAsset* source, Action onOpen,
              Action onDismiss);
    void OnOpenChest() { Close(_onOpen); }

protected:
    void OnWake() override;
    void OfferButtons() override;

private:
    Action _onOpen;

    SAVED_RECORD(UnlockChestKeyNotification)
};

// Tosses a coin before it tells what was won. InventoryCoin::CanFlip must hold for the source.
class UnlockCoinFlipNotification : public UnlockItemNotification {
public:
    Vantle::Prefab CoinPrefab;
    float ShowCoinDelay = 0.5f, CoinFlipTweenOffDuration = 0.1f;
    FMODAudioEvent CoinFlipAudio;

    void Show(VantleCommon::InventoryItemPtr item, const QuorvelEngine::InventoryAsset* source,
              Action onComplete) override;
    void OnCoinFlipComplete() { StartRoutine(ItemSequence()); }

private:
    void TossCoin(const QuorvelEngine::InventoryAsset& source);
    Vantle::Routine ItemSequence();

    Vantle::WeakReference<InventoryCoin> _coin;

    SAVED_RECORD(UnlockCoinFlipNotification)
};

}  // namespace Veskaran::QuorvelVantle
