#pragma once

#include "services/backend/BackendCall.h"
#include "services/backend/BackendCatalog.h"

namespace Veskaran::VantleCommon {

// The items and balances of a call's player. What can't be done refuses the call.
class PlayerHoldings {
public:
    using InventoryAsset = QuorvelEngine::InventoryAsset;

    explicit PlayerHoldings(BackendCall& call) : _call(call) {}

    // The items and the currency that were granted through this object.
    std::vector<PlayFab::ItemInstance> GrantedItems;
    PlayFab::Balances GrantedCurrency;

    PlayFab::GetUserInventoryResult List() const;
    int CountOf(const InventoryAsset& item) const;
    bool Owns(const InventoryAsset& item) const { return CountOf(item) > 0; }
    // Whether the player gains anything by one more of it.
    bool HasUseFor(const InventoryAsset& item) const;
    // Draws from generators and opens bundles and drops, as deep as they go.
    void Grant(const InventoryAsset& item, int quantity = 1, int depth = 0);
    void GrantOneItemOf(const InventoryAsset& generator);
    void Pay(const std::string& currency, int amount);
    // Takes one use of an instance, and tells what that was.
    const InventoryAsset& Consume(const std::string& instanceId);
    // Adds one to a number that some of the player's items show.
    void Count(QuorvelEngine::StatTrackType stat);

private:
    const InventoryAsset& Draw(const InventoryAsset& generator) const;
    void AddInstance(const InventoryAsset& item, int uses);
    void ChangeBalance(const std::string& currency, int64_t change);

    BackendCall& _call;
};

}  // namespace Veskaran::VantleCommon
