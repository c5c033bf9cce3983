/*
 * Carries the store screen's buying, from a request by another screen or a press of a button to
 * the store's answer. A request asks the player at once if the store is loaded, or else waits for
 * the load; a yes leads to Purchase, which hands the selected entry to the store or shows that the
 * money falls short. Gifts go past the store, straight to the inventory. The store answers with a
 * start and then with success or failure; the start sets _isPurchasing, and both outcomes clear it
 * in EndPurchase and load the entries again.
 */
#include "client/shop/store/StorePanel.h"

#include <algorithm>

#include "assets/LoadoutItemAsset.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/UIVirtualCurrencyController.h"
#include "client/items/ItemModels.h"
#include "client/session/MetaGame.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/store/StoreChatMessageController.h"
#include "client/shop/store/StoreGridItem.h"
#include "client/shop/store/StoreItemInfoController.h"
#include "client/shop/unlocks/Earnable.h"
#include "common/core/Time.h"
#include "localisation/StringTable.h"
#include "services/store/Catalog.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace VantleCommon;

namespace {

// The menus show what was given, and then the player goes on shopping, unless he has gone elsewhere.
Vantle::Routine ReturnAfterGift(Vantle::WeakReference<StorePanel> store, GameDatabaseAssetId place) {
    // Counted down by the frame time. Once it is used up without a notification, the store stays
    // closed, so that it can't spring open long after the claim.
    constexpr float LongestDelivery = 5;
    const FrontendStateMachine& screens = FrontendManager::Instance()->StateMachine();
    for (float left = LongestDelivery; !screens.IsShowing("UnlockNotificationState");) {
        left -= Time::DeltaTime();
        // The panel may be destroyed between two frames, so the weak reference is tested after
        // each wait and before it is used. A store that the player has opened himself also ends
        // the routine.
        if (left <= 0 || !store || store->IsOpen() || !screens.IsShowing("MainMenuState")) co_return;
        co_await Vantle::NextFrame();
    }
    while (screens.IsShowing("UnlockNotificationState")) co_await Vantle::NextFrame();
    // Tested again, since the notification may have stayed up for a long time.
    if (store && screens.IsShowing("MainMenuState")) store->Open(place);
}

// Warns the player who buys a thing that he has begun to earn: its challenge ends without its reward, and its
// scraps are of no more use. Empty if he loses nothing.
std::string TextOfLoss(const StoreItem& item) {
    const InventoryAsset* goods = GoodsOf(item);
    if (!goods) return "";
    int scraps = 0;
    // Counts what the player holds of each thing that the recipe takes. Scraps come before
    // challenges: as soon as he has one, the challenges aren't looked at.
    for (const GameDatabaseAssetId scrap : goods->TransmogRecipe.Items)
        scraps += CountOf(CurrentInventory().Items(), FindInventoryAsset(scrap));
    const int needed = goods->TransmogRecipe.Amount;
    // The count is capped for the text, so 12 scraps where 10 are needed read as 10 of 10.
    if (scraps > 0) return "\n" + StringTable::Text("UI_STORE_ASK_SCRAPS", std::min(scraps, needed), needed);
    const Catalog& catalog = *MetaGame::Instance()->Service<Catalog>();
    // Both lists fill LoadoutItem in every entry, which the loop relies on. The first entry for
    // these goods gives the text, even if several clans count towards the same signet.
    for (const std::vector<Earnable>& earnables : {EarnableAmulets(catalog), EarnableSignets(catalog)})
        for (const Earnable& earnable : earnables)
            if (earnable.LoadoutItem->InventoryItemAsset() == goods)
                return "\n" + StringTable::Text("UI_STORE_ASK_EARNABLE", earnable.Conditions(),
                                                earnable.CurrentProgress().Current,
                                                earnable.CurrentProgress().Total);
    return "";
}

// A balance equal to the price is enough. Whether the price is present isn't tested here;
// AskToPurchase and Purchase do that themselves.
bool CanPay(const PriceData& price, Store::CurrencyType currency) {
    const bool isHard = currency == Store::CurrencyType::Shards;
    return price.FinalPrice <=
           float(CurrentInventory().GetVirtualCurrency(isHard ? HardCurrencyCode : SoftCurrencyCode));
}

}  // namespace

// From other screens.

bool StorePanel::StoreAvailableAndHasItems() const {
    return IsStoreOpenToPlayer() && CurrentStore().StoreAvailableAndHasItems();
}

// Compares the goods inside each entry, not the entry's own id.
bool StorePanel::IsItemAvailable(AssetId item) const {
    return std::ranges::any_of(CurrentStore().AvailableItems(), [item](const StoreItemPtr& entry) {
        return entry->Asset->InventoryItemAssetId == item;
    });
}

// The screen is opened first because PurchaseInventoryItem drops a request when the store is
// neither loaded nor open.
void StorePanel::ShowAndPurchase(const InventoryAsset& item) {
    Open(item.AssetId());
    PurchaseInventoryItem(item.AssetId());
}

void StorePanel::PurchaseInventoryItem(AssetId item) {
    // Looks at the selection only when it runs, which may be after the load. If another entry is
    // selected by then, or none, the player isn't asked. An entry with a price in Shards is
    // offered for Shards, any other for Royals.
    const auto ask = [this, item] {
        if (_currentItem && _currentItem->Asset->InventoryItemAssetId == item)
            AskToPurchase(_currentItem->IsPricedHardCurrency() ? Store::CurrencyType::Shards
                                                               : Store::CurrencyType::Royals);
    };
    // Only one action can wait for the load, so a later request replaces an earlier one.
    if (_isLoaded)
        ask();
    else if (_isOpen)
        SetOnLoadComplete(ask);
}

// Needs a selected entry; both callers test _currentItem first. Where there is nothing to buy, it
// returns without a prompt.
void StorePanel::AskToPurchase(Store::CurrencyType currency) {
    const PriceData& price = PriceIn(*_currentItem, currency);
    if (!price.IsPresent() || !_currentItem->IsPurchasable() || IsLockedByPrologue(*_currentItem)) return;
    const std::string question =
        StringTable::Text("UI_STORE_ASK_PURCHASE", _currentItem->Asset->LocalizedTitle(),
                          PriceWithIcon(price.FinalPrice, currency)) +
        TextOfLoss(*_currentItem);
    // A gift that comes or goes meanwhile chooses another entry, and a sale may end.
    const auto buy = [this, currency, entry = _currentItem->Asset, asked = price.FinalPrice] {
        // The prompt is answered later, so the entry and the price asked are kept by value. If the
        // selection has moved on, the entry is chosen again, because Purchase buys whatever is
        // selected.
        if (!_currentItem || _currentItem->Asset != entry)
            UpdateCategory(entry->CategoryAsset(), entry, true);
        // Choosing may have failed, and the price must still be the one in the question: if he
        // agreed to 300 and it is now 400, nothing is bought.
        if (_currentItem && _currentItem->Asset == entry &&
            PriceIn(*_currentItem, currency).FinalPrice == asked)
            Purchase(currency);
    };
    FrontendManager::Instance()->ShowPrompt(question, buy, nullptr, "UI_PURCHASE", "UI_CANCEL");
}

// The buttons.

// Nothing takes a purchase back, and the wares move up when one goes.
void StorePanel::PurchaseByButton(Store::CurrencyType currency) {
    const bool canBuy = TakesInput() && _currentItem && CanPay(PriceIn(*_currentItem, currency), currency);
    // A player who can't pay isn't asked. Purchase repeats the tests and shows him the shortage,
    // or returns silently if it was something else that stood in the way.
    canBuy ? AskToPurchase(currency) : Purchase(currency);
}

void StorePanel::Purchase(Store::CurrencyType currency) {
    if (!TakesInput() || !_currentItem || !CurrentStore().SupportsVirtualCurrency()) return;
    const PriceData& price = PriceIn(*_currentItem, currency);
    if (!price.IsPresent() || !_currentItem->IsPurchasable()) return;
    // No state changes here; OnStorePurchaseItemStart marks the purchase as running.
    if (CanPay(price, currency))
        return currency == Store::CurrencyType::Shards
                   ? CurrentStore().PurchaseItemWithHardCurrency(_currentItem)
                   : CurrentStore().PurchaseItemWithSoftCurrency(_currentItem);
    // Input stays off until the callback of ShowInsufficientFunds turns it on again, so that
    // callback has to run on every way out of the message.
    SetInputEnabled(false);
    _purchaseInsufficientFundsAudio.PlayOneShot();
    _itemInfoController->ShowInsufficientFunds(currency, [this] { SetInputEnabled(true); });
}

void StorePanel::OnPurchaseClaimFree() {
    if (!TakesInput() || !_currentItem || !_currentItem->IsAvailableForFree()) return;
    _claimAudio.PlayOneShot();
    CurrentInventory().ItemGranter().GrantDrop(*_currentItem->Asset->InventoryItemAsset(), nullptr);
    // Read before Close, so that it doesn't depend on what closing does to the selection. Without
    // a category the store later opens at no particular place.
    const AssetId place = _currentCategory ? _currentCategory->AssetId() : AssetId::Invalid;
    Close();
    // Runs on the frontend manager and holds the panel only weakly, so it can go on while the
    // store is closed.
    FrontendManager::Instance()->StartRoutine(ReturnAfterGift(this, place));
}

void StorePanel::OnBuyHardCurrencyConfirm() {
    if (TakesInput()) UpdateCategory(StoreCategoryAsset::Find("STORE_CATEGORY_CURRENCY"), nullptr, true);
}

void StorePanel::OnBuyHardCurrencyCancel() { _itemInfoController->Populate(_currentItem); }

// The store's answers.

void StorePanel::OnStorePurchaseItemStart(const StoreItemPtr& item) {
    _isPurchasing = true;
    ShowLoading(StringTable::Text("UI_STORE_LOAD_PURCHASE", item->Asset->LocalizedTitle()));
}

void StorePanel::OnStorePurchaseItemConfirmed(const StoreItemPtr& item) {
    const InventoryAsset& goods = DisplayedAsset(*item->Asset->InventoryItemAsset());
    // The purchase may be confirmed after the player has left. Then the message, sound and picture
    // are left out, but EndPurchase still runs.
    if (_isOpen) {
        _messageController->ShowMessage(StoreChatMessageManager::InStoreMessageType::PurchasedItem, true, 0);
        if (goods.VirtualCurrencyCode == HardCurrencyCode)
            UIVirtualCurrencyController::PlayCurrencyAddedEffect(
                HardCurrencyCode, _itemInfoController->PurchaseButtonPosition(), BundleQuantity(*item));
        _purchaseSuccessAudio.PlayOneShot();
        _bought = _boughtPrefab.Create<StoreGridItem>(&_loadingAnimation->Transform());
        _bought->Populate(item);
        _bought->Show();
    }
    EndPurchase(InventoryItemFilter().Accepts(goods) ? "UI_STORE_BOUGHT_FOR_COLLECTION"
                                                     : "UI_STORE_LOAD_PURCHASESUCCESS");
}

void StorePanel::OnStorePurchaseItemFailed() { EndPurchase("UI_STORE_LOAD_PURCHASEFAIL"); }

// A screen that was closed and opened again meanwhile has waited for this, too.
void StorePanel::EndPurchase(std::string_view outcome) {
    // Success and failure both pass through here, so neither can leave _isPurchasing set. The
    // outcome then serves as the loading message and stays up for the extra time.
    _isPurchasing = false;
    _isLoaded = _isOpen;
    Refresh(outcome, _extraLoadTimeForMessages);
}

}  // namespace Veskaran::QuorvelVantle
