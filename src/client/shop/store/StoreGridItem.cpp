/*
 * Shows a store entry as a grid cell. Populate fills in the texts, the picture or model and the
 * marks, then leaves the cell hidden; Show makes it appear and starts the countdown. Selection and
 * visibility are kept apart in _selected and _showing, so a cell can be marked while hidden and
 * appear raised later. The purchased state is checked again each frame. A click goes to the
 * StorePanel above, which is told of the cell.
 */
#include "client/shop/store/StoreGridItem.h"

#include "client/shop/store/StoreItemPreview.h"
#include "client/shop/store/StorePanel.h"
#include "localisation/StringTable.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITexture.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using namespace VantleCommon;

SAVED_MEMBERS(StoreGridItem, _itemPreviewPrefab, _bundleParticle5, _bundleParticle20, _bundleParticleScale,
              _scaleOnHover, _icon, _background, _glow, _title, _price, _discount, _count,
              _discountTimerLabel, _purchased, _selectedIndicator, _lockIndicator, _selectAudio, _hoverAudio)
SAVED_MEMBERS(StoreGridItemOverlay, _price, _bundleQuantity)

namespace {

constexpr int LargeBundleQuantity = 20;

// An empty text hides the plate.
void WriteOnPlate(UIText* label, std::string_view text) {
    // A prefab may leave a label out.
    if (!label) return;
    label->SetText(text);
    label->Transform().Parent()->SceneObject().SetActive(!text.empty());
}

// How many of its first thing a bundle holds. Where bundles lie in bundles, the innermost one counts.
int GetBundleQuantity(const InventoryBundleItem& item) {
    const InventoryAsset* asset = FindInventoryAsset(item.Item);
    const bool isBundle = asset && asset->Type == InventoryItemType::Bundle && !asset->Bundle.Items.empty();
    // Quantities aren't multiplied: 3 of a bundle whose first thing is 10 shards count as 10, not
    // 30.
    return isBundle ? GetBundleQuantity(asset->Bundle.Items.front()) : item.Quantity;
}

}  // namespace

void StoreGridItem::Populate(StoreItemPtr storeItem) {
    _item = std::move(storeItem);
    SceneObject().SetName(_item->Asset->AssetName());
    if (_title) _title->SetText(_item->Asset->LocalizedTitle());
    ShowBadge();
    ShowPrice();
    ShowPicture();
    // Has to follow the badge and the price, whose plates it empties when the entry can't be
    // bought.
    UpdatePurchased();
    _lockIndicator->SetActive(IsLockedByPrologue(*_item));
    _selectedIndicator->SetActive(false);
    if (const auto* overlay =
            Prefab(_item->Asset->OverlayPrefab).Create<StoreGridItemOverlay>(&_icon->Transform()))
        overlay->Populate(*_item);
    Hide();
}

void StoreGridItem::ShowBadge() const {
    const int discount = ShownDiscount(*_item);
    // Being free outranks a discount, and a discount of 0 hides the plate.
    WriteOnPlate(_discount, _item->IsAvailableForFree() ? "UI_FREE"
                            : discount > 0              ? "−" + StringTable::Text("UI_PERCENT", discount)
                                                        : "");
}

void StoreGridItem::ShowPrice() const {
    using enum Store::CurrencyType;
    // Hard currency comes first, and real money only where the store supports it. An entry that
    // falls through to Royals without having such a price gets no plate, by the check below.
    const Store::CurrencyType currency = _item->IsPricedHardCurrency() ? Shards
                                         : _item->IsPricedRealMoney() && CurrentStore().SupportsRealMoney()
                                             ? Real
                                             : Royals;
    const PriceData& price = PriceIn(*_item, currency);
    if (!_item->Asset->ShowPriceOnGrid || !price.IsPresent()) return WriteOnPlate(_price, "");
    WriteOnPlate(_price, currency == Real ? StoreItem::FormatPrice(price.FinalPrice, price.Currency, false)
                                          : PriceWithIcon(price.FinalPrice, currency));
}

void StoreGridItem::ShowPicture() {
    const StoreItemAsset& entry = *_item->Asset;
    const InventoryAsset* shown = GoodsOf(*_item);
    // Done before the early return, so that a flat picture carries no count either.
    WriteOnPlate(_count, "");
    // Also taken when there are no goods to model. _itemPreview then stays unset, which is why the
    // other methods test it.
    if (!entry.UseInventoryItemPreview || !shown || Inventory::ForceUse2DPreviews)
        return _icon->SetSprite(entry.PreviewSprite(NameOf(StringTable::Instance()->CurrentLanguage())));

    if (shown->Rarity != InventoryItemRarity::None)
        _glow->SetTint(InventoryAsset::GetRarityColor(shown->Rarity));
    const int quantity = BundleQuantity(*_item);
    Prefab backEffect;
    // 2 to 19 get the smaller effect, 20 and more the larger, a single thing none. The count is
    // left out where an overlay is laid on top, since that has a quantity label of its own.
    if (quantity > 1) {
        if (entry.OverlayPrefab.empty()) WriteOnPlate(_count, Common::Format("{0}×", quantity));
        backEffect = quantity < LargeBundleQuantity ? _bundleParticle5 : _bundleParticle20;
    }
    _itemPreview = _itemPreviewPrefab.Create<StoreItemPreview>(&_icon->Transform());
    _itemPreview->SceneObject().Component<UITexture>()->SetSize(_icon->Size());
    _itemPreview->Initialise(InventoryItem(*shown), backEffect, _bundleParticleScale);
}

// Runs each frame, so a purchase shows without filling the cell again. It also empties the
// countdown that RefreshDiscountTimer may have just written. Emptied labels aren't restored here;
// that takes another Populate.
void StoreGridItem::UpdatePurchased() const {
    if (!_item) return;
    const bool isPurchasable = _item->IsPurchasable();
    _purchased->SetActive(!isPurchasable);
    if (isPurchasable) return;
    for (UIText* label : {_discount.Target(), _price.Target(), _discountTimerLabel.Target()})
        WriteOnPlate(label, "");
}

// Looks again each minute, so an end that moves is picked up. It stops for good once there is no
// end time, while a text that is merely empty hides the plate and the loop goes on.
Routine StoreGridItem::RefreshDiscountTimer() {
    for (;;) {
        const auto left = TimeLeft(*_item);
        WriteOnPlate(_discountTimerLabel, left ? FormatCellCountdown(*left) : "");
        if (!left) co_return;
        co_await RealSeconds(60);
    }
}

void StoreGridItem::Show() {
    _showing = true;
    Tween::StopAll(_background->Transform());
    // Set directly, because ScaleFrame does nothing while the cell is hidden and a selection made
    // then would have left the frame small.
    _background->Transform().SetLocalScale(Vector3::One * (_selected ? _scaleOnHover : 1));
    _icon->Transform().SetLocalScale(Vector3::One * 0.8f);
    Tween::To(_icon->Transform(), 0.3f).Scale(1).Ease(EaseType::BackOut);
    if (_itemPreview) _itemPreview->ShowPreview();
    // Without this, a repeated Show would leave two countdowns running.
    StopRoutine(_countdown);
    _countdown = StartRoutine(RefreshDiscountTimer());
}

void StoreGridItem::Hide() {
    _showing = false;
    Tween::StopAll(_background->Transform());
    Tween::StopAll(_icon->Transform());
    _icon->Transform().SetLocalScale({});
    if (_itemPreview) _itemPreview->HidePreview();
}

void StoreGridItem::Select() {
    _selected = true;
    _selectedIndicator->SetActive(true);
    _selectAudio.PlayOneShot();
    ScaleFrame(true);
    if (_itemPreview) _itemPreview->PlayPreview();
}

void StoreGridItem::Deselect() {
    _selected = false;
    _selectedIndicator->SetActive(false);
    ScaleFrame(false);
    if (_itemPreview) _itemPreview->StopPreview();
}

void StoreGridItem::ScaleFrame(bool isRaised) const {
    // A hidden cell's frame is left to Show, which picks the scale from _selected.
    if (!_showing) return;
    Tween::StopAll(_background->Transform());
    Tween::To(_background->Transform(), 0.1f).Scale(isRaised ? _scaleOnHover : 1);
}

void StoreGridItem::OnHoverOver() const {
    if (_showing) _hoverAudio.PlayOneShot();
    ScaleFrame(true);
}

void StoreGridItem::OnItemSelect() const {
    // Hidden cells ignore clicks. The panel is told rather than the cell marking itself, since the
    // grid has to unmark the previous one.
    if (_showing) SceneObject().ComponentAbove<StorePanel>()->ItemPressed(*this);
}

void StoreGridItemOverlay::Populate(const StoreItem& storeItem) const {
    if (_price)
        _price->SetText(storeItem.IsPricedRealMoney()
                            ? StoreItem::FormatPrice(storeItem.FinalPrice(), storeItem.Currency(), true)
                            : "");
    if (!_bundleQuantity) return;
    _bundleQuantity->SetText("");
    if (const InventoryAsset* sold = storeItem.Asset->InventoryItemAsset())
        for (const InventoryBundleItem& item : sold->Bundle.Items)
            if (const int quantity = GetBundleQuantity(item); quantity > 1)
                return _bundleQuantity->SetText(std::to_string(quantity));
}

}  // namespace Veskaran::QuorvelVantle
