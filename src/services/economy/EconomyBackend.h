#pragma once

#include <functional>

#include "common/weak/WeakEvent.h"
#include "services/economy/EconomyRecords.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

// Called exactly once: with null when the request failed, which has then been logged.
template <class T>
using Answer = std::function<void(const T*)>;

// An answer that is dropped once the component that asked has gone.
template <class Handler>
auto WhileAlive(Vantle::SceneBehaviour* asker, Handler handler) {
    return [weak = Vantle::WeakReference<Vantle::SceneBehaviour>(asker), handler](const auto* result) {
        if (weak.Target()) handler(result);
    };
}

// What the economy asks of the account and its back-end. Until one is set, the answers written here hold:
// nobody is signed in and every request fails.
class EconomyBackend {
public:
    inline static Common::WeakEvent<> EventLogin;

    virtual ~EconomyBackend() = default;

    static EconomyBackend& Current();
    static void SetCurrent(EconomyBackend* backend) { _current = backend; }

    virtual bool IsLoggedIn() const { return false; }
    // Tells accounts and servers apart; empty while nobody is signed in.
    virtual std::string AccountKey() const { return ""; }
    virtual UtcSeconds DateCreated() const { return {}; }
    virtual UtcSeconds Now() const;
    // The player's read-only data "StoreOffers", by entry.
    virtual std::map<std::string, StoreOffer> StoreOffers() const { return {}; }

    virtual void GetCatalogItems(const std::string& /*version*/, Answer<std::vector<CatalogEntry>> answer) {
        answer(nullptr);
    }
    virtual void GetUserInventory(Answer<Holdings> answer) { answer(nullptr); }
    // The key is 0 for a chest that needs none.
    virtual void UnlockContainerInstance(uint64_t /*chest*/, uint64_t /*key*/, Answer<Holdings> answer) {
        answer(nullptr);
    }
    virtual void Transmog(const std::string& /*produceItemId*/, const std::vector<uint64_t>& /*consume*/,
                          Answer<Holdings> answer) {
        answer(nullptr);
    }
    virtual void UpdateDrop(const std::string& /*itemId*/, bool /*grant*/, Answer<DropOutcome> answer) {
        answer(nullptr);
    }
    virtual void UnlockItem(const std::string& /*itemId*/, Answer<Holdings> answer) { answer(nullptr); }
    virtual void GetSaleStores(Answer<std::vector<SaleStore>> answer) { answer(nullptr); }
    virtual void GetStoreItems(const std::string& /*storeId*/, Answer<StoreListing> answer) {
        answer(nullptr);
    }
    virtual void PurchaseItem(const std::string& /*storeId*/, const std::string& /*itemId*/,
                              const std::string& /*currencyCode*/, int /*price*/, Answer<Holdings> answer) {
        answer(nullptr);
    }
    virtual void TriggerStoreOffer(const std::string& /*storeItemId*/, int64_t /*seconds*/,
                                   Answer<TriggerStoreOfferResult> answer) {
        answer(nullptr);
    }

private:
    inline static EconomyBackend* _current = nullptr;
};

}  // namespace Veskaran::VantleCommon
