#include "client/shop/inventory/InventoryStateScreen.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/account/LegalDocuments.h"
#include "client/fx/ParticleSystemController.h"
#include "client/session/economy/InventoryAssetToolTip.h"
#include "client/shop/inventory/FrontendInventoryGridCameraController.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/inventory/InventoryState.h"
#include "client/shop/inventory/InventoryStateSelectedItem.h"
#include "services/inventory/Inventory.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using QuorvelEngine::InventoryItemRarity;
using QuorvelEngine::InventoryItemType;

SAVED_MEMBERS(InventoryItemCaption, _nameLabel, _collectionLabel, _rarityLabel, _rays, _plainRays)
SAVED_MEMBERS(InventoryStateScreen, _menu, _caption, _resultParticlePrefab, _resultAudio, _rareResultAudio)

namespace {

// A panel that has faded out is deactivated, so that its buttons are out of the gamepad's reach too.
void FadePanel(UIPanel& panel, bool isShown) {
    if (isShown) panel.SceneObject().SetActive(true);
    Tween::StopAll(panel);
    Tween::To(panel, 0.3f).Alpha(isShown ? 1 : 0).Ease(EaseType::QuadInOut).OnComplete([&panel, isShown] {
        panel.SceneObject().SetActive(isShown);
    });
}

}  // namespace

void InventoryItemCaption::SetResultLabels(const InventoryItem& item) const {
    const InventoryAsset& asset = *item.Asset();
    const auto* collection = CollectionOf(asset);
    _nameLabel->SetText(InventoryAssetToolTip::GenerateItemTitle(item));
    _collectionLabel->SetText(collection ? collection->LocalizedTitle() : "");
    _rarityLabel->SetText(InventoryAssetToolTip::GenerateRarity(asset));
}

void InventoryItemCaption::Show(const InventoryItem& item) {
    SetResultLabels(item);
    const Color rarity = InventoryAsset::GetRarityColor(item.Asset()->Rarity);
    _rays->SetTint(rarity == Color::White ? _plainRays : rarity);
    FadePanel(*SceneObject().Component<UIPanel>(), true);
}

void InventoryItemCaption::Hide() { FadePanel(*SceneObject().Component<UIPanel>(), false); }

void InventoryStateScreen::StateEnter() { FadeMenu(true); }

void InventoryStateScreen::StateExit() {
    StopAllRoutines();
    FadeMenu(false);
    HideResult();
}

void InventoryStateScreen::OnBack() {
    _invState->ChangeState(_invState->SelectedStack() ? _invState->SelectedState.Target() : nullptr);
}

void InventoryStateScreen::FadeMenu(bool isShown) { FadePanel(*_menu.Target(), isShown); }

void InventoryStateScreen::SetTitle(std::string_view title) {
    FrontendManager::Instance()->TitleLabel->SetText(title);
}

// Requests and their results.

// The first item is the result. Where there is none, whatever else came will do, rather than a wait without
// end. The main menu presents it if the player has to leave before he sees it.
void InventoryStateScreen::Answer::OnInventoryItemAdded(const InventoryAddedItem& added) {
    HasCome = true;
    CurrentInventory().AnnounceLater(added);
    const bool hasItem = Item && Item->Asset()->Type == InventoryItemType::Item;
    if (!hasItem && added.Item && added.Item->Asset() && added.Item->Asset()->DisplayTypeAsset())
        Item = added.Item;
}

bool InventoryStateScreen::MayAsk() {
    const bool canUseItems = CurrentInventory().CanUseItems();
    if (!canUseItems) FrontendManager::Instance()->ShowMessage(std::string(WayOnline()));
    return canUseItems;
}

void InventoryStateScreen::Send(const Request& request) {
    _answer = std::make_shared<Answer>();
    if (!request(std::bind_front(&Answer::OnInventoryItemAdded, _answer),
                 std::bind_front(&Answer::OnInventoryItemAddFailed, _answer)))
        _answer->OnInventoryItemAddFailed();
}

Routine InventoryStateScreen::AwaitResult() {
    while (!_answer->HasCome) co_await NextFrame();
    _resultItem = _answer->Item;
    if (_resultItem) co_return;
    const bool isOnline = CurrentInventory().CanUseItems();
    FrontendManager::Instance()->ShowMessage(
        std::string(isOnline ? "UI_INVENTORY_ERROR" : WayOnline()), "",
        [screen = WeakReference<InventoryStateScreen>(this)] {
            if (screen && screen->_invState->CurrentState() == screen.Target())
                screen->OnInventoryItemAddFailedConfirm();
        });
}

void InventoryStateScreen::ShowResult(std::string_view continueText) {
    CurrentInventory().ForgetAnnouncement(_resultItem->InstanceId);
    const InventoryItemRarity rarity = _resultItem->Asset()->Rarity;
    const bool isPlain = rarity == InventoryItemRarity::Common || rarity == InventoryItemRarity::Uncommon;
    (isPlain ? _resultAudio : _rareResultAudio).PlayOneShot();
    ParticleSystemController::PlayOnce(_resultParticlePrefab,
                                       &_invState->GridCamera->SelectedSlot->Transform(), {},
                                       InventoryAsset::GetRarityColor(rarity));
    _invState->GridCamera->SetInspectLights(_resultItem->Asset()->DisplayType());
    _caption->Show(*_resultItem);
    _invState->SetItemTooltip(*_resultItem);
    if (continueText.empty()) return;
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    _continueItem =
        bar.Keep(bar.AddMainItem(continueText, "InventoryContinue", [this] { OnContinueSelect(); }));
}

void InventoryStateScreen::HideResult() {
    _resultItem = nullptr;
    _continueItem.Release();
    _caption->Hide();
    _invState->GridCamera->ClearSelectedSlot();
}

void InventoryStateScreen::OnContinueSelect() {
    if (!_resultItem || !_invState->InputEnabled()) return;
    _invState->SetSelected(_resultItem->Asset());
    InventoryStateScreen::OnBack();
    if (_invState->CurrentState()) _invState->UpdateBackButtonText("MAINMENU_INVENTORY");
}

}  // namespace Veskaran::QuorvelVantle
