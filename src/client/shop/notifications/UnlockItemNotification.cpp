/*
 * Runs a reward popup from its appearance to the button that closes it. Show stores the item and
 * its callback and starts a delay, after which FinishShow offers the buttons and brings up the
 * model. A button, or the gamepad action tied to it, leads to Close, which hides the popup and
 * runs the callback. The chest variant adds a second button with a callback of its own, and the
 * coin variant puts a toss before the name and FinishShow.
 */
#include "client/shop/notifications/UnlockItemNotification.h"

#include "client/fx/ParticleSystemController.h"
#include "client/shop/notifications/FrontendInventoryCameraController.h"
#include "client/shop/notifications/InventoryCoin.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/text/Format.h"
#include "services/economy/EconomyRecords.h"
#include "stage/tween/Tween.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using namespace VantleCommon;

SAVED_MEMBERS(UnlockItemNotification, ShowHideTween, Name, Purpose, Heading, DismissButtonContainer,
              RoyalsIcon, ShardsIcon, ItemCamera, ShowItemDelay, ShowParticle, ShowAudio)
SAVED_MEMBERS_OF(UnlockChestKeyNotification, UnlockItemNotification, OpenChestButtonContainer)
SAVED_MEMBERS_OF(UnlockCoinFlipNotification, UnlockItemNotification, CoinPrefab, ShowCoinDelay,
                 CoinFlipTweenOffDuration, CoinFlipAudio)

void UnlockItemNotification::OnWake() {
    DismissButtonContainer->ComponentBelow<UIButton>()->Clicked.Add(this, &UnlockItemNotification::OnDismiss);
    // Stays hidden until Offer, so this button can't close the popup before the item appears.
    DismissButtonContainer->SetActive(false);
}

void UnlockItemNotification::Show(InventoryItemPtr item, const InventoryAsset*, Action onComplete) {
    _item = std::move(item);
    _onComplete = std::move(onComplete);
    const InventoryAsset& asset = *_item->Asset();
    const bool isCurrency = asset.Type == InventoryItemType::VirtualCurrency;
    Heading->SetActive(!isCurrency);
    // Only a currency tells how many: an amount of 250 puts "250 " before the title.
    NameItem(isCurrency ? Common::Format("{0} {1}", _item->Amount, _item->LocalizedTitle())
                        : _item->LocalizedTitle());
    // The two icons are optional in a prefab, unlike Heading, which must be set.
    if (RoyalsIcon) RoyalsIcon->SetActive(isCurrency && asset.VirtualCurrencyCode == SoftCurrencyCode);
    if (ShardsIcon) ShardsIcon->SetActive(isCurrency && asset.VirtualCurrencyCode == HardCurrencyCode);
    After(ShowItemDelay, [this] { FinishShow(); });
    ShowHideTween->Show();
}

void UnlockItemNotification::NameItem(const std::string& name) {
    Name->SetText(name);
    if (Purpose) Purpose->SetText(_item->LocalizedDescription());
}

void UnlockItemNotification::FinishShow() {
    OfferButtons();
    ItemCamera->ShowItem(*_item);
    ParticleSystemController::PlayOnce(ShowParticle, &ItemCamera->Transform());
    ShowAudio.PlayOneShot();
}

void UnlockItemNotification::Offer(Vantle::SceneObject& container, std::string_view inputAction,
                                   Action action) {
    container.SetActive(true);
    Tween::From(container, 0.2f).Scale(1.4f).Ease(EaseType::BackOut);
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    // The gamepad's prompt borrows the button's own text, so the two read alike. Its hold stays in
    // _glyphs until Hide.
    const std::string label(container.ComponentBelow<UILabel>()->Text());
    _glyphs.push_back(bar.Keep(bar.AddControllerIcon(label, inputAction, nullptr, std::move(action))));
}

void UnlockItemNotification::Hide() {
    // Drops a FinishShow or a coin sequence that is still waiting, which would otherwise bring up
    // model and buttons after the popup has closed.
    StopAllRoutines();
    _glyphs.clear();
    ShowHideTween->Hide();
    ItemCamera->ClearUnlockNotification();
}

void UnlockItemNotification::Close(Action& action) {
    Hide();
    // The member is emptied before the call, so a second press finds nothing to run. The callback
    // lives on in a local because it may destroy this notification, and the member with it.
    if (const Action once = std::exchange(action, nullptr)) once();
}

// With a chest to open.

void UnlockChestKeyNotification::OnWake() {
    UnlockItemNotification::OnWake();
    OpenChestButtonContainer->ComponentBelow<UIButton>()->Clicked.Add(
        this, &UnlockChestKeyNotification::OnOpenChest);
    OpenChestButtonContainer->SetActive(false);
}

void UnlockChestKeyNotification::Show(InventoryItemPtr item, const InventoryAsset* source, Action onOpen,
                                      Action onDismiss) {
    // This is the inherited Show with three arguments. It keeps onDismiss as _onComplete, so
    // OnDismiss works as it does in the base.
    Show(std::move(item), source, std::move(onDismiss));
    _onOpen = std::move(onOpen);
}

void UnlockChestKeyNotification::OfferButtons() {
    // Opening takes over the "Select" action, which dismisses in the base class; dismissal moves
    // to the alternate one.
    Offer(*OpenChestButtonContainer.Target(), "Select", [this] { OnOpenChest(); });
    Offer(*DismissButtonContainer.Target(), "SelectAlternate", [this] { OnDismiss(); });
}

// With a coin.

void UnlockCoinFlipNotification::Show(InventoryItemPtr item, const InventoryAsset* source,
                                      Action onComplete) {
    _item = std::move(item);
    _onComplete = std::move(onComplete);
    // The name would give the result away, so it stays blank until ItemSequence fills it in.
    Name->SetText("");
    // Only the pointer is captured: the source must not be null and has to outlive the delay.
    After(ShowCoinDelay, [this, source] { TossCoin(*source); });
    ShowHideTween->Show();
}

void UnlockCoinFlipNotification::TossCoin(const InventoryAsset& source) {
    // A coin that belongs to the item is preferred; CoinPrefab serves when there is none.
    _coin = ItemCamera->ShowInventoryCoin(*_item);
    if (!_coin) _coin = ItemCamera->ShowInventoryCoin(CoinPrefab);
    // Subscribed before the start, so that the end of the toss can't be missed.
    _coin->FlipCompleted.Add(this, &UnlockCoinFlipNotification::OnCoinFlipComplete);
    _coin->StartFlip(*_item->Asset(), source);
    CoinFlipAudio.PlayOneShot();
}

Routine UnlockCoinFlipNotification::ItemSequence() {
    co_await Seconds(ShowItemDelay);
    const Tween shrinking = Tween::To(_coin, CoinFlipTweenOffDuration).Scale(0);
    co_await shrinking.Wait();
    NameItem(_item->LocalizedTitle());
    // By now the coin has shrunk to nothing, and it goes before FinishShow puts the item's model
    // up.
    World::Destroy(_coin->SceneObject());
    FinishShow();
}

}  // namespace Veskaran::QuorvelVantle
