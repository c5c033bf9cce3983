#include "client/shop/notifications/UnlockItemNotification.h"

#include "client/board/ModelObjects.h"
#include "client/fx/ParticleSystemController.h"
#include "client/shop/notifications/InventoryCoin.h"
#include "client/shop/widgets/ItemModels.h"
#include "client/shop/widgets/UIVirtualCurrencyController.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "client/ui/widgets/UIModelView.h"
#include "common/text/Format.h"
#include "services/economy/EconomyRecords.h"
#include "stage/tween/Tween.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using namespace VantleCommon;

SAVED_MEMBERS(UnlockItemNotification, ShowHideTween, Name, Heading, DismissButtonContainer, RoyalsIcon,
              ShardsIcon, ItemView, ShowItemDelay, ShowParticle, ShowAudio)
SAVED_MEMBERS_OF(UnlockChestKeyNotification, UnlockItemNotification, OpenChestButtonContainer)
SAVED_MEMBERS_OF(UnlockCoinFlipNotification, UnlockItemNotification, CoinPrefab, ShowCoinDelay,
                 CoinFlipTweenOffDuration, CoinFlipAudio)

void UnlockItemNotification::OnWake() {
    DismissButtonContainer->ComponentBelow<UIButton>()->Clicked.Add(this, &UnlockItemNotification::OnDismiss);
    DismissButtonContainer->SetActive(false);
}

void UnlockItemNotification::Show(InventoryItemPtr item, const InventoryAsset*, Action onComplete) {
    _item = std::move(item);
    _onComplete = std::move(onComplete);
    const InventoryAsset& asset = *_item->Asset();
    const bool isCurrency = asset.Type == InventoryItemType::VirtualCurrency;
    Heading->SetActive(!isCurrency);
    Name->SetText(isCurrency ? Common::Format("{0} {1}", _item->Amount, _item->LocalizedTitle())
                             : _item->LocalizedTitle());
    if (RoyalsIcon) RoyalsIcon->SetActive(isCurrency && asset.VirtualCurrencyCode == SoftCurrencyCode);
    if (ShardsIcon) ShardsIcon->SetActive(isCurrency && asset.VirtualCurrencyCode == HardCurrencyCode);
    After(ShowItemDelay, [this] { FinishShow(); });
    ShowHideTween->Show();
}

void UnlockItemNotification::FinishShow() {
    Offer(*DismissButtonContainer.Target(), "Select", [this] { OnDismiss(); });
    ShowItem();
    ShowAudio.PlayOneShot();
}

void UnlockItemNotification::ShowItem() {
    const InventoryAsset& asset = *_item->Asset();
    _model = &World::NewObject("Item", nullptr);
    ItemView->Place(*_model.Target());
    Vantle::SceneObject* model = CreateItemModel(*_item, &_model->Transform());
    const InventoryDisplayTypeAsset* type = DisplayedAsset(asset).DisplayTypeAsset();
    if (model && type) ApplyPositioning(model->Transform(), type->UnlockPositioningData);

    _model->Transform().SetLocalScale({});
    _model->Transform().SetLocalRotation(Quaternion::Euler({0, -14, 0}));
    Tween::To(_model, 0.4f).Scale(1).Ease(EaseType::BackOut);
    Tween::To(_model, 2).LocalEulerAngles({0, 14, 0}).Ease(EaseType::SineInOut).PingPong();
    ParticleSystemController::PlayOnce(ShowParticle, &ItemView->Transform());
    if (asset.Type == InventoryItemType::VirtualCurrency)
        UIVirtualCurrencyController::PlayCurrencyAddedEffect(asset.VirtualCurrencyCode,
                                                             ItemView->Transform().Position(), _item->Amount);
}

void UnlockItemNotification::Offer(Vantle::SceneObject& container, std::string_view inputAction,
                                   Action action) {
    container.SetActive(true);
    Tween::From(container, 0.2f).Scale(1.4f).Ease(EaseType::BackOut);
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    const std::string label(container.ComponentBelow<UILabel>()->Text());
    _glyphs.push_back(bar.Keep(bar.AddControllerIcon(label, inputAction, nullptr, std::move(action))));
}

void UnlockItemNotification::Hide() {
    StopAllRoutines();
    _glyphs.clear();
    ShowHideTween->Hide();
    DestroyObject(_model);
}

void UnlockItemNotification::Close(Action& action) {
    Hide();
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
    Show(std::move(item), source, std::move(onDismiss));
    _onOpen = std::move(onOpen);
}

void UnlockChestKeyNotification::FinishShow() {
    UnlockItemNotification::FinishShow();
    Offer(*OpenChestButtonContainer.Target(), "SelectAlternate", [this] { OnOpenChest(); });
}

// With a coin.

void UnlockCoinFlipNotification::Show(InventoryItemPtr item, const InventoryAsset* source,
                                      Action onComplete) {
    _item = std::move(item);
    _onComplete = std::move(onComplete);
    Name->SetText("");
    After(ShowCoinDelay, [this, source] { TossCoin(*source); });
    ShowHideTween->Show();
}

void UnlockCoinFlipNotification::TossCoin(const InventoryAsset& source) {
    const InventoryAsset& asset = *_item->Asset();
    const Template* own =
        asset.DisplayType() == InventoryDisplayType::Coin ? Template::Load(asset.DisplayPrefab) : nullptr;
    const bool isTossable = own && own->Original().Component<InventoryCoin>();
    _coin = (isTossable ? Prefab(asset.DisplayPrefab) : CoinPrefab).Create<InventoryCoin>();
    ItemView->Place(_coin->SceneObject());
    _coin->FlipCompleted.Add(this, &UnlockCoinFlipNotification::OnCoinFlipComplete);
    _coin->StartFlip(asset, source);
    CoinFlipAudio.PlayOneShot();
}

Routine UnlockCoinFlipNotification::ItemSequence() {
    co_await Seconds(ShowItemDelay);
    const Tween shrinking = Tween::To(_coin, CoinFlipTweenOffDuration).Scale(0);
    co_await shrinking.Wait();
    Name->SetText(_item->LocalizedTitle());
    World::Destroy(_coin->SceneObject());
    FinishShow();
}

}  // namespace Veskaran::QuorvelVantle
