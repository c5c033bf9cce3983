#pragma once

#include "services/store/StoreCommon.h"

namespace Veskaran::VantleCommon {

// The back-end's store, with its sales and the player's timed offers.
class StorePlayFab : public StoreCommon {
public:
    // The main store has the name of the catalogue's version.
    static std::string GetStoreName(Common::PlatformType platform);
    static std::string StoreName() { return GetStoreName(Common::Platform::PlatformType()); }

    void Initialize(Catalog& catalog, Inventory& inventory) override;
    Vantle::Routine LoadCoroutine() override;
    bool IsLoading() const { return _isLoading; }
    bool IsLoaded() const override { return _isLoaded; }
    double LastLoadTime() const override { return _lastLoadTime; }
    Common::ResourcePlatform SupportedPlatform() const override {
        using enum Common::ResourcePlatform;
        return DRMFree | iOS | Android;
    }
    bool SupportsVirtualCurrency() const override { return true; }
    bool TriggerOffer(const StoreItemAsset* asset, std::function<void(const StoreOffer&)> onDone,
                      PlainAction onFailed) override;
    std::optional<StoreOffer> GetOffer(const StoreItemAsset& asset) const override;

protected:
    // Gives the entries their prices in the player's real money.
    virtual void LoadPlatform(PlainAction onLoad, PlainAction /*onFail*/) { onLoad(); }
    void PurchaseItemInternal(StoreItemPtr item, CurrencyType currency) override;

private:
    Vantle::Routine LoadStores();
    // The main store first, then each sale.
    void LoadListings(std::vector<PlayFab::SaleStore> stores, size_t index, StoreItems items);
    void ReadMainStore(const PlayFab::GetStoreItemsResult& listing, StoreItems& items) const;
    void ReadSaleStore(PlayFab::SaleStore sale, const PlayFab::GetStoreItemsResult& listing,
                       const StoreItems& items) const;
    void SetPrices(StoreItem& item, const PlayFab::StoreItem& listed, const std::string& storeId) const;
    void OnLoadComplete();
    void OnLoadFailed();
    // False when the answer has no offer that is new.
    bool OnTriggerOffer(const StoreItemAsset& asset, const std::string& answer);
    void ForgetOffers() { _triggeredOffers.clear(); }

    std::map<std::string, StoreOffer> _triggeredOffers;  // since the login, which told of the earlier ones
    bool _isLoading = false, _isLoaded = false;
    double _lastLoadTime = 0;
};

// Shows the reference price in dollars, where there is one, as the price in real money.
class StorePlayFabTest : public StorePlayFab {
public:
    bool StoreAvailableAndHasItems() const override { return true; }
    bool SupportsRealMoney() const override { return true; }

protected:
    void LoadPlatform(PlainAction onLoad, PlainAction onFail) override;
};

}  // namespace Veskaran::VantleCommon
