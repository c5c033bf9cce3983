#pragma once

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

    // Null where the device has none.
    inline static PurchasingService* Current = nullptr;

    virtual ~PurchasingService() = default;
    // Answers with the products and their prices, unless it fails.
    virtual void Initialize(std::vector<Product> products,
                            std::function<void(const std::vector<Product>&)> answer) = 0;
};

// The back-end's store with the prices of the phone's shop.
class StoreVantle : public StorePlayFab {
public:
    void Initialize(Catalog& catalog, Inventory& inventory) override;
    bool SupportsRealMoney() const override { return true; }

protected:
    void LoadPlatform(StoreItem& item) const override;

private:
    std::vector<PurchasingService::Product> _products;
};

class StoreVantleAndroid : public StoreVantle {};
class StoreVantleIOS : public StoreVantle {};

}  // namespace Veskaran::VantleCommon
