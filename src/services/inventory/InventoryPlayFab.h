#pragma once

#include <map>

#include "services/inventory/InventoryCommon.h"
#include "services/inventory/ItemGranterPlayFab.h"
#include "services/playfab/PlayFabClient.h"

namespace Veskaran::VantleCommon {

// The mirror of what the back-end keeps for the account.
class InventoryPlayFab : public InventoryCommon {
public:
    void Initialize(Catalog& catalog) override;
    VantleCommon::ItemGranter& ItemGranter() override { return _granter; }
    bool IsVirtualCurrencySupported() const override { return true; }
    void Load(PlainAction onFinished = nullptr, PlainAction onFailed = nullptr) override;
    bool CanUseItems() const override;
    int GetStatTrackValue(const InventoryItem& item, QuorvelEngine::StatTrackType type) const override;
    bool TransmogItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                       InventoryItems consume) override;
    // The given item goes when the other player takes it.
    bool TradeItem(InventoryItemPtr give, InventoryItemPtr receive, ItemAction onItem) override;

    using Gains = std::vector<InventoryAddedItem>;
    using GainsAction = std::function<void(const Gains&)>;

    // Enters and reports what was granted, and reloads if there was anything. Returns the items.
    Gains AddGrantedItems(const std::vector<PlayFab::ItemInstance>& granted, const InventoryAsset* source,
                          ItemGrantedSource reason, bool showRewardPopup);

    // Reports them; the balances change with the next load.
    void AddVirtualCurrencyRewards(const PlayFab::Balances& amounts, ItemGrantedSource reason);

    // An action for after a reload. It tells what is new since this was called.
    PlainAction TellGains(const InventoryAsset* source, GainsAction onGains) const;
    // For a use that has failed. If only the answer got lost, everything new since then has come of the use.
    PlayFabClient::ErrorAction UseInDoubt(const InventoryAsset* source, GainsAction onGains);

protected:
    // Exchanges a gift barrel, or a share in one.
    bool DoExchangeItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                         const InventoryItems& consume) override;
    bool DoOpenItem(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                    InventoryItems consume) override;

private:
    void OnAccountLogin();
    Vantle::Routine InitializeCoroutine();
    // Opens the shares that are left of a barrel that wasn't wholly given, or whose receiver didn't take his.
    void OpenLeftShares();
    void Mirror(const PlayFab::GetUserInventoryResult& holdings);
    InventoryItemPtr AddPlayFabItemEntry(const PlayFab::ItemInstance& instance);
    using ItemAmounts = std::map<uint64_t, int>;  // by instance
    ItemAmounts Amounts() const;
    Gains GainsSince(ItemAmounts before, const InventoryAsset* source) const;

    ItemGranterPlayFab _granter{*this};
    std::map<std::string, int> _trackedStats;
};

class InventoryPlayFabTest : public InventoryPlayFab {};
class InventoryPlayFabAndroid : public InventoryPlayFab {};
class InventoryPlayFabIOS : public InventoryPlayFab {};

}  // namespace Veskaran::VantleCommon
