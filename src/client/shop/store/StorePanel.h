#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/input/InputController.h"
#include "client/shop/store/StorePages.h"
#include "client/ui/widgets/StoreLinks.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class StoreCategory;
class StoreCategoryController;
class StoreChatMessageController;
class StoreGridController;
class StoreGridItem;
class StoreItemInfoController;

// The store's screen, which lies over whatever the menus show. It loads the store, leads its tabs, grid,
// information panel and shopkeeper, and buys.
class StorePanel : public Vantle::SceneBehaviour, public FrontendStore, public IStoreFront {
    using AssetId = QuorvelEngine::GameDatabaseAssetId;

public:
    // A store that is younger isn't loaded again when the screen opens.
    static constexpr float TimeBetweenRefreshMinutes = 5;

    bool IsOpen() const override { return _isOpen; }
    bool IsLoaded() const { return _isLoaded; }
    // On a phone whose account would be lost with it, the start page first asks the player to sign in.
    void Open(AssetId place) override;
    void Close() override;
    // Runs once, when the entries are next shown.
    void SetOnLoadComplete(std::function<void()> action) { _onOpenComplete = std::move(action); }
    // The message stays up for the extra time before the load begins.
    void Refresh(std::string_view loadingMessage, float extraLoadTime);
    void SetInputEnabled(bool enabled);
    void OnAskSigninOk();
    void OnAskSigninCancel();

    void CategoryPressed(const StoreCategory& category);
    void ItemPressed(const StoreGridItem& gridItem);

    // StorePanelPurchases.cpp
    bool StoreAvailableAndHasItems() const override;
    bool IsItemAvailable(AssetId item) const override;
    // Buys the item at which the store is opening. The player is asked first, with the price.
    void PurchaseInventoryItem(AssetId item) override;
    void ShowAndPurchase(const QuorvelEngine::InventoryAsset& item) override;
    void OnPurchaseHardCurrency() { PurchaseByButton(Store::CurrencyType::Shards); }
    void OnPurchaseSoftCurrency() { PurchaseByButton(Store::CurrencyType::Royals); }
    void OnPurchaseClaimFree();
    void OnBuyHardCurrencyConfirm();
    void OnBuyHardCurrencyCancel();

protected:
    void OnWake() override;
    void OnStart() override { LoadInBackground(); }

private:
    void ShowOpening(AssetId place);
    bool TakesInput() const;
    void OnBackPressed(VantleCommon::InputController::BackButtonEvent& event);
    void GoBack();
    void SlideShopkeeperIn() const;
    void FadeTo(float alpha);

    // Loading.
    void LoadInBackground();
    void ShowLoading(std::string_view message);
    void ShowItems();
    bool IsStoreFresh() const;
    Vantle::Routine LoadCoroutine(float extraLoadTime);
    void OnStoreLoadComplete();
    void OnStoreLoadFailed();
    void OnDropStatusChanged(const QuorvelEngine::InventoryAsset* dropAsset);
    void OnLoadComplete();
    void RefreshStoreItems();
    void RefreshTabs() const;

    // Choosing.
    void ShowPlace(AssetId place);
    void UpdateCategory(const StoreCategoryAsset* category, const QuorvelEngine::StoreItemAsset* entry,
                        bool forceRefresh);
    void SetSelectedItem(const StoreItemPtr& item, bool forceUpdate, bool snapToItem);

    // Buying.
    void PurchaseByButton(Store::CurrencyType currency);
    void Purchase(Store::CurrencyType currency);
    void AskToPurchase(Store::CurrencyType currency);
    void EndPurchase(std::string_view outcome);
    void OnStorePurchaseItemStart(const StoreItemPtr& item);
    void OnStorePurchaseItemConfirmed(const StoreItemPtr& item);
    void OnStorePurchaseItemFailed();

    Vantle::WeakReference<Vantle::UIPanel> _panel;  // inactive while the store is closed
    Vantle::WeakReference<StoreCategoryController> _categoryController;
    Vantle::WeakReference<StoreItemInfoController> _itemInfoController, _itemInfoPhoneController;
    Vantle::WeakReference<StoreGridController> _gridController;
    Vantle::WeakReference<StoreChatMessageController> _messageController;
    Vantle::WeakReference<Vantle::SceneObject> _loadingAnimation;
    Vantle::WeakReference<Vantle::UIText> _loadingLabel;
    Vantle::WeakReference<Vantle::UIButton> _backButton;
    Vantle::Prefab _boughtPrefab;
    float _extraLoadTimeForMessages = 2;
    FMODAudioEvent _purchaseSuccessAudio, _purchaseInsufficientFundsAudio, _claimAudio;

    StorePages _pages;
    const StoreCategoryAsset* _currentCategory = nullptr;
    StoreItemPtr _currentItem;
    AssetId _showPlace;  // what this opening is to show
    std::function<void()> _onOpenComplete;
    bool _isOpen = false, _isLoaded = false, _openedOnce = false, _inputEnabled = true;
    bool _isPurchasing = false;
    Vantle::WeakReference<StoreGridItem> _bought;  // in place of the loading animation
    float _messageControllerYPos = 0;
    Vantle::Hold _blur, _hiddenNavigation;

    SAVED_RECORD(StorePanel)
};

}  // namespace Veskaran::QuorvelVantle
