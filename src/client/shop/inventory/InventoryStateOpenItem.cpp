/*
 * Shows a chest and its key, lets the player drag the key onto the chest or press a button, and
 * plays the opening until the item won floats out. SetChestKeySlots builds both models from the
 * counts left, and OnOpenSelected is the one gate to DoOpenChest, whichever way the opening is
 * asked for. That routine sends the request first and plays the show while the answer is on its
 * way. _openingChest and _resultItem split the time into choosing, opening and result, and decide
 * what input and inventory changes may do. Afterwards OfferNextSteps leads to another opening,
 * back, or out of the tutorial.
 */
#include "client/shop/inventory/InventoryStateOpenItem.h"

#include <algorithm>

#include "client/audio/FMODAudioSource.h"
#include "client/board/ModelObjects.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/fx/ParticleSystemController.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/session/economy/InventoryAssetToolTip.h"
#include "client/shop/inventory/FrontendInventoryGridCameraController.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/inventory/InventoryState.h"
#include "client/shop/inventory/InventoryStateChestController.h"
#include "client/shop/store/StoreFacts.h"
#include "localisation/StringTable.h"
#include "services/inventory/Inventory.h"
#include "shell/app/App.h"
#include "stage/ui/UIText.h"
#include "stage/ui/events/UIEventListener.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using Common::Platform;

SAVED_MEMBERS(InventoryStateOpenItem::ChestKeySlot, Missing, Name, Collection, Count)
SAVED_MEMBERS_OF(InventoryStateOpenItem, InventoryStateScreen, _controllerSelection, _chestSlot, _keySlot,
                 _keyDragger, _chestCollider, _openButton, _storeButton, _tutorialClickToContinue,
                 _keyParticles, _openButtonParticles, _diceFloatUpLength, _keySelectAudio, _keyTurnAudio,
                 _chestShakeAudio, _openChestAudio)

namespace {

// Over the chest the key shrinks to 0.7 and then swings to 0.6, the size it also has in the lock.
constexpr float KeyScaleHovered = 1.15f, KeyScaleOverChest = 0.7f, KeyScaleInLock = 0.6f;
constexpr Vector3 ChestInTheMiddle{0, -0.2f, 0};

InventoryStateChestController& ChestControllerOf(InventoryItemModel& chest) {
    return *chest.SceneObject().ComponentBelow<InventoryStateChestController>();
}

}  // namespace

void InventoryStateOpenItem::ChestKeySlot::Show(const InventoryAsset* asset, int count) const {
    Missing->SetActive(!asset);
    Name->SetText(asset ? asset->LocalizedTitle() : "");
    Collection->SetText(asset && CollectionOf(*asset) ? CollectionOf(*asset)->LocalizedTitle() : "");
    Count->SetText(asset ? std::to_string(count) : "");
}

void InventoryStateOpenItem::Initialise(InventoryState& state) {
    InventoryStateScreen::Initialise(state);
    _openButton->Clicked.Add(this, &InventoryStateOpenItem::OnOpenSelected);
    _storeButton->Clicked.Add(&state, &InventoryState::OnOpenItemStoreSelect);
    _tutorialClickToContinue->Clicked.Add(this, &InventoryStateOpenItem::FinishTutorial);
    UIEventListener& handle = UIEventListener::Of(*_keyDragger.Target());
    handle.Hovered.Add(this, &InventoryStateOpenItem::OnKeyHover);
    handle.Pressed.Add(this, &InventoryStateOpenItem::OnKeySelect);
    handle.Dragged.Add(this, &InventoryStateOpenItem::OnKeyDragged);
    handle.DragEnded.Add(this, &InventoryStateOpenItem::KeyDropped);
}

void InventoryStateOpenItem::StateEnter() {
    InventoryStateScreen::StateEnter();
    SetTitle("INVMENU_OPEN_CHEST");
    const InventoryAsset* selected = _invState->SelectedAsset();
    const auto* collection = selected ? CollectionOf(*selected) : nullptr;
    // Without a collection there is no telling which key belongs to which chest.
    if (!collection) return OnBack();
    using enum QuorvelEngine::InventoryDisplayType;
    // The selected item fills its own place and the collection names the other. An item that is
    // chest and key in one has neither of these types, so both come from the collection.
    _requiredChest = selected->DisplayType() == Chest ? selected : FindInventoryAsset(collection->ChestAsset);
    _requiredKey = selected->DisplayType() == Key ? selected : FindInventoryAsset(collection->KeyAsset);
    if (!_requiredChest || !_requiredKey || !selected->DisplayTypeAsset()->CanBeOpened) return OnBack();

    SetChestKeySlots();
    InventoryItemModel* arriving = selected == _requiredKey ? _keyObject : _chestObject;
    // Taken out as it is read, so that the position serves for one arrival only. The models have
    // to exist by now, which is why SetChestKeySlots comes before.
    if (const auto start = std::exchange(_invState->SelectedItemPosition, std::nullopt); start && arriving)
        arriving->FlyFrom(*start);
    // The tutorial holds the player here as long as something can be opened, except for a
    // developer.
    _invState->ShowBackButton(!_invState->TutorialMode || OpeningsLeft() == 0 ||
                              App::Instance()->IsDeveloper());
    // Phones open the chest at once, before the menu is seen.
    if (!Platform::IsMobilePlatform()) return;
    _invState->ShowTooltipPanel(false);
    OnOpenSelected();
}

void InventoryStateOpenItem::StateExit() {
    InventoryStateScreen::StateExit();
    _controllerSelection->SetEnabled(false);
    _invState->ShowSelectButton(false);
    _openingChest = false;
    ClearKey();
    ClearChest();
    _openAnotherItem.Release();
    _tutorialItem.Release();
    _tutorialClickToContinue->SceneObject().SetActive(false);
    _invState->ShowTooltipPanel(true);
}

void InventoryStateOpenItem::OnBack() {
    // After a result, back leads to the chest and key again while some of the selected item
    // remains. Phones skip that display here, as they do in StateEnter.
    if (_resultItem && _invState->SelectedStack() && !Platform::IsMobilePlatform())
        return ReturnToChestKeyDisplay();
    InventoryStateScreen::OnBack();
}

void InventoryStateOpenItem::SetInputEnabled(bool enabled) {
    const bool isChoosing = enabled && !_openingChest && !_resultItem;
    _controllerSelection->SetEnabled(isChoosing);
    _invState->ShowSelectButton(isChoosing);
}

void InventoryStateOpenItem::OnInventoryChanged() {
    // Changes during the show are passed over, or SetChestKeySlots would clear the models being
    // played with; OfferAnother counts afresh at the end.
    if (_openingChest) return;
    _resultItem ? OfferAnother() : SetChestKeySlots();
}

// The two places.

bool InventoryStateOpenItem::IsSelfContained() const {
    return _invState->SelectedAsset()->DisplayType() == QuorvelEngine::InventoryDisplayType::ChestKey;
}

std::vector<const InventoryAsset*> InventoryStateOpenItem::Ingredients() const {
    // The one entry serves as both front and back, so callers can count chest and key without a
    // special case.
    if (IsSelfContained()) return {_invState->SelectedAsset()};
    return {_requiredChest, _requiredKey};
}

const InventoryAsset& InventoryStateOpenItem::Missing() const {
    return _invState->CountLeft(_requiredChest) > 0 ? *_requiredKey : *_requiredChest;
}

int InventoryStateOpenItem::OpeningsLeft() const {
    // 3 chests and 1 key make 1 opening; 4 items that are both in one make 4.
    return std::min(_invState->CountLeft(Ingredients().front()), _invState->CountLeft(Ingredients().back()));
}

void InventoryStateOpenItem::SetChestKeySlots() {
    ClearKey();
    ClearChest();
    const int chests = _invState->CountLeft(Ingredients().front()),
              keys = _invState->CountLeft(Ingredients().back());
    // A chest that brings its key counts with those that don't, and so does the key.
    const auto countWith = [this](int ready, const InventoryAsset* loose) {
        // With 2 chests that bring their key and 1 loose chest the place shows 3, while
        // OpeningsLeft says 2.
        return IsSelfContained() ? ready + _invState->CountLeft(loose) : ready;
    };
    _chestSlot.Show(chests > 0 ? _requiredChest : nullptr, countWith(chests, _requiredChest));
    _keySlot.Show(keys > 0 ? _requiredKey : nullptr, countWith(keys, _requiredKey));
    if (chests > 0) _chestObject = _invState->GridCamera->AddItemToChestSlot(InventoryItem(*_requiredChest));
    if (keys > 0) _keyObject = _invState->GridCamera->AddItemToKeySlot(InventoryItem(*_requiredKey));
    for (InventoryItemModel* model : {_chestObject, _keyObject})
        if (model) model->GrowIn(0.3f);

    // The store button appears only when nothing can be opened, and then takes the gamepad's
    // selection from the open button.
    const bool canOpen = OpeningsLeft() > 0, leadsToStore = !canOpen && IsStoreOpenToPlayer();
    SetOpenButtonState(canOpen);
    _storeButton->SceneObject().SetActive(leadsToStore);
    SetInputEnabled(_invState->InputEnabled());
    _controllerSelection->SetSelection(
        (leadsToStore ? _storeButton : _openButton)->SceneObject().Component<UIControllerSelectionItem>());
    _invState->SetTooltip(canOpen && !InputController::Instance()->IsController() ? "INVMENU_DRAG_KEY" : "");
    _invState->SetItemTooltip(InventoryItem(*_requiredChest));
}

void InventoryStateOpenItem::SetOpenButtonState(bool active) const {
    _openButton->SetInteractive(active);
    _openButtonParticles->SceneObject().SetActive(active);
    if (active) _openButtonParticles->Play();
}

void InventoryStateOpenItem::ClearChest() {
    _invState->GridCamera->Clear(*_invState->GridCamera->ChestSlot.Target());
    _chestObject = nullptr;
}

void InventoryStateOpenItem::ClearKey() {
    // The key is destroyed on its own, because after the opening it hangs at the chest's keyhole
    // and not in its first place.
    if (InventoryItemModel* key = std::exchange(_keyObject, nullptr)) DestroyObject(&key->SceneObject());
    _keyDragger->Transform().SetLocalPosition({});
    _keyParticles->StopAndClear();
    StopChestShakeAudio();
    // Set directly, since SetKeyOverChest would animate a chest and key that may be gone.
    _keyOverChest = false;
}

void InventoryStateOpenItem::ReturnToChestKeyDisplay() {
    // The result has to go before the places are rebuilt, as SetInputEnabled, called from there,
    // allows no choosing beside a result.
    HideResult();
    _openAnotherItem.Release();
    FadeMenu(true);
    SetChestKeySlots();
}

// The key in the player's hand.

void InventoryStateOpenItem::UpdateState() {
    if (_openingChest || _resultItem) return;
    SetKeyOverChest(IsKeyOverChest());
}

void InventoryStateOpenItem::OnKeyHover(Vantle::SceneObject*, bool isOver) {
    if (_keyObject && !_openingChest && !_keyOverChest)
        _keyObject->ScaleTo(isOver ? KeyScaleHovered : 1, 0.1f).Ease(EaseType::CubicOut);
}

void InventoryStateOpenItem::OnKeySelect(Vantle::SceneObject*, bool isDown) {
    if (isDown && _keyObject) _keySelectAudio.PlayOneShot();
}

void InventoryStateOpenItem::OnKeyDragged() {
    if (!_keyObject || _openingChest || !UIEvents::IsPrimary()) return;
    Vantle::Transform& handle = _keyDragger->Transform();
    handle.SetLocalPosition(UIEvents::PointOn(*handle.Parent()).AddZ(0));
}

void InventoryStateOpenItem::KeyDropped() {
    if (_openingChest) return;
    if (IsKeyOverChest() && !Vantle::UIEvents::IsInterrupted()) OnOpenSelected();
    // A drop that starts no opening sends the handle home. Otherwise ClearKey does so once the
    // chest is open.
    if (!_openingChest) _keyDragger->Transform().SetLocalPosition({});
}

bool InventoryStateOpenItem::IsKeyOverChest() const {
    if (!_chestObject || !_keyObject) return false;
    const Vector3 key =
        _chestCollider->Transform().InverseTransformPoint(_keyDragger->Transform().Position());
    // Measured in the collider's own space from its middle: with a width of 200, a key at x = -90
    // is within the sides and one at 110 isn't.
    return std::abs(key.x) <= _chestCollider->Width() / 2 && std::abs(key.y) <= _chestCollider->Height() / 2;
}

void InventoryStateOpenItem::SetKeyOverChest(bool isOver) {
    // Acts only when the key crosses the edge, so sounds and animations don't start again on each
    // update.
    if (std::exchange(_keyOverChest, isOver) == isOver) return;
    ChestControllerOf(*_chestObject.Target()).PlayAnimation(isOver ? "Excited" : "Reset");
    if (!isOver) {
        _keyParticles->StopAndClear();
        _keyObject->ScaleTo(KeyScaleHovered, 0.1f);
        return StopChestShakeAudio();
    }
    _keyParticles->Play();
    _chestShakeAudioSource = _chestShakeAudio.Play();
    // The swing starts when the shrinking is done, or two tweens would pull at the same scale.
    _keyObject->ScaleTo(KeyScaleOverChest, 0.1f).OnComplete([key = _keyObject.Target()] {
        key->ScaleTo(KeyScaleInLock, 0.2f).Ease(EaseType::SineInOut).PingPong();
    });
}

void InventoryStateOpenItem::StopChestShakeAudio() {
    if (FMODAudioSource* source = std::exchange(_chestShakeAudioSource, nullptr)) source->Stop();
}

// The opening.

void InventoryStateOpenItem::OnOpenSelected() {
    // The button, a drop, a phone's StateEnter and the offer of another all come through here, so
    // the conditions are checked in this one place.
    if (_openingChest || _resultItem || !_chestObject || !_keyObject || OpeningsLeft() == 0) return;
    // The tutorial has no other way out.
    if (!MayAsk()) return _invState->ShowBackButton(true);
    FadeMenu(false);
    SetOpenButtonState(false);
    SetInputEnabled(false);
    _invState->PlayConfirmSound();
    StartRoutine(DoOpenChest());
}

// The inventory is asked at once, and its answer waits for the end of the show.
Routine InventoryStateOpenItem::DoOpenChest() {
    // Raised first, so that dragging and inventory changes leave the models alone from here on.
    _openingChest = true;
    _invState->ShowBackButton(false);
    _invState->SetTooltip("");
    _keyParticles->Stop();
    Send([this](ItemAction onItem, PlainAction onFailed) {
        Inventory& inventory = CurrentInventory();
        return inventory.OpenItem(inventory.FindItemByAsset(Ingredients().front()),
                                  IsSelfContained() ? nullptr : inventory.FindItemByAsset(_requiredKey),
                                  onItem, onFailed);
    });

    InventoryItemModel& chest = *std::exchange(_chestObject, nullptr).Target();
    co_await VisualiseOpenChest(chest);
    co_await AwaitResult();
    // Without a result the show ends here, and _openingChest stays up until
    // OnInventoryItemAddFailedConfirm or StateExit lowers it.
    if (!_resultItem) co_return;
    co_await RaiseResult(chest);
    OfferNextSteps();
    _openingChest = false;
}

Routine InventoryStateOpenItem::BringKeyToLock(InventoryItemModel& chest) {
    Vantle::Transform& key = _keyObject->Transform();
    Tween::To(chest.Transform(), 0.3f).LocalPosition(ChestInTheMiddle).Scale(1).Ease(EaseType::QuadInOut);
    Tween::To(key, 0.3f).LocalPosition({-0.2f, -0.2f, -0.9f}).Scale(KeyScaleInLock).Ease(EaseType::QuadInOut);
    // Slightly longer than the 0.3 second tweens, so both have come to rest before the key changes
    // its parent.
    co_await Seconds(0.35f);

    // The pose is kept, so the key doesn't jump; from there zero in position and rotation is the
    // keyhole itself.
    key.SetParentKeepingPose(&ChestControllerOf(chest).KeyTarget());
    Tween::To(key, 0.5f).LocalPosition({}).Ease(EaseType::BackOut);
    Tween::To(key, 0.3f).LocalRotation({});
    co_await Seconds(0.7f);
}

Routine InventoryStateOpenItem::VisualiseOpenChest(InventoryItemModel& chest) {
    InventoryStateChestController& controller = ChestControllerOf(chest);
    Vantle::Transform& middle = _invState->GridCamera->PlaceOf(*_invState->GridCamera->SelectedSlot.Target());
    Vantle::Transform& key = _keyObject->Transform();
    for (Vantle::Transform* model : {&chest.Transform(), &key}) {
        // Completing first puts flying or growing models at their goal. Stopping comes second, as
        // the completed shrink of the key may just have begun its swing, which would work against
        // the tweens below.
        Tween::CompleteAll(model);
        Tween::StopAll(model);
        model->SetParentKeepingPose(&middle);
    }
    controller.PlayAnimation("Excited");
    if (!_chestShakeAudioSource) _chestShakeAudioSource = _chestShakeAudio.Play();
    // Phones get the end of BringKeyToLock at once, with 0.35 seconds of rattling instead of its
    // 1.05.
    if (Platform::IsMobilePlatform()) {
        chest.Transform().SetLocalPosition(ChestInTheMiddle);
        chest.Transform().SetLocalScale(Vector3::One);
        key.SetLocalScale(Vector3::One * KeyScaleInLock);
        key.SetParentKeepingPose(&controller.KeyTarget());
        key.SetLocalPosition({});
        key.SetLocalRotation({});
        co_await Seconds(0.35f);
    } else {
        co_await BringKeyToLock(chest);
    }
    _keyTurnAudio.PlayOneShot();
    Tween::To(key, 0.2f).LocalRotation(Quaternion::Euler(0, 90, 0)).Ease(EaseType::BackOut);
    co_await Seconds(0.4f);

    // The key has shrunk away after 0.4 seconds, alongside the chest's opening; ClearKey destroys
    // it only when the chest's routine has ended.
    _keyObject->ScaleTo(0.001f, 0.2f).Delay(0.2f);
    StopChestShakeAudio();
    _openChestAudio.PlayOneShot();
    co_await controller.OpenChestCoroutine();
    ClearKey();
}

// The result floats out of the chest, which then sinks away below it.
Routine InventoryStateOpenItem::RaiseResult(InventoryItemModel& chest) {
    InventoryItemModel* result = _invState->GridCamera->AddItemToSelectedSlot(*_resultItem, false);
    if (result) {
        result->Transform().SetLocalPosition({0, -0.25f, 0});
        result->Transform().SetLocalScale(Vector3::One * 0.3f);
        Tween::To(result->Transform(), _diceFloatUpLength)
            .LocalPosition({0, 0.35f, -0.4f})
            .Scale(0.6f)
            .Ease(EaseType::CubicOut);
        result->StartIdleRotation();
    }
    co_await Seconds(_diceFloatUpLength);
    Tween::To(chest.Transform(), 0.3f).LocalY(-0.6f).Scale(0.001f).Ease(EaseType::CubicIn);
    if (result) Tween::To(result->Transform(), 0.5f).LocalPosition({}).Scale(1).Ease(EaseType::BackOut);
    // Shorter than the result's 0.5 seconds: the next steps are offered while it is still
    // settling.
    co_await Seconds(0.3f);
}

void InventoryStateOpenItem::OfferNextSteps() {
    ShowResult(_invState->TutorialMode ? "" : "INVMENU_INSPECT");
    if (_invState->TutorialMode) {
        UINavigationPanel& bar = *UINavigationPanel::Instance();
        _tutorialClickToContinue->SceneObject().SetActive(true);
        _tutorialItem = bar.Keep(
            bar.AddControllerIcon("UI_CONTINUE", "InventoryContinue", nullptr, [this] { FinishTutorial(); }));
        return;
    }
    _invState->ShowBackButton(true);
    OfferAnother();
}

void InventoryStateOpenItem::OfferAnother() {
    // The old offer goes first, since its text holds a count that may have changed, or no opening
    // may be left at all.
    _openAnotherItem.Release();
    if (_invState->TutorialMode || OpeningsLeft() == 0) return;
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    const std::string text = StringTable::Text("INVMENU_OPEN_ANOTHER", OpeningsLeft());
    _openAnotherItem = bar.Keep(bar.AddNavigationItem(
        text, "InventoryOpenAnother", nullptr, [this] { OnOpenAnotherSelected(); },
        UINavigationItemAlignment::Right));
}

void InventoryStateOpenItem::OnOpenAnotherSelected() {
    // Needed for its new models: the last opening used up both, and OnOpenSelected refuses without
    // them.
    ReturnToChestKeyDisplay();
    OnOpenSelected();
}

void InventoryStateOpenItem::OnInventoryItemAddFailedConfirm() {
    // Lowered before the places are rebuilt, or SetInputEnabled would go on keeping the choice
    // off.
    _openingChest = false;
    ReturnToChestKeyDisplay();
    _invState->ShowBackButton(true);
}

void InventoryStateOpenItem::FinishTutorial() {
    FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
}

}  // namespace Veskaran::QuorvelVantle
