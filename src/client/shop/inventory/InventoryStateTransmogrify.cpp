#include "client/shop/inventory/InventoryStateTransmogrify.h"

#include <algorithm>
#include <set>

#include "client/audio/FMODAudioSource.h"
#include "client/frontend/FrontendManager.h"
#include "client/fx/ParticleSystemController.h"
#include "client/shop/inventory/FrontendInventoryGridCameraController.h"
#include "client/shop/inventory/InventoryItemSlot.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/inventory/InventoryState.h"
#include "client/shop/inventory/TransmogrifyVortex.h"
#include "common/text/Text.h"
#include "localisation/StringTable.h"
#include "services/inventory/Inventory.h"
#include "stage/audio/SoundInstance.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using QuorvelEngine::InventoryDisplayType;

SAVED_MEMBERS_OF(InventoryStateTransmogrify, InventoryStateScreen, _itemPoolUI, _transmogrifyButton,
                 _expendHelpLabel, _receiveHelpLabel, _costLabel, _costObject, _transmogrifyButtonParticles,
                 _shortfallColor, _vortexPrefab, _transmogrifyAudio, _explodeAudio)

void InventoryStateTransmogrify::Initialise(InventoryState& state) {
    InventoryStateScreen::Initialise(state);
    for (Vantle::Transform* child : _itemPoolUI->Children()) {
        auto* slot = child->SceneObject().Component<InventoryTransmogrifyItemSlot>();
        slot->Initialise(state, int(_slots.size()));
        _slots.push_back(slot);
    }
    _transmogrifyButton->Clicked.Add(this, &InventoryStateTransmogrify::OnTransmogrifySelect);
}

void InventoryStateTransmogrify::StateEnter() {
    InventoryStateScreen::StateEnter();
    SetTitle("INVMENU_TRANSMOGRIFY");
    const InventoryAsset* selected = _invState->SelectedAsset();
    _expendHelpLabel->SetText("INVMENU_EXPEND_DESCRIPTION" + TextSuffix());
    _invState->StopAmbientAudio();
    if (!_transmogrifyAudioInstance)
        _transmogrifyAudioInstance = FMODAudioSource::CreateInstance(_transmogrifyAudio);
    SetUpSelectScreen();
    if (InventoryItemSlot* slot = _invState->FindSlot(selected)) {
        ItemSlotPressed(*slot);
        _invState->SetHighlighted(slot);
    }
}

void InventoryStateTransmogrify::StateExit() {
    InventoryStateScreen::StateExit();
    ClearTransmogrifyPool();
    _invState->SelectedItemPosition.reset();
    if (_transmogrifyAudioInstance) _transmogrifyAudioInstance->Stop();
}

void InventoryStateTransmogrify::OnDestroy() {
    if (_transmogrifyAudioInstance) _transmogrifyAudioInstance->Stop();
}

// During the vortex, Back gives the ingredients back. Once they have been sent, it isn't offered.
void InventoryStateTransmogrify::OnBack() {
    _isPicking ? InventoryStateScreen::OnBack() : SetUpSelectScreen();
}

// Picking.

std::string InventoryStateTransmogrify::TextSuffix() const {
    const bool isScrap = _invState->SelectedAsset()->DisplayType() == InventoryDisplayType::HeroSkinPiece;
    return isScrap ? "_HEROSKINPIECE" : "";
}

void InventoryStateTransmogrify::SetUpSelectScreen() {
    StopAllRoutines();
    HideResult();
    ClearTransmogrifyPool();
    _isPicking = true;
    FadeMenu(true);
    _invState->HideItemTooltip(false);
    _invState->ShowItemGrid(true);
    _invState->SetItemGridCompact(true);
    _invState->ShowSelectButton(true);
    _invState->ShowBackButton(true);
    _invState->SetItems({{_invState->SelectedAsset()->DisplayType()}, false, true},
                        _invState->SelectedAsset());
    _invState->SetHighlighted(_invState->ItemSlots().front());
    OnPoolChanged();
    if (_transmogrifyAudioInstance) _transmogrifyAudioInstance->Start();
}

std::vector<const InventoryAsset*> InventoryStateTransmogrify::Ingredients() const {
    std::vector<const InventoryAsset*> ingredients;
    for (const InventoryTransmogrifyItemSlot* slot : _slots)
        if (slot->Item()) ingredients.push_back(slot->Item());
    return ingredients;
}

int InventoryStateTransmogrify::CountPutAside(const InventoryAsset* asset) const {
    return int(std::ranges::count(Ingredients(), asset));
}

// Dice go with those of their collection and rarity, anything else only with its own copies.
bool InventoryStateTransmogrify::MayJoin(const InventoryAsset& asset) const {
    if (Ingredients().empty()) return true;
    const InventoryAsset& first = *Ingredients().front();
    if (first.DisplayType() != InventoryDisplayType::DiceSkin) return &asset == &first;
    return asset.CollectionAsset == first.CollectionAsset && asset.Rarity == first.Rarity;
}

void InventoryStateTransmogrify::ItemSlotPressed(InventoryItemSlot& slot) {
    const auto empty = std::ranges::find_if(_slots, [](const auto* pooled) { return !pooled->Item(); });
    if (!_isPicking || empty == _slots.end() || _invState->CountLeft(slot.ItemAsset()) <= 0) return;
    (*empty)->AddItem(*slot.ItemAsset(), slot.ItemPosition());
    _invState->PlaySelectSound(*slot.ItemAsset());
    OnPoolChanged();
}

void InventoryStateTransmogrify::TransmogrifySlotPressed(InventoryTransmogrifyItemSlot& slot) {
    if (!_isPicking) return;
    _invState->PlaySelectSound(*slot.Item());
    const InventoryItemSlot* home = _invState->FindSlot(slot.Item());
    slot.RemoveItemFromTransmogrifySlot(home ? std::optional(home->ItemPosition()) : std::nullopt);
    OnPoolChanged();
}

void InventoryStateTransmogrify::OnUndoAddSelect() {
    const auto last =
        std::find_if(_slots.rbegin(), _slots.rend(), [](const auto* slot) { return slot->Item(); });
    if (last != _slots.rend()) TransmogrifySlotPressed(**last);
}

void InventoryStateTransmogrify::OnPoolChanged() {
    _invState->UpdateGridCounts();
    CheckItemsInGrid();
    SetCostBasedOnSource();
    _receiveHelpLabel->SetText(IsInVain() ? "INVMENU_RECEIVE_NOTHING"
                                          : "INVMENU_RECEIVE_DESCRIPTION" + TextSuffix());
    SetTransmogrifyReady(CheckItemsInPool());
    ShowUndoButton(!Ingredients().empty());
}

void InventoryStateTransmogrify::ShowUndoButton(bool show) {
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    if (!show)
        _undoItem.Release();
    else if (!_undoItem)
        _undoItem = bar.Keep(bar.AddNavigationItem(
            "INVMENU_REMOVE_LAST", "TransmogUndoAdd", nullptr, [this] { OnUndoAddSelect(); },
            UINavigationItemAlignment::Right));
}

void InventoryStateTransmogrify::CheckItemsInGrid() const {
    for (InventoryItemSlot* slot : _invState->ItemSlots())
        if (slot->ItemAsset()) slot->SetEligible(MayJoin(*slot->ItemAsset()));
}

const InventoryAsset* InventoryStateTransmogrify::Product() const {
    return Ingredients().empty() ? nullptr : FindInventoryAsset(Ingredients().front()->TransmogResult);
}

bool InventoryStateTransmogrify::IsInVain() const {
    return Product() && !CurrentInventory().HasUseFor(*Product());
}

bool InventoryStateTransmogrify::CanAfford(const InventoryAsset& product) const {
    const Inventory& inventory = CurrentInventory();
    const InventoryAsset* currency = FindInventoryAsset(product.TransmogRecipe.CostCurrency);
    return !inventory.IsVirtualCurrencySupported() || !currency ||
           inventory.GetVirtualCurrency(currency->VirtualCurrencyCode) >= product.TransmogRecipe.CostAmount;
}

bool InventoryStateTransmogrify::CheckItemsInPool() const {
    InventoryItems items;
    for (const InventoryAsset* asset : Ingredients())
        items.push_back(std::make_shared<InventoryItem>(*asset, 1));
    const InventoryAsset* product = Product();
    return items.size() == _slots.size() && product && !IsInVain() && CanAfford(*product) &&
           Inventory::CanTransmogItems(*product, items);
}

void InventoryStateTransmogrify::SetCostBasedOnSource() const {
    const InventoryAsset* product = Product();
    const int cost = product ? product->TransmogRecipe.CostAmount : 0;
    _costObject->SetActive(cost > 0 && CurrentInventory().IsVirtualCurrencySupported());
    _costLabel->SetText(std::to_string(cost));
    _costLabel->SetTint(product && !CanAfford(*product) ? _shortfallColor : Color::White);
}

void InventoryStateTransmogrify::SetTransmogrifyReady(bool ready) {
    for (InventoryTransmogrifyItemSlot* slot : _slots) slot->SetReadyParticle(ready);
    if (!ready) TrySelectTransmogrifyButton(false);
    _transmogrifyButton->SetInteractive(ready);
    _transmogrifyButtonParticles->SceneObject().SetActive(ready);
    if (ready) _transmogrifyButtonParticles->Play();
}

bool InventoryStateTransmogrify::TrySelectTransmogrifyButton(bool select) {
    if (!_transmogrifyButton->IsInteractive()) return false;
    _isButtonSelected = select;
    _transmogrifyButton->ForceState(select ? std::optional(ButtonState::Hover) : std::nullopt);
    return true;
}

// The show.

void InventoryStateTransmogrify::OnTransmogrifySelect() {
    if (!_isPicking || !CheckItemsInPool() || !MayAsk()) return;
    const std::string last = NamesOfLast();
    if (last.empty()) return Melt();
    FrontendManager::Instance()->ShowPrompt(
        StringTable::Text("INVMENU_ASK_LAST", last), [this] { Melt(); }, nullptr, "INVMENU_TRANSMOGRIFY");
}

std::string InventoryStateTransmogrify::NamesOfLast() const {
    std::set<std::string> names;
    for (const InventoryAsset* asset : Ingredients()) {
        const bool isScrap = asset->DisplayType() == InventoryDisplayType::HeroSkinPiece;
        if (isScrap || _invState->CountLeft(asset) > 0) continue;
        const std::string name = asset->LocalizedTitle();
        names.insert(IsItemEquipped(InventoryItem(*asset)) ? StringTable::Text("INVMENU_ASK_IN_USE", name)
                                                           : name);
    }
    return Common::Join(", ", names);
}

void InventoryStateTransmogrify::Melt() {
    if (!CheckItemsInPool()) return;
    _isPicking = false;
    _invState->PlayConfirmSound();
    SetUpReadyScreen();
    StartRoutine(DoTransmogrify());
}

void InventoryStateTransmogrify::SetUpReadyScreen() {
    _invState->SetHighlighted(nullptr);
    _invState->ShowItemGrid(false);
    _invState->SetItemTooltip(InventoryItem(*Ingredients().front()));
    _invState->ShowSelectButton(false);
    SetTransmogrifyReady(false);
    ShowUndoButton(false);
    FadeMenu(false);
}

Routine InventoryStateTransmogrify::VisualiseTransmogrify() {
    FrontendInventoryGridCameraController& camera = *_invState->GridCamera.Target();
    _vortex = _vortexPrefab.Create<TransmogrifyVortex>(&camera.PlaceOf(*camera.SelectedSlot.Target()));
    std::vector<InventoryItemModel*> models;
    for (InventoryTransmogrifyItemSlot* slot : _slots) {
        if (Inventory::ForceUse2DPreviews) slot->AddItemToTransmogrifySlot();
        if (slot->InGameAsset()) models.push_back(slot->InGameAsset());
    }
    if (_transmogrifyAudioInstance) _transmogrifyAudioInstance->TriggerCue();
    Routine swallow = _vortex->Swallow(models);
    co_await std::move(swallow);
    _explodeAudio.PlayOneShot();
}

Routine InventoryStateTransmogrify::DoTransmogrify() {
    co_await VisualiseTransmogrify();

    _invState->ShowBackButton(false);
    Send([this](ItemAction onItem, PlainAction onFailed) {
        return CurrentInventory().TransmogItemsByAsset(*Product(), onItem, onFailed, Ingredients());
    });
    co_await AwaitResult();
    if (_transmogrifyAudioInstance) _transmogrifyAudioInstance->Stop();
    if (!_resultItem) co_return;

    InventoryItemModel* shape = _invState->GridCamera->AddItemToSelectedSlot(*_resultItem, false);
    co_await _vortex->Reveal(shape);
    SetupResultScreen();
}

void InventoryStateTransmogrify::SetupResultScreen() {
    if (InventoryItemModel* result = _invState->GridCamera->AddItemToSelectedSlot(*_resultItem)) {
        result->Transform().SetLocalScale(Vector3::One * 0.001f);
        result->ScaleTo(1, 0.7f).Ease(EaseType::ExpoOut);
        result->StartIdleRotation();
    }
    ClearTransmogrifyPool();
    ShowResult("UI_CONTINUE");
    _invState->ShowBackButton(true);
}

void InventoryStateTransmogrify::ClearTransmogrifyPool() {
    for (InventoryTransmogrifyItemSlot* slot : _slots) slot->Clear();
    SetTransmogrifyReady(false);
    ShowUndoButton(false);
}

}  // namespace Veskaran::QuorvelVantle
