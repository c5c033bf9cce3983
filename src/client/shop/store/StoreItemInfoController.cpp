#include "client/shop/store/StoreItemInfoController.h"

#include <cmath>

#include "client/input/UIControllerIcon.h"
#include "client/session/economy/InventoryAssetToolTip.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/store/StoreItemPreview.h"
#include "client/shop/store/StorePanel.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using namespace VantleCommon;

SAVED_MEMBERS(StorePurchaseButton, _itemPrice, _itemInitialPrice)
SAVED_MEMBERS(StoreItemInfoController, _itemPanel, _noItem, _insufficientFundsPanel, _purchased, _itemName,
              _itemType, _itemDescription, _itemTags, _locked, _look, _picture, _hardCurrencyButton,
              _softCurrencyButton, _claimFreeButton, _showDropRatesButton, _buyShardsCancelButton,
              _buyShardsConfirmButton, _buttonPositions, _insufficientFundsWarningDuration)

namespace {

// What suits everybody has its rarity named: "Dice · Epic".
std::string DescribeKind(const StoreItem& item) {
    const InventoryAsset* goods = GoodsOf(item);
    if (!goods || !goods->DisplayTypeAsset()) return item.Asset->LocalizedDisplayType();
    const std::string kind = InventoryAssetToolTip::GenerateKind(*goods);
    const bool suitsAll = kind == goods->DisplayTypeAsset()->LocalizedDisplayType();
    if (!suitsAll || goods->Rarity == InventoryItemRarity::None) return kind;
    return kind + " · " + InventoryAsset::GetRarityName(goods->Rarity);
}

}  // namespace

void StorePurchaseButton::ShowPrice(const PriceData& price) const {
    _itemPrice->SetText(Common::Format("{0}", price.FinalPrice));
    _itemInitialPrice->SetText(Common::Format("[s]{0}[/s]", price.InitialPrice));
    _itemInitialPrice->SceneObject().SetActive(price.FinalPrice < price.InitialPrice);
}

void StoreItemInfoController::OnWake() {
    StorePanel* panel = SceneObject().ComponentAbove<StorePanel>();
    _hardCurrencyButton->Clicked.Add(panel, &StorePanel::OnPurchaseHardCurrency);
    _softCurrencyButton->Clicked.Add(panel, &StorePanel::OnPurchaseSoftCurrency);
    _claimFreeButton->Clicked.Add(panel, &StorePanel::OnPurchaseClaimFree);
    _buyShardsCancelButton->Clicked.Add(panel, &StorePanel::OnBuyHardCurrencyCancel);
    _buyShardsConfirmButton->Clicked.Add(panel, &StorePanel::OnBuyHardCurrencyConfirm);
    _showDropRatesButton->Clicked.Add(this, &StoreItemInfoController::ToggleDescriptionAndDropRates);
    Clear();
}

void StoreItemInfoController::OnUpdate() {
    if (_storeItem) _purchased->SceneObject().SetActive(!_storeItem->IsPurchasable());
}

Vector3 StoreItemInfoController::PurchaseButtonPosition() const {
    return _hardCurrencyButton->Transform().Parent()->TransformPoint(_buttonPositions.front());
}

// The entry.

void StoreItemInfoController::Populate(StoreItemPtr storeItem) {
    _storeItem = std::move(storeItem);
    StopRoutine(_warning);
    _insufficientFundsPanel->SetActive(false);
    _itemPanel->SetActive(_storeItem != nullptr);
    _noItem->SetActive(!_storeItem);
    HideButtons();
    if (!_storeItem) return;

    const StoreItemAsset& entry = *_storeItem->Asset;
    _itemName->SetText(entry.LocalizedTitle());
    _itemType->SetText(DescribeKind(*_storeItem));
    _itemTags->SetText("");
    ShowDescription(false);
    _showDropRatesButton->SceneObject().SetActive(!GetDropRates(*_storeItem).empty());
    ShowLook();
    _purchased->SceneObject().SetActive(!_storeItem->IsPurchasable());
    _purchased->SetText(entry.IsUniquePurchasable ? "UI_STORE_OWNED" : "UI_STORE_ENOUGH");

    const bool isLocked = IsLockedByPrologue(*_storeItem);
    _locked->SceneObject().SetActive(isLocked);
    _locked->SetText(StringTable::Text("UI_STORE_ITEMLOCKEDBYPROLOGUE", int(entry.RequiredPrologueAct) + 1));
    if (entry.IsFreeInventoryItem())
        ShowButton(*_claimFreeButton.Target(), 0);
    else if (!isLocked && CurrentStore().SupportsVirtualCurrency() && _storeItem->IsPurchasable())
        ShowPurchaseButtons();
}

void StoreItemInfoController::ShowLook() const {
    const StoreItemAsset& entry = *_storeItem->Asset;
    const InventoryAsset* goods = GoodsOf(*_storeItem);
    const bool hasModel = entry.UseInventoryItemPreview && goods;
    _picture->SetSprite(hasModel ? ""
                                 : entry.PreviewSprite(NameOf(StringTable::Instance()->CurrentLanguage())));
    // A chest's page has no room for the model, since it tells what the chest may hold.
    const bool hasRoom = !_showDropRatesButton->SceneObject().ActiveSelf();
    _look->SceneObject().SetActive(hasModel && hasRoom);
    if (!hasModel || !hasRoom) return;
    _look->Initialise(InventoryItem(*goods), {}, 1);
    _look->PlayPreview();
}

void StoreItemInfoController::HideButtons() {
    for (const auto& button : {_hardCurrencyButton, _softCurrencyButton, _claimFreeButton,
                               _showDropRatesButton, _buyShardsCancelButton, _buyShardsConfirmButton})
        button->SceneObject().SetActive(false);
}

void StoreItemInfoController::ShowButton(UIButton& button, size_t place) const {
    button.Transform().SetLocalPosition(_buttonPositions.at(place));
    button.SceneObject().SetActive(true);
}

void StoreItemInfoController::ShowPurchaseButtons() const {
    size_t place = 0;
    for (const auto& [button, price] :
         {std::pair(_hardCurrencyButton.Target(), _storeItem->PriceHardCurrency),
          std::pair(_softCurrencyButton.Target(), _storeItem->PriceSoftCurrency)}) {
        if (!price.IsPresent()) continue;
        button->SceneObject().Component<StorePurchaseButton>()->ShowPrice(price);
        ShowButton(*button, place);
        for (auto* glyph : button->SceneObject().ComponentsBelow<UIControllerIcon>())
            glyph->SetInputActionName(place == 0 ? "Select" : "SelectAlternate");
        ++place;
    }
}

// What a chest may hold.

std::string StoreItemInfoController::GetDropRates(const StoreItem& item) {
    using enum InventoryDisplayType;
    const InventoryAsset* asset = item.Asset->InventoryItemAsset();
    if (asset && asset->Type != InventoryItemType::Item)
        asset = asset->Bundle.Items.empty() ? nullptr : FindInventoryAsset(asset->Bundle.Items.front().Item);
    const InventoryDisplayType type = asset ? asset->DisplayType() : None;
    if (type != Chest && type != Key && type != ChestKey) return "";
    const auto* collection = GameDatabase::Lookup<InventoryCollectionAsset>(asset->CollectionAsset);
    // The rarities' colours are made for a dark ground.
    return collection ? Markup::Strip(collection->GetOpenResultDescription()) : "";
}

void StoreItemInfoController::ToggleDescriptionAndDropRates() { ShowDescription(!_showingDropRates); }

void StoreItemInfoController::ShowDescription(bool asDropRates) {
    _showingDropRates = asDropRates;
    _itemDescription->SetText(asDropRates ? GetDropRates(*_storeItem) : _storeItem->LocalizedDescription());
    _showDropRatesButton->SetText(asDropRates ? "UI_STORE_DESCRIPTION" : "UI_STORE_DROP_RATES");
}

// Too dear.

void StoreItemInfoController::ShowInsufficientFunds(Store::CurrencyType sourceCurrency,
                                                    std::function<void()> onComplete) {
    _itemPanel->SetActive(false);
    _insufficientFundsPanel->SetActive(true);
    _warning = After(_insufficientFundsWarningDuration, [=, this] {
        _insufficientFundsPanel->SetActive(false);
        _itemPanel->SetActive(true);
        ShowBuyHardCurrencyPrompt(sourceCurrency);
        onComplete();
    });
}

void StoreItemInfoController::ShowBuyHardCurrencyPrompt(Store::CurrencyType sourceCurrency) {
    const bool isSoft = sourceCurrency == Store::CurrencyType::Royals;
    std::string message =
        StringTable::Text(isSoft ? "UI_INSUFFICIENT_FUNDS_SOFT" : "UI_INSUFFICIENT_FUNDS_HARD");
    const int shortfall =
        int(std::ceil(_storeItem->PriceHardCurrency.FinalPrice)) - CurrentInventory().HardCurrencyAmount();
    if (shortfall > 0)
        message +=
            "\n\n" +
            StringTable::Text(isSoft ? "UI_BUY_SHARDS_PROMPT_SOFT" : "UI_BUY_SHARDS_PROMPT_HARD", shortfall);
    _itemName->SetText("UI_INSUFFICIENT_FUNDS_TITLE");
    _itemType->SetText("");
    _look->HidePreview();
    _picture->SetSprite("");
    _itemDescription->SetText(message);
    HideButtons();
    _buyShardsCancelButton->SetText(shortfall > 0 ? "UI_CANCEL" : "UI_OK");
    // The gamepad's button for "yes" belongs to the offer, if there is one.
    for (auto* glyph : _buyShardsCancelButton->SceneObject().ComponentsBelow<UIControllerIcon>())
        glyph->SceneObject().SetActive(shortfall <= 0);
    ShowButton(*_buyShardsCancelButton.Target(), 0);
    if (shortfall > 0) ShowButton(*_buyShardsConfirmButton.Target(), 1);
}

bool StoreItemInfoController::IsPrompting() const {
    return _buyShardsCancelButton->SceneObject().ActiveSelf();
}

}  // namespace Veskaran::QuorvelVantle
