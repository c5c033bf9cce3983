#pragma once

#include "services/inventory/InventoryList.h"
#include "services/inventory/ItemGranter.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

class Catalog;

ENUM(ItemGrantedSource, int, Opening, Transmogrification, Drop, Unlock, Add, Fake)

// The player's items and balances, and what can be done with them. Subclasses know where they come from.
class Inventory : public Vantle::SceneBehaviour {
public:
    enum class OwnsItemReason { Durable = 1, Consumable = 2, Any = 3 };

    struct Events {
        inline static Common::WeakEvent<> LoadComplete;
        inline static Common::WeakEvent<> LoadFailed;
        inline static Common::WeakEvent<> InventoryChanged;
        inline static Common::WeakEvent<> VirtualCurrencyChanged;
        inline static Common::WeakEvent<const InventoryAsset*, const InventoryAddedItem&,
                                        const InventoryItems&>
            ItemsExchanged;
        inline static Common::WeakEvent<const InventoryAddedItem&, ItemGrantedSource> ItemGranted;
    };

    // Lets the store and the collection show pictures in place of models.
    inline static bool ForceUse2DPreviews = false;

    static std::vector<InventoryAsset*> AvailableItems();
    static std::vector<QuorvelEngine::InventoryCollectionAsset*> AvailableCollections();
    static const InventoryAsset* DefaultBundleAsset() { return FindInventoryAsset("BundleDefaultItems"); }
    static const InventoryAsset* ClassicDieAsset() { return FindInventoryAsset("DiceClassic"); }
    static const InventoryAsset* GiftBarrelAsset() { return FindInventoryAsset("GiftBarrel"); }

    // Rewards that the player has earned, some of which he may not have been given yet.
    std::function<std::vector<const InventoryAsset*>()> EarnedRewards;

    virtual void Initialize(Catalog& catalog) = 0;
    virtual VantleCommon::ItemGranter& ItemGranter() = 0;
    virtual bool IsVirtualCurrencySupported() const { return false; }
    virtual bool IsInventoryMenuSupported() const { return true; }

    // Loading.

    bool IsLoaded() const { return _isLoaded; }
    double LastLoadTime() const { return _lastLoadTime; }
    virtual void Load(PlainAction onFinished = nullptr, PlainAction onFailed = nullptr) = 0;
    // Loads the catalogue first, if need be.
    virtual Vantle::Routine LoadCoroutine() = 0;

    // The player's items.

    InventoryList& Items() { return _items; }
    InventoryItemPtr FindItemByAsset(const InventoryAsset* asset) const { return _items.FindByAsset(asset); }
    InventoryItemPtr FindItemByInstanceId(uint64_t id) const { return _items.Find(id); }
    int GetItemCount(std::string_view assetId, int defaultValue) const;
    bool OwnsItem(const InventoryAsset* asset, OwnsItemReason reason = OwnsItemReason::Any) const;
    // Whether the player gains anything by one more of it.
    bool HasUseFor(const InventoryAsset& asset) const;
    InventoryItems GetDieSkinItemsAvailableToLocalPlayer() const;
    int GetVirtualCurrency(const std::string& code) const;
    int HardCurrencyAmount() const { return GetVirtualCurrency(HardCurrencyCode); }

    // The count of an item that counts a statistic.
    virtual int GetStatTrackValue(const InventoryItem&, QuorvelEngine::StatTrackType) const { return 0; }

    // The platform's own pages; false where it has none.
    virtual bool ShowMarketplace(const InventoryAsset&) { return false; }
    virtual bool ShowItemStore(const InventoryAsset* = nullptr) { return false; }

    // Rewards.

    virtual void GrantMissingRewards();
    void OnItemGranted(const InventoryAddedItem& added, ItemGrantedSource source, bool showRewardPopup);
    // Announces the item later, unless it has been shown elsewhere by then; in that case, call
    // ForgetAnnouncement.
    void AnnounceLater(const InventoryAddedItem& added) { _newRewardItems.push_back(added); }
    void ForgetAnnouncement(uint64_t instanceId);
    // Takes the newest item that waits for its notification.
    std::optional<InventoryAddedItem> PopRewardItem();

    // Using items up. Where one of these returns true, onItem or onFailed follows.

    // False while the service that keeps the items can't be reached. All of these calls fail then.
    virtual bool CanUseItems() const { return true; }
    static bool CanTransmogItems(const InventoryAsset& produce, const InventoryItems& consume);
    virtual bool TransmogItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                               InventoryItems consume);
    bool TransmogItemsByAsset(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                              const std::vector<const InventoryAsset*>& consume);
    bool ExchangeItems(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                       InventoryItems consume);
    bool ExchangeItemsByAsset(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                              const std::vector<const InventoryAsset*>& consume);
    // The key is null for a chest that needs none.
    bool OpenItem(InventoryItemPtr chest, InventoryItemPtr key, ItemAction onItem, PlainAction onFailed);
    virtual bool RemoveItem(InventoryItemPtr) { return false; }
    bool RemoveItemByAsset(const InventoryAsset* asset);
    void RemoveAllItemsByAsset(const InventoryAsset* asset);
    virtual bool TradeItem(InventoryItemPtr /*give*/, InventoryItemPtr /*receive*/, ItemAction /*onItem*/) {
        return false;
    }

protected:
    virtual bool DoExchangeItems(const InventoryAsset&, ItemAction, PlainAction, const InventoryItems&) {
        return false;
    }
    // The first item to be consumed is the chest.
    virtual bool DoOpenItem(const InventoryAsset& produce, ItemAction onItem, PlainAction onFailed,
                            InventoryItems consume);
    InventoryList _items;
    PlayFab::Balances _virtualCurrency;
    std::vector<InventoryAddedItem> _newRewardItems;
    bool _isLoaded = false;
    double _lastLoadTime = 0;

private:
    std::optional<InventoryItems> ResolveItems(const std::vector<const InventoryAsset*>& assets) const;
};

}  // namespace Veskaran::VantleCommon
