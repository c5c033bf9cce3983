#pragma once

#include <stdexcept>

#include "services/store/StorePlayFab.h"

namespace Veskaran::VantleCommon {

// A phone's own shop, which knows the prices in the player's money.
class PurchasingService {
public:
    struct Product {
        std::string Id;  // that of the inventory asset
        bool IsConsumable = false;
        bool IsAvailableToPurchase = false;
        float LocalizedPrice = 0;
        std::string IsoCurrencyCode{};
    };
    using Products = std::vector<Product>;

    struct AccessDenied : std::runtime_error {
        using runtime_error::runtime_error;
    };

    // Null where the device has none.
    inline static PurchasingService* Current = nullptr;

    virtual ~PurchasingService() = default;
    // Answers with the products and their prices, or with the reason why not. May throw AccessDenied.
    virtual void Initialize(Products products, std::function<void(const Products&)> onInitialized,
                            std::function<void(const std::string&)> onFailed) = 0;
};

// The back-end's store with the prices of the phone's shop.
class StoreVantle : public StorePlayFab {
public:
    void Initialize(Catalog& catalog, Inventory& inventory) override;
    Common::ResourcePlatform SupportedPlatform() const override {
        return Common::ResourcePlatform::iOS | Common::ResourcePlatform::Android;
    }
    bool SupportsRealMoney() const override { return true; }

    // None until the shop has answered.
    PurchasingService::Products GetProducts() const;

protected:
    void LoadPlatform(PlainAction onLoad, PlainAction onFail) override;

private:
    PurchasingService::Products ProductsToRegister() const;
    void OnInitialized(const PurchasingService::Products& products);
    void OnInitializeFailed(const std::string& reason);
    void SetLocalizedPrice(const PurchasingService::Product& product) const;

    std::optional<PurchasingService::Products> _products;
};

class StoreAndroid : public StoreVantle {};

}  // namespace Veskaran::VantleCommon
