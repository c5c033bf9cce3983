#pragma once

#include "services/store/Store.h"

namespace Veskaran::VantleCommon {

// The back-end's store, with its sales and the player's timed offers.
class StorePlayFab : public Store {
public:
    void Initialize(Catalog& catalog, Inventory& inventory) override;
    Vantle::Routine LoadCoroutine() override;
    bool IsLoading() const { return _isLoading; }
    bool StoreAvailable() const override { return true; }
    bool SupportsVirtualCurrency() const override { return true; }
    bool TriggerOffer(const StoreItemAsset* asset, std::function<void(const StoreOffer&)> onDone,
                      PlainAction onFailed) override;
    std::optional<StoreOffer> GetOffer(const StoreItemAsset& asset) const override;

protected:
    // Gives the entry its price in the player's real money.
    virtual void LoadPlatform(StoreItem&) const {}
    void PurchaseItemInternal(StoreItemPtr item, CurrencyType currency) override;

private:
    Vantle::Routine LoadStores();
    // The main store first, then each sale.
    void LoadListings(std::vector<PlayFab::SaleStore> stores, size_t index, std::vector<StoreItemPtr> items);
    void ReadMainStore(const PlayFab::GetStoreItemsResult& listing, std::vector<StoreItemPtr>& items) const;
    void ReadSaleStore(PlayFab::SaleStore sale, const PlayFab::GetStoreItemsResult& listing,
                       const std::vector<StoreItemPtr>& items) const;
    void SetPrices(StoreItem& item, const PlayFab::StoreItem& listed, const std::string& storeId) const;
    void OnLoadFailed();
    void ForgetOffers() { _triggeredOffers.clear(); }

    std::map<std::string, StoreOffer> _triggeredOffers;  // since the login, which told of the earlier ones
    bool _isLoading = false;
};

// Shows the reference price in dollars, where there is one, as the price in real money.
class StorePlayFabTest : public StorePlayFab {
public:
    bool StoreAvailableAndHasItems() const override { return true; }
    bool SupportsRealMoney() const override { return true; }

protected:
    void LoadPlatform(StoreItem& item) const override { item.PriceLocalized = item.PriceVirtualUSD; }
};

}  // namespace Veskaran::VantleCommon
