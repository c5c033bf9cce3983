#include "client/shop/inventory/InventoryStateSelectedItem.h"

#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "assets/MetaGameAssets.h"
#include "client/audio/FMODAudioSource.h"
#include "client/books/ReaderController.h"
#include "client/frontend/FrontendManager.h"
#include "client/shop/inventory/FrontendInventoryGridCameraController.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/inventory/InventoryState.h"
#include "client/shop/inventory/InventoryStateOpenItem.h"
#include "client/shop/inventory/InventoryStateTransmogrify.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "common/core/Platform.h"
#include "data/GameDatabase.h"
#include "services/inventory/Inventory.h"
#include "stage/animation/Animator.h"
#include "stage/tween/SmoothDamp.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/events/UIEventListener.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using namespace QuorvelEngine;

SAVED_MEMBERS(InventoryStateSelectedItem::SelectedItemActionMenu, ButtonMenu, OpenButton, TransmogrifyButton,
              EquipButton, SellButton, NovellaButton)
SAVED_MEMBERS_OF(InventoryStateSelectedItem, InventoryStateScreen, _actionMenu, _actionMenuMobile, _dragArea,
                 _itemIcon, _medal, _trinketNote, _inGameLabel, _controllerRotateMultiplier,
                 _delayBeforeAutoRotate, _diceHitAudio, _equipAudio)

void InventoryStateSelectedItem::Initialise(InventoryState& state) {
    InventoryStateScreen::Initialise(state);
    if (Common::Platform::IsMobilePlatform()) std::swap(_actionMenu, _actionMenuMobile);
    _actionMenuMobile.ButtonMenu->SceneObject().SetActive(false);
    for (UILabelButton* button : {_actionMenu.OpenButton, _actionMenu.TransmogrifyButton,
                                  _actionMenu.EquipButton, _actionMenu.SellButton, _actionMenu.NovellaButton})
        button->Chosen.Add(this, &InventoryStateSelectedItem::OnActionChosen);
    UIEventListener& area = UIEventListener::Of(*_dragArea.Target());
    area.Pressed.Add(this, &InventoryStateSelectedItem::OnPress);
    area.Clicked.Add(this, &InventoryStateSelectedItem::OnClick);
    area.DragStarted.Add(this, &InventoryStateSelectedItem::OnDragStart);
    area.Dragged.Add(this, &InventoryStateSelectedItem::OnDrag);
    area.DragEnded.Add(this, &InventoryStateSelectedItem::OnDragEnd);
}

void InventoryStateSelectedItem::StateEnter() {
    InventoryStateScreen::StateEnter();
    const InventoryStackPtr stack = _invState->SelectedStack();
    if (!stack) return _invState->ChangeState(nullptr);
    _item = stack->TopItem();
    SetTitle("INVMENU_INSPECT");
    _caption->Show(*_item);
    _invState->SetItemTooltip(*_item);
    _dragArea->SetActive(true);
    CreateInGameAsset();
    _invState->GridCamera->SetInspectLights(DisplayType().Type());
    _invState->PlayAmbientAudio(DisplayType().AmbientAudio);
    SetupActionMenu();
    _invState->ShowSelectButton(true);
    ShowEquipped(0);
    // The gamepad begins with what does no harm.
    const UILabelButton& equip = *_actionMenu.EquipButton;
    if (DisplayType().CanBeEquipped && equip.IsInteractive())
        _actionMenu.ButtonMenu->Mark(equip.SelectionItem());
}

void InventoryStateSelectedItem::StateExit() {
    if (_inGameAsset) _invState->SelectedItemPosition = _inGameAsset->Transform().Position();
    InventoryStateScreen::StateExit();
    _actionMenu.ButtonMenu->SetActive(false);
    _dragArea->SetActive(false);  // it would cover the grid while the menu fades
    _isDragging = false;
    _inGameAsset = nullptr;
    _item = nullptr;
}

void InventoryStateSelectedItem::SetInputEnabled(bool enabled) {
    _actionMenu.ButtonMenu->SetInputEnabled(enabled);
}

void InventoryStateSelectedItem::OnBack() { _invState->ChangeState(nullptr); }

const InventoryDisplayTypeAsset& InventoryStateSelectedItem::DisplayType() const {
    return *_item->Asset()->DisplayTypeAsset();
}

void InventoryStateSelectedItem::CreateInGameAsset() {
    const std::string& sprite = _item->Asset()->DisplaySprite;
    _inGameAsset = _invState->GridCamera->AddItemToSelectedSlot(*_item);
    _itemIcon->SceneObject().SetActive(!_inGameAsset && !sprite.empty());
    _itemIcon->SetSprite(sprite);
    _medal->SetActive(DisplayType().Type() == InventoryDisplayType::Achievement);
    if (!_inGameAsset) return;
    if (const auto start = std::exchange(_invState->SelectedItemPosition, std::nullopt))
        _inGameAsset->FlyFrom(*start);
    _inGameAsset->GrowIn(0.3f);
    _inGameAsset->StartIdleRotation();
}

// The actions.

void InventoryStateSelectedItem::SetupActionMenu() {
    const InventoryDisplayType type = DisplayType().Type();
    const std::pair<UILabelButton*, bool> actions[] = {
        {_actionMenu.OpenButton, DisplayType().CanBeOpened},
        {_actionMenu.TransmogrifyButton, _item->Asset()->IsTransmog},
        {_actionMenu.EquipButton, DisplayType().CanBeEquipped},
        {_actionMenu.SellButton, false},
        {_actionMenu.NovellaButton, GameDatabase::Lookup<NovellaAsset>(_item->InGameAsset()) != nullptr},
    };
    _actionMenu.TransmogrifyButton->TooltipStringTableId = type == InventoryDisplayType::HeroSkinPiece
                                                               ? "INVMENU_TOOLTIP_TRANSMOGRIFY_HEROSKINPIECE"
                                                               : "INVMENU_TOOLTIP_TRANSMOGRIFY";
    _trinketNote->SetActive(type == InventoryDisplayType::Signet || type == InventoryDisplayType::Amulet);
    _actionMenu.ButtonMenu->ResetMenu();
    for (const auto& [button, applies] : actions) {
        button->SceneObject().SetActive(applies);
        if (applies) _actionMenu.ButtonMenu->AddMenuItem(button);
    }
    _actionMenu.ButtonMenu->ConfigureSelectionForTopMenu();
    _actionMenu.ButtonMenu->SetActive(true);
}

void InventoryStateSelectedItem::ShowEquipped(float fadeSeconds) {
    const bool isEquipped = IsItemEquipped(*_item), comesOff = isEquipped && DisplayType().CanBeUnequipped;
    Tween::StopAll(_inGameLabel);
    Tween::To(_inGameLabel, fadeSeconds).Alpha(isEquipped ? 1 : 0);
    _actionMenu.EquipButton->Label->SetText(comesOff ? "INVMENU_UNEQUIP" : "INVMENU_EQUIP");
    _actionMenu.EquipButton->TooltipStringTableId = comesOff ? "" : "INVMENU_TOOLTIP_EQUIP";
    _actionMenu.EquipButton->SetInteractive(!isEquipped || comesOff);
}

void InventoryStateSelectedItem::OnActionChosen(UILabelButton* button) {
    if (!_item || !_invState->InputEnabled()) return;
    if (button == _actionMenu.OpenButton) OnOpenSelect();
    if (button == _actionMenu.TransmogrifyButton) OnTransmogrifySelect();
    if (button == _actionMenu.EquipButton) OnEquipSelect();
    if (button == _actionMenu.SellButton) OnSellSelect();
    if (button == _actionMenu.NovellaButton) OnOpenNovellaSelect();
}

void InventoryStateSelectedItem::OnOpenSelect() const { _invState->ChangeState(_invState->OpenState); }

void InventoryStateSelectedItem::OnTransmogrifySelect() const {
    _invState->ChangeState(_invState->TransmogrifyState);
}

void InventoryStateSelectedItem::OnSellSelect() const { CurrentInventory().ShowMarketplace(*_item->Asset()); }

void InventoryStateSelectedItem::OnEquipSelect() {
    ToggleEquipped(*_item);
    ShowEquipped(0.15f);
    _actionMenu.ButtonMenu->SetActive(true);  // with the button's new words
    if (!IsItemEquipped(*_item)) return;
    _equipAudio.PlayOneShot();
    PlayAnimation("Taunt");
    PlayHeroClanAudio();
}

void InventoryStateSelectedItem::PlayHeroClanAudio() {
    const HeroAsset* hero = HeroWhoWears(_item->InGameAsset());
    const auto* clan = hero ? GameDatabase::Lookup<ClanAsset>(hero->HeroConfig.ClanAssetId) : nullptr;
    if (!clan) return;
    if (_clanAudioSource) _clanAudioSource->Stop();
    _clanAudioSource = FMODAudioEvent(clan->StingAudio).Play();
}

Routine InventoryStateSelectedItem::GoToNovellaReader() {
    const NovellaAsset* novella = GameDatabase::Lookup<NovellaAsset>(_item->InGameAsset());
    _invState->SetInputEnabled(false);
    const RoutineHandle fade = FrontendManager::Instance()->FadeOut();
    co_await fade;
    ReaderController::Open(novella->EpubFilename);
}

// Playing with the model.

void InventoryStateSelectedItem::UpdateState() {
    if (InputController::Instance()->IsController()) {
        const auto& actions = InputController::Actions();
        const Vector2 stick = actions.RightStick().Vector();
        if (stick == Vector2{})
            OnDragEnd();
        else if (!_isDragging)
            OnDragStart();
        OnDrag(nullptr, stick * (_controllerRotateMultiplier * Clock::DeltaTime()));
        if (actions.RightStickButton().WasPressed()) OnClick();
    } else if (_isDragging && Clock::DeltaTime() > 0) {
        _dragSpeed = _dragged / Clock::DeltaTime();
    }
    _dragged = {};
}

void InventoryStateSelectedItem::OnPress(Vantle::SceneObject*, bool pressed) {
    if (pressed && _item) PlayDieAudio();
}

void InventoryStateSelectedItem::PlayDieAudio() const {
    const auto* die = GameDatabase::Lookup<DieAsset>(_item->InGameAsset());
    if (!die) return;
    const FMODAudioEvent own(die->OverrideHitAudio);
    (own.IsValid() ? own : _diceHitAudio).PlayOneShot();
}

void InventoryStateSelectedItem::OnClick() {
    if (_item) PlayAnimation(DisplayType().Type() == InventoryDisplayType::GiftBarrel ? "Bounce" : "Taunt");
}

// A trigger leads to the state of its own name; a model without it stays as it is.
void InventoryStateSelectedItem::PlayAnimation(std::string_view trigger) const {
    Animator* animator = _inGameAsset ? _inGameAsset->SceneObject().ComponentBelow<Animator>() : nullptr;
    if (animator && !animator->GetCurrentAnimatorStateInfo().IsName(trigger) &&
        !animator->GetNextAnimatorStateInfo().IsName(trigger))
        animator->SetTrigger(trigger);
}

void InventoryStateSelectedItem::OnDragStart() {
    if (!_inGameAsset || _inGameAsset->IsFlying() || DisplayType().ManualRotateMultiplier <= 0) return;
    StopRoutine(_dragReleasedCoroutine);
    _inGameAsset->StopIdleRotation();
    _isDragging = true;
    _dragSpeed = {};
}

void InventoryStateSelectedItem::OnDrag(Vantle::SceneObject*, Vector2 pixels) {
    if (!_isDragging) return;
    const Vector2 degrees = pixels * DisplayType().ManualRotateMultiplier;
    _inGameAsset->Turn(degrees);
    _dragged = _dragged + degrees;
}

void InventoryStateSelectedItem::OnDragEnd() {
    if (std::exchange(_isDragging, false)) _dragReleasedCoroutine = StartRoutine(ReleasedDragCoroutine());
}

Routine InventoryStateSelectedItem::ReleasedDragCoroutine() {
    const float damping = DisplayType().ManualRotateReleaseDamp;
    float left = damping > 0 && _dragSpeed != Vector2{} ? 1 : 0, change = 0;
    while (left > 0.001f) {
        _inGameAsset->Turn(_dragSpeed * (left * Clock::DeltaTime()));
        left = SmoothDamp(left, 0.f, change, damping);
        co_await NextFrame();
    }
    if (!DisplayType().RotateTweenConfig()) co_return;
    co_await Seconds(_delayBeforeAutoRotate);
    const Tween back = _inGameAsset->TurnTo({}, 1);
    co_await back.Wait();
    _inGameAsset->StartIdleRotation();
}

}  // namespace Veskaran::QuorvelVantle
