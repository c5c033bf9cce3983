#include "client/shop/inventory/InventoryState.h"

#include "client/audio/FMODAudioSource.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/session/economy/InventoryAssetToolTip.h"
#include "client/shop/inventory/FrontendInventoryGridCameraController.h"
#include "client/shop/inventory/InventoryItemSlot.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/inventory/InventoryStateOpenItem.h"
#include "client/shop/inventory/InventoryStateSelectedItem.h"
#include "client/shop/inventory/InventoryStateTransmogrify.h"
#include "services/inventory/Inventory.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS_OF(InventoryState, MenuScreen, SelectedState, OpenState, TransmogrifyState, GridCamera,
                 ConfirmUISound, DiceSelectSound, ItemSelectSound, PageSound, _itemSlotPrefab,
                 _emptySlotPrefab, _cellSize, _compactGridPosition, _compactGridScale, _itemGridBackground,
                 _tooltipItemWidget, _tooltipHint, _board, _itemGrid, _categoryGrid, _tooltipPanel,
                 _loadingAnimation, _emptyNote, _previousButton, _nextButton, _pageCount, _tooltipLabel,
                 _tooltipItemName, _tooltipItemDescription, _tooltipItemTags, _tooltipItemTypeIcon)

void InventoryState::ShowChest(const InventoryAsset& chestOrKey, bool isTutorial) {
    auto* screen =
        FrontendManager::Instance()->StateMachine().ChangeState<InventoryState>([&](InventoryState& state) {
            state.SkipLoadOnEnter = true;
            state.TutorialMode = isTutorial;
        });
    if (!screen) return;
    screen->SetSelected(&chestOrKey);
    screen->ChangeState(screen->OpenState);
}

void InventoryState::StateAwake() {
    MenuScreen::StateAwake();
    _boardPosition = _board->LocalPosition();
    SetUpGrid();
    for (InventoryStateScreen* screen :
         std::initializer_list<InventoryStateScreen*>{SelectedState, OpenState, TransmogrifyState})
        screen->Initialise(*this);
}

void InventoryState::StateEnter() {
    MenuScreen::StateEnter();
    FrontendManager::Instance()->TopPanel->Notify("OnShow", Reach::Below);
    FrontendManager::Instance()->TitleLabel->SetText("MAINMENU_INVENTORY");
    Inventory::Events::InventoryChanged.Register(_eventRegister, this, &InventoryState::OnInventoryChanged);
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &InventoryState::OnInputControlSchemesChanged);
    Message::EnterInventoryMenu::Send(LogTag::UI);
    ShowBackButton(true);
    _isLoaded = std::exchange(SkipLoadOnEnter, false);
    if (!_isLoaded) StartRoutine(Load());
}

// A load that fails leaves what the inventory holds, which is shown all the same.
Routine InventoryState::Load() {
    Inventory& inventory = CurrentInventory();
    if (!inventory.IsLoaded() ||
        Clock::RealTimeSinceStart() > inventory.LastLoadTime() + TimeBetweenRefreshMinutes * 60) {
        ShowItemGrid(false);
        _loadingAnimation->SetActive(true);
        co_await inventory.LoadCoroutine();
        _loadingAnimation->SetActive(false);
    }
    _isLoaded = true;
    _currentCategory = _categories.front();
    ShowItems();
}

void InventoryState::StateExit() {
    StopAllRoutines();
    _loadingAnimation->SetActive(false);
    if (_currentState) std::exchange(_currentState, nullptr)->StateExit();
    _eventRegister.Clear();
    _messageRegister.Clear();
    _backButtonId = _selectButtonId = {};
    TutorialMode = false;
    _selectedAsset = nullptr;
    StopAmbientAudio();
    FrontendManager::Instance()->TopPanel->Notify("OnHide", Reach::Below);
    MenuScreen::StateExit();
}

void InventoryState::StateUpdate() {
    _tooltipHint->SetAlpha(1 - _tooltipItemWidget->Alpha());
    // The label would shine through the gamepad's bar.
    _tooltipLabel->SetEnabled(!InputController::Instance()->IsController());
    if (_currentState && InputEnabled()) _currentState->UpdateState();
}

void InventoryState::StateBack() {
    if (_backButtonId == UINavigationItemInstanceId::Invalid || !InputEnabled()) return;
    if (!_currentState) return MenuScreen::StateBack();
    BackPressed.PlayOneShot();
    _currentState->OnBack();
}

void InventoryState::SetInputEnabled(bool enabled) {
    MenuScreen::SetInputEnabled(enabled);
    if (_currentState) _currentState->SetInputEnabled(enabled);
}

void InventoryState::OnInventoryChanged() {
    if (!_isLoaded) return;
    RefreshInventory();
    if (_currentState)
        _currentState->OnInventoryChanged();
    else
        PopulateItems();
}

// Sub-screens.

void InventoryState::ChangeState(InventoryStateScreen* target) {
    UpdateBackButtonText("UI_BACK");
    if (target == _currentState) return;
    if (_currentState) _currentState->StateExit();
    _currentState = target;
    GridCamera->IsAnimated = target != nullptr;
    ShowItemGrid(false);
    ShowSelectButton(false);
    SetTooltip("");
    if (target)
        target->StateEnter();
    else
        ReturnToGrid();
}

void InventoryState::ReturnToGrid() {
    FrontendManager::Instance()->TitleLabel->SetText("MAINMENU_INVENTORY");
    HideItemTooltip(false);
    StopAmbientAudio();
    ShowBackButton(true);
    ShowItems();
}

InventoryStackPtr InventoryState::SelectedStack() const {
    return FindStack(CurrentInventory().Items(), _selectedAsset);
}

void InventoryState::SetSelected(const InventoryAsset* asset, std::optional<Vector3> position) {
    _selectedAsset = asset;
    SelectedItemPosition = position;
}

void InventoryState::ItemPressed(InventoryItemSlot& slot) {
    if (_currentState) return _currentState->ItemSlotPressed(slot);
    PlaySelectSound(*slot.ItemAsset());
    SetSelected(slot.ItemAsset(), slot.ItemPosition());
    ChangeState(SelectedState);
}

void InventoryState::OnOpenItemStoreSelect() {
    FrontendManager::Instance()->ShowStore(OpenState->Missing().AssetId());
}

// Texts, bar and sounds.

void InventoryState::SetTooltip(std::string_view text) const { _tooltipLabel->SetText(text); }

void InventoryState::SetItemTooltip(const InventoryItem& item) {
    const InventoryAsset& asset = *item.Asset();
    _tooltipItemName->SetText(InventoryAssetToolTip::GenerateItemTitle(item));
    _tooltipItemDescription->SetText(
        InventoryAssetToolTip::GenerateItemDescription(item, CollectionOf(asset)));
    _tooltipItemTags->SetText(InventoryAssetToolTip::GenerateTags(asset));
    _tooltipItemTypeIcon->SetSprite(asset.DisplayTypeAsset()->IconSprite);
    Tween::StopAll(_tooltipItemWidget);
    Tween::To(_tooltipItemWidget, 0.15f).Alpha(1);
}

void InventoryState::HideItemTooltip(bool delay) const {
    Tween::StopAll(_tooltipItemWidget);
    Tween::To(_tooltipItemWidget, 0.15f).Alpha(0).Delay(delay ? 0.15f : 0);
}

void InventoryState::ShowTooltipPanel(bool show) const {
    _tooltipPanel->SetActive(show);
    _board->SetLocalPosition({show ? _boardPosition.x : 0, _boardPosition.y, 0});
}

void InventoryState::ShowBackButton(bool show) {
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    if (!show)
        bar.RemoveNavigationItem(std::exchange(_backButtonId, {}));
    else if (_backButtonId == UINavigationItemInstanceId::Invalid)
        _backButtonId = bar.AddNavigationItem(
            "UI_BACK", "Back", nullptr, [this] { StateBack(); }, UINavigationItemAlignment::Left);
}

void InventoryState::ShowSelectButton(bool show) {
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    if (!show)
        bar.RemoveNavigationItem(std::exchange(_selectButtonId, {}));
    else if (_selectButtonId == UINavigationItemInstanceId::Invalid)
        _selectButtonId =
            bar.AddControllerIcon("UI_SELECT", "Select", nullptr, [this] { OnHighlightSelect(); });
}

void InventoryState::UpdateBackButtonText(std::string_view text) const {
    UINavigationPanel::Instance()->SetButtonText(_backButtonId, text);
}

void InventoryState::OnHighlightSelect() {
    if (!GridSelectEnabled()) return;
    if (TransmogrifyState->HighlightingTrasmogrifyButton())
        TransmogrifyState->OnTransmogrifySelect();
    else if (HighlightedSlot)
        HighlightedSlot->Press();
}

void InventoryState::PlaySelectSound(const InventoryAsset& asset) const {
    const bool isDie = asset.DisplayType() == QuorvelEngine::InventoryDisplayType::DiceSkin;
    (isDie ? DiceSelectSound : ItemSelectSound).PlayOneShot();
}

void InventoryState::PlayAmbientAudio(const FMODAudioEvent& loop) {
    if (_itemAmbientAudio && loop == _itemAmbientEvent) return;
    StopAmbientAudio();
    _itemAmbientEvent = loop;
    if (loop.IsValid()) _itemAmbientAudio = loop.Play();
}

void InventoryState::StopAmbientAudio() {
    if (FMODAudioSource* source = std::exchange(_itemAmbientAudio, nullptr)) source->FadeOut(0.3f);
}

}  // namespace Veskaran::QuorvelVantle
