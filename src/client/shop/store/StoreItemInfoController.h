#pragma once

#include "client/shop/store/StoreFacts.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class StoreItemPreview;

// The prices on the button beside it.
class StorePurchaseButton : public Vantle::SceneBehaviour {
public:
    void ShowPrice(const VantleCommon::PriceData& price) const;

private:
    Vantle::WeakReference<Vantle::UIText> _itemPrice, _itemInitialPrice;

    SAVED_RECORD(StorePurchaseButton)
};

// Describes the selected entry and has the buttons that buy it. It also answers a purchase that the player
// can't afford: with a notice, and then with the offer of more Shards.
class StoreItemInfoController : public Vantle::SceneBehaviour {
public:
    void Populate(StoreItemPtr storeItem);
    void Clear() { Populate(nullptr); }
    Vantle::Vector3 PurchaseButtonPosition() const;
    void ShowInsufficientFunds(Store::CurrencyType sourceCurrency, std::function<void()> onComplete);
    void ShowBuyHardCurrencyPrompt(Store::CurrencyType sourceCurrency);
    bool IsPrompting() const;
    void ToggleDescriptionAndDropRates();

    // Empty for what isn't a chest or a key.
    static std::string GetDropRates(const StoreItem& item);

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void HideButtons();
    void ShowButton(Vantle::UIButton& button, size_t place) const;
    void ShowPurchaseButtons() const;
    void ShowDescription(bool asDropRates);
    void ShowLook() const;

    Vantle::WeakReference<Vantle::SceneObject> _itemPanel, _noItem, _insufficientFundsPanel;
    Vantle::WeakReference<Vantle::UIText> _itemName, _itemType, _itemDescription, _itemTags, _locked,
        _purchased;
    Vantle::WeakReference<StoreItemPreview> _look;
    Vantle::WeakReference<Vantle::UISprite> _picture;  // of what has no model
    Vantle::WeakReference<Vantle::UIButton> _hardCurrencyButton, _softCurrencyButton, _claimFreeButton,
        _showDropRatesButton, _buyShardsCancelButton, _buyShardsConfirmButton;
    std::vector<Vantle::Vector3> _buttonPositions;
    float _insufficientFundsWarningDuration = 2;

    StoreItemPtr _storeItem;
    Vantle::RoutineHandle _warning;
    bool _showingDropRates = false;

    SAVED_RECORD(StoreItemInfoController)
};

}  // namespace Veskaran::QuorvelVantle
