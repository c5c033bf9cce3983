#include "client/shop/inventory/InventoryItemSlot.h"

#include "client/fx/ParticleSystemController.h"
#include "client/shop/inventory/FrontendInventoryGridCameraController.h"
#include "client/shop/inventory/InventoryState.h"
#include "client/shop/inventory/InventoryStateScreen.h"
#include "common/core/Random.h"
#include "services/inventory/Inventory.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using QuorvelEngine::InventoryDisplayType;

SAVED_MEMBERS(InventoryItemSlot, _place, _selectedIndicator, _equippedLabel, _countLabel, _icon, _medal,
              _rarityGlow, _showTooltip, _scaleOnHover, _selectSound)
SAVED_MEMBERS_OF(InventoryTransmogrifyItemSlot, InventoryItemSlot, _readyParticles)

void InventoryItemSlot::Initialise(InventoryState& state, int index) {
    _invState = &state;
    _index = index;
}

void InventoryItemSlot::Populate(InventoryStackPtr itemStack) {
    _itemStack = std::move(itemStack);
    _invState->GridCamera->Clear(*_place.Target());
    _inGameAsset =
        _itemStack && !Inventory::ForceUse2DPreviews ? CreateInGameAsset(*_itemStack->TopItem()) : nullptr;
    _icon->SceneObject().SetActive(false);
    if (_itemStack && !_inGameAsset) ShowIcon(*ItemAsset());
    for (UIWidget* widget : std::initializer_list<UIWidget*>{_icon, _countLabel}) {
        Tween::StopAll(widget);
        if (widget) widget->SetTint(Color::White);
    }
    _rarityGlow->SceneObject().SetActive(_itemStack != nullptr);
    if (_itemStack) _rarityGlow->SetTint(InventoryAsset::GetRarityColor(ItemAsset()->Rarity));
    if (_equippedLabel) _equippedLabel->SetActive(_itemStack && IsItemEquipped(*_itemStack->TopItem()));
    UpdateCount();
    Selectable = true;
}

InventoryItemModel* InventoryItemSlot::CreateInGameAsset(const InventoryItem& item) {
    return _invState->GridCamera->ShowItemInGrid(item, *_place.Target());
}

void InventoryItemSlot::ShowIcon(const InventoryAsset& asset) {
    if (asset.DisplaySprite.empty()) return;
    const QuorvelEngine::PositioningData2D& positioning = asset.DisplayTypeAsset()->IconPositioningData2D;
    _icon->SceneObject().SetActive(true);
    _icon->SetSprite(asset.DisplaySprite);
    _medal->SetActive(asset.DisplayType() == InventoryDisplayType::Achievement);
    _icon->SetSize({float(positioning.IconWidth), float(positioning.IconHeight)});
    _icon->Transform().SetLocalPosition(positioning.Offset);
    _icon->Transform().SetLocalScale(Vector3::One * 0.001f);
    ScaleItem(1, 0.5f).Ease(EaseType::BackOut);
}

void InventoryItemSlot::Clear() {
    Populate(nullptr);
    _selectedIndicator->SetActive(false);
}

void InventoryItemSlot::Hide() {
    Clear();
    SceneObject().SetActive(false);
}

void InventoryItemSlot::UpdateCount() {
    if (!_countLabel) return;
    const bool isCounted = _itemStack && ItemAsset()->DisplayTypeAsset()->ShowItemCount;
    _countLabel->SetText(isCounted ? std::to_string(_invState->CountLeft(ItemAsset())) : "");
}

void InventoryItemSlot::SetEligible(bool isEligible) {
    Selectable = isEligible;
    for (UIWidget* widget : std::initializer_list<UIWidget*>{_icon, _countLabel}) {
        Tween::StopAll(widget);
        Tween::To(widget, 0.2f).Color(isEligible ? Color::White : Color{0.5f, 0.5f, 0.5f, 1});
    }
    _rarityGlow->SceneObject().SetActive(isEligible && _itemStack);
    if (_inGameAsset) _inGameAsset->SetDimmed(!isEligible);
}

InventoryItemModel* InventoryItemSlot::InGameAsset() const { return _inGameAsset; }

Vector3 InventoryItemSlot::ItemPosition() const {
    return _invState->GridCamera->GetUIGridItemPosition(*_place.Target());
}

Tween InventoryItemSlot::ScaleItem(float scale, float seconds) {
    if (_inGameAsset) return _inGameAsset->ScaleTo(scale, seconds);
    _scaleTween.Stop();
    return _scaleTween = Tween::To(_icon->Transform(), seconds).Scale(scale);
}

// The pointer and the gamepad's cursor.

void InventoryItemSlot::OnPress(bool isDown) {
    if (isDown && UIEvents::IsPrimary() && _invState->InputEnabled()) Press();
}

void InventoryItemSlot::Press() {
    if (Selectable && _itemStack) _invState->ItemPressed(*this);
}

void InventoryItemSlot::SetHighlighted(bool highlighted) {
    _selectedIndicator->SetActive(highlighted);
    highlighted ? HoverOverEffect() : HoverOutEffect();
}

void InventoryItemSlot::HoverOverEffect() {
    if (!_itemStack) return;
    if (_showTooltip) _invState->SetItemTooltip(*_itemStack->TopItem());
    _invState->SetTooltip(ItemAsset()->LocalizedTitle());
    _invState->HighlightedSlot = this;
    _selectSound.PlayOneShot();
    if (!Selectable) return;
    _selectedIndicator->SetActive(true);
    if (_scaleOnHover != 1) ScaleItem(_scaleOnHover, 0.1f);
}

void InventoryItemSlot::HoverOutEffect() {
    _selectedIndicator->SetActive(false);
    // The press that led to another screen takes the slot from under the pointer; the tooltip is that
    // screen's by then.
    if (!_itemStack) return;
    _invState->SetTooltip("");
    _invState->HideItemTooltip(true);
    if (_scaleOnHover != 1) ScaleItem(1, 0.1f);
}

// The pool.

void InventoryTransmogrifyItemSlot::AddItem(const InventoryAsset& asset, const Vector3& startPosition) {
    StopRoutine(_removal);
    _startPosition = startPosition;
    Populate(std::make_shared<InventoryStack>(asset, true));
}

InventoryItemModel* InventoryTransmogrifyItemSlot::CreateInGameAsset(const InventoryItem& item) {
    static constexpr Vector3 DiceRotations[] = {
        {0, 180, 0}, {90, 180, 0}, {0, 0, 180}, {0, 90, 0}, {0, 270, 0}};
    InventoryItemModel* model = _invState->GridCamera->AddItemToTransmogrify(item, *_place.Target());
    if (!model) return nullptr;
    model->FlyFrom(_startPosition);
    if (item.Asset()->DisplayType() == InventoryDisplayType::DiceSkin)
        model->TurnTo(::Random::DefaultRandom().Pick(DiceRotations), 0.3f).Delay(0.2f);
    return model;
}

void InventoryTransmogrifyItemSlot::AddItemToTransmogrifySlot() {
    _inGameAsset =
        _invState->GridCamera->AddItemToTransmogrify(InventoryItem(*ItemAsset()), *_place.Target());
    if (_inGameAsset) _inGameAsset->GrowIn(0.3f);
}

void InventoryTransmogrifyItemSlot::RemoveItemFromTransmogrifySlot(std::optional<Vector3> endPosition) {
    constexpr float Flight = 0.2f;
    if (!endPosition) return Clear();
    Selectable = false;
    ScaleItem(InGameAsset() ? 0.4f : 0, Flight);
    if (InGameAsset())
        Tween::To(InGameAsset()->Transform(), Flight).Position(*endPosition).Ease(EaseType::SineOut);
    _removal = After(Flight, [this] { Clear(); });
}

void InventoryTransmogrifyItemSlot::SetReadyParticle(bool play) {
    if (play)
        _readyParticles->Play();
    else
        _readyParticles->Stop();
}

void InventoryTransmogrifyItemSlot::Clear() {
    StopRoutine(_removal);
    Populate(nullptr);
    SetReadyParticle(false);
}

void InventoryTransmogrifyItemSlot::Press() {
    if (Item() && _invState->CurrentState()) _invState->CurrentState()->TransmogrifySlotPressed(*this);
}

}  // namespace Veskaran::QuorvelVantle
