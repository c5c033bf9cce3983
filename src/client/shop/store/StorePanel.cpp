#include "client/shop/store/StorePanel.h"

#include "client/frontend/FrontendBackground.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/account/AccountScreens.h"
#include "client/session/MetaGame.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/store/StoreCategoryController.h"
#include "client/shop/store/StoreChatMessageController.h"
#include "client/shop/store/StoreGridController.h"
#include "client/shop/store/StoreGridItem.h"
#include "client/shop/store/StoreItemInfoController.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/core/Platform.h"
#include "common/core/Random.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "services/account/Account.h"
#include "shell/app/App.h"
#include "stage/render/Camera.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using namespace VantleCommon;
using Common::Platform;

SAVED_MEMBERS(StorePanel, _panel, _categoryController, _itemInfoController, _itemInfoPhoneController,
              _gridController, _messageController, _loadingAnimation, _loadingLabel, _backButton,
              _boughtPrefab, _extraLoadTimeForMessages, _purchaseSuccessAudio,
              _purchaseInsufficientFundsAudio, _claimAudio)

void StorePanel::OnWake() {
    _panel->SetAlpha(0);
    if (Platform::IsDeviceScreenPhone()) _itemInfoController = _itemInfoPhoneController;
    _messageController->SceneObject().SetActive(!Platform::IsMobilePlatform());
    _messageControllerYPos = _messageController->Transform().LocalPosition().y;

    _backButton->Clicked.Add(this, &StorePanel::GoBack);
    InputController::Events::OnBackPressed.Add(this, &StorePanel::OnBackPressed);
    Account::Current().EventLogin.Add(this, &StorePanel::LoadInBackground);
    Store::Events::LoadComplete.Add(this, &StorePanel::OnStoreLoadComplete);
    Store::Events::LoadFailed.Add(this, &StorePanel::OnStoreLoadFailed);
    Store::Events::DropStatusChanged.Add(this, &StorePanel::OnDropStatusChanged);
    Store::Events::PurchaseStart.Add(this, &StorePanel::OnStorePurchaseItemStart);
    Store::Events::PurchaseConfirmed.Add(this, &StorePanel::OnStorePurchaseItemConfirmed);
    Store::Events::PurchaseFailed.Add(this, &StorePanel::OnStorePurchaseItemFailed);
}

// Opening and closing.

void StorePanel::Open(AssetId place) {
    if (_isOpen || place != AssetId::Invalid || !IsAccountAtRisk() || Account::IsIgnoreRecoverableStore())
        return ShowOpening(place);
    FrontendManager::Instance()->ShowPrompt(
        "UI_STORE_ASK_SIGNIN_TEXT", [this] { OnAskSigninOk(); }, [this] { OnAskSigninCancel(); },
        "UI_STORE_ASK_SIGNIN_OK", "UI_STORE_ASK_SIGNIN_CANCEL");
}

void StorePanel::OnAskSigninOk() {
    Account::IsIgnoreRecoverableStore.Set(false);
    AccountSelectState::Open<AccountChooseScreen>();
}

void StorePanel::OnAskSigninCancel() {
    Account::IsIgnoreRecoverableStore.Set(true);
    ShowOpening(AssetId::Invalid);
}

void StorePanel::ShowOpening(AssetId place) {
    if (std::exchange(_isOpen, true)) return;
    // A category that was asked for and never came up is still to be shown.
    if (place != AssetId::Invalid || !GameDatabase::Lookup<StoreCategoryAsset>(_showPlace))
        _showPlace = place;
    _panel->SceneObject().SetActive(true);
    FadeTo(1);
    SlideShopkeeperIn();
    SetInputEnabled(true);

    FrontendManager& frontend = *FrontendManager::Instance();
    _blur = FrontendBackgroundCameraPostEffects::Instance()->EnableBlur();
    _hiddenNavigation = UINavigationPanel::Instance()->KeepHidden();
    frontend.SetInputEnabled(false);
    frontend.HideMainMenu();
    frontend.PlayStoreAudio();
    Events::OpenStore.Raise();

    ShowLoading("UI_STORE_LOAD_GETTINGITEMS");
    const bool isReused = _openedOnce && IsStoreFresh();
    _openedOnce |= place == AssetId::Invalid;
    if (isReused)
        OnStoreLoadComplete();
    else
        StartRoutine(LoadCoroutine(0));
}

void StorePanel::Close() {
    if (!std::exchange(_isOpen, false)) return;
    _isLoaded = false;
    _currentItem = nullptr;
    _onOpenComplete = nullptr;
    FadeTo(0);
    _gridController->ClearGrid();
    _messageController->StopMessageLoop();

    FrontendManager& frontend = *FrontendManager::Instance();
    _blur.Release();
    _hiddenNavigation.Release();
    frontend.SetInputEnabled(true);
    frontend.ShowMainMenu();
    frontend.StopStoreAudio();
    Events::CloseStore.Raise();
}

// The stall is opaque, so the menus' background isn't drawn and blurred behind it.
void StorePanel::FadeTo(float alpha) {
    const auto showBackground = [](bool show) {
        FrontendBackgroundCameraPostEffects::Instance()->SceneObject().Component<Camera>()->SetEnabled(show);
    };
    showBackground(true);
    Tween::StopAll(this);
    Tween::To(this, 0.3f)
        .Value(_panel->Alpha(), alpha, [this](float value) { _panel->SetAlpha(value); })
        .OnComplete([this, showBackground] {
            _panel->SceneObject().SetActive(_isOpen);
            showBackground(!_isOpen);
        });
}

void StorePanel::SlideShopkeeperIn() const {
    constexpr float Drop = 100;
    Vantle::Transform& shopkeeper = _messageController->Transform();
    _messageController->ReAttachHisHead();
    Tween::StopAll(shopkeeper);
    shopkeeper.SetLocalPosition({shopkeeper.LocalPosition().x, _messageControllerYPos - Drop, 0});
    Tween::To(shopkeeper, 0.5f).LocalY(_messageControllerYPos).Ease(EaseType::BackOut).Delay(0.3f);
}

void StorePanel::SetInputEnabled(bool enabled) {
    _inputEnabled = enabled;
    _backButton->SceneObject().SetActive(enabled);
    _gridController->InputEnabled = enabled;
}

bool StorePanel::TakesInput() const { return _isLoaded && _inputEnabled && !_isPurchasing; }

void StorePanel::OnBackPressed(InputController::BackButtonEvent& event) {
    if (_isOpen && !ModalInput::IsBlocking() && event.Consume() && _inputEnabled) GoBack();
}

void StorePanel::GoBack() {
    if (ModalInput::IsBlocking()) return;
    const bool isMouse = InputController::Instance()->IsMouseAndKeyboard();
    if (!isMouse && _isLoaded && _itemInfoController->IsPrompting()) return OnBuyHardCurrencyCancel();
    Close();
}

// Loading.

// The menu's shopkeeper and the choice of heroes speak of what is on offer before the screen is ever opened.
void StorePanel::LoadInBackground() {
    Store& store = CurrentStore();
    if (Account::Current().IsLoggedIn() && store.StoreAvailable()) store.StartRoutine(store.LoadCoroutine());
}

void StorePanel::ShowLoading(std::string_view message) {
    _loadingLabel->SetText(message);
    _loadingAnimation->SetActive(true);
    _gridController->HideItems();
    _gridController->SceneObject().SetActive(false);
    _categoryController->SceneObject().SetActive(false);
    _itemInfoController->SceneObject().SetActive(false);
}

void StorePanel::ShowItems() {
    _loadingAnimation->SetActive(false);
    if (_bought) World::Destroy(_bought->SceneObject());
    _gridController->SceneObject().SetActive(true);
    _categoryController->SceneObject().SetActive(true);
    _itemInfoController->SceneObject().SetActive(true);
    SetInputEnabled(true);
    _messageController->StartMessageLoop();
}

bool StorePanel::IsStoreFresh() const {
    return CurrentStore().IsLoaded() && CurrentInventory().IsLoaded() &&
           Time::RealTimeSinceStart() <= CurrentStore().LastLoadTime() + TimeBetweenRefreshMinutes * 60;
}

void StorePanel::Refresh(std::string_view loadingMessage, float extraLoadTime) {
    if (!std::exchange(_isLoaded, false)) return;
    ShowLoading(loadingMessage.empty() ? "UI_STORE_LOAD_REFRESH" : loadingMessage);
    StartRoutine(LoadCoroutine(extraLoadTime));
}

Routine StorePanel::LoadCoroutine(float extraLoadTime) {
    if (extraLoadTime > 0) co_await Seconds(extraLoadTime);
    if (Account::Current().IsLoggedIn()) {
        Store& store = CurrentStore();
        co_await store.LoadCoroutine();
    } else {
        Log::Error("StorePanel: LoadCoroutine: not logged in");
        OnStoreLoadFailed();
    }
    if (!App::Instance()->IsGDPRCompliant()) {
        Log::Error("StorePanel: GDPR: not compliant");
        OnStoreLoadFailed();
    }
}

void StorePanel::OnStoreLoadFailed() {
    if (!_isOpen) return;
    Close();
    FrontendManager::Instance()->ShowMessage("UI_INVENTORY_ITEM_STORE_ERROR");
}

void StorePanel::OnStoreLoadComplete() {
    // A purchase ends with a load of its own.
    if (!_isOpen || _isPurchasing) return;
    RefreshStoreItems();
    OnLoadComplete();
}

// The page is filled anew only if the gift has come to it, or gone from it.
void StorePanel::OnDropStatusChanged(const InventoryAsset* dropAsset) {
    if (!TakesInput()) return;
    const StoreItemAsset* gift = CurrentStore().FindItemByInventoryAsset(dropAsset)->Asset;
    const bool wasShown = _pages.Find(_currentCategory, gift) != nullptr;
    const StoreCategory* tab = _categoryController->CurrentCategory();
    RefreshStoreItems();
    RefreshTabs();
    if (wasShown != bool(_pages.Find(_currentCategory, gift)) || !tab ||
        tab != _categoryController->CurrentCategory())
        UpdateCategory(_currentCategory, nullptr, true);
}

void StorePanel::OnLoadComplete() {
    _isLoaded = true;
    ShowItems();
    RefreshTabs();
    ShowPlace(std::exchange(_showPlace, AssetId::Invalid));
    CurrentStore().SaveSeenItems();
    if (const auto action = std::exchange(_onOpenComplete, nullptr)) action();
}

void StorePanel::RefreshStoreItems() {
    const Store& store = CurrentStore();
    const InventoryAsset* hiddenDrop = IsAccountAtRisk() ? MetaGame::Instance()->DailyDrop() : nullptr;
    StoreItems offered = store.AvailableItems();
    std::erase_if(offered, [&](const StoreItemPtr& item) {
        return (hiddenDrop && item->Asset->InventoryItemAsset() == hiddenDrop) ||
               (item->Asset->IsTimedOffer && !store.IsOfferAvailable(*item->Asset));
    });
    _pages.Rebuild(std::move(offered), store.AllUnreleasedItems());
}

void StorePanel::RefreshTabs() const {
    std::vector<const StoreCategoryAsset*> categories = _pages.Categories();
    if (_pages.ItemsOf(StoreCategoryAsset::Featured())) categories.push_back(StoreCategoryAsset::Featured());
    _categoryController->Initalise(std::move(categories));
}

// Choosing.

void StorePanel::ShowPlace(AssetId place) {
    if (const auto* category = GameDatabase::Lookup<StoreCategoryAsset>(place))
        return UpdateCategory(category, nullptr, true);

    for (const StoreItemPtr& item : CurrentStore().AvailableItems()) {
        const StoreItemAsset* entry = item->Asset;
        const bool isAskedFor = entry->AssetId() == place || entry->InventoryItemAssetId == place;
        if (isAskedFor && _pages.Find(entry->CategoryAsset(), entry))
            return UpdateCategory(entry->CategoryAsset(), entry, true);
    }
    UpdateCategory(_currentCategory ? _currentCategory : StoreCategoryAsset::Featured(),
                   _currentItem ? _currentItem->Asset : nullptr, true);
}

void StorePanel::UpdateCategory(const StoreCategoryAsset* category, const StoreItemAsset* entry,
                                bool forceRefresh) {
    if (_pages.Find(StoreCategoryAsset::Featured(), entry)) category = StoreCategoryAsset::Featured();
    if (!_pages.ItemsOf(category)) {
        const auto categories = _pages.Categories();
        category = categories.empty() ? nullptr : categories.front();
    }
    _currentCategory = category;
    if (!category) {
        _gridController->ClearGrid();
        return SetSelectedItem(nullptr, true, false);
    }

    const StoreItems& items = *_pages.ItemsOf(category);
    const bool isRefilled = _categoryController->SetCategory(*category) || forceRefresh;
    if (isRefilled) {
        _gridController->PopulateGrid(items, *category);
        _gridController->ShowItems();
    } else {
        _gridController->RepositionGrid();
    }
    StoreItemPtr chosen = _pages.Find(category, entry);
    // An entry that was just bought may have left the featured page. It stays in view, but a gamepad's mark
    // needs a cell.
    if (!chosen && entry)
        chosen = InputController::Instance()->IsController() ? _gridController->ItemAtLastPlace()
                                                             : _pages.Find(entry->CategoryAsset(), entry);
    const bool isFound = chosen != nullptr;
    // A page that the player hasn't turned to himself may come under an impatient press, which must buy
    // nothing.
    if (!isFound && (!forceRefresh || items.front()->IsAvailableForFree())) chosen = items.front();
    SetSelectedItem(chosen, isRefilled, isFound);
}

void StorePanel::SetSelectedItem(const StoreItemPtr& item, bool forceUpdate, bool snapToItem) {
    constexpr float RemarkChance = 0.1f;
    if (item == _currentItem && !forceUpdate) return;
    _currentItem = item;
    _gridController->SetSelected(item, snapToItem);
    _itemInfoController->Populate(item);
    if (item && ::Random::Range(0.f, 1.f) < RemarkChance)
        _messageController->ShowMessage(StoreChatMessageManager::InStoreMessageType::SelectedItem, false, 0);
}

void StorePanel::CategoryPressed(const StoreCategory& category) {
    if (!TakesInput() || ModalInput::IsBlocking()) return;
    if (category.Category().IsFeatured && &category.Category() != _currentCategory)
        _pages.UpdateFeaturedItems();
    UpdateCategory(&category.Category(), nullptr, false);
}

void StorePanel::ItemPressed(const StoreGridItem& gridItem) {
    if (TakesInput()) SetSelectedItem(gridItem.Item(), false, false);
}

}  // namespace Veskaran::QuorvelVantle
