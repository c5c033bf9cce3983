#pragma once

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "assets/StoreAssets.h"

namespace Veskaran::VantleCommon {

// What the back-end tells the catalogue, the inventory and the store.

using UtcSeconds = std::chrono::sys_seconds;
using CurrencyAmounts = std::map<std::string, int>;  // by currency code

inline constexpr const char* RealMoneyCode = "RM";  // in US cents
inline constexpr const char* HardCurrencyCode = "HC";
inline constexpr const char* SoftCurrencyCode = "SC";

struct DropConfiguration {
    int DropsPerInterval = 0;
};

struct DropPlayerData {
    std::string DropId;
    UtcSeconds NextDropDate;
    int DropsRemaining = 0;
};

ENUM(DropResult, int, Unknown, Available, NotAvailable, Granted, NoDropsRemaining)

inline bool IsDropAvailableInFuture(DropResult result) { return result != DropResult::Unknown; }

struct DropStatus {
    std::optional<DropPlayerData> PlayerData;
    std::optional<DropConfiguration> Configuration;
    int TimeRemaining = 0;  // milliseconds
    VantleCommon::DropResult DropResult = VantleCommon::DropResult::Unknown;

    int DropsRemaining() const { return PlayerData ? PlayerData->DropsRemaining : 0; }
};

struct CustomItemData {
    std::optional<DropConfiguration> Drop;
    bool Unlock = false;
};

struct CatalogEntry {
    std::string ItemId;
    std::vector<std::string> Tags;
    CurrencyAmounts VirtualCurrencyPrices;  // without any discount
    std::optional<CustomItemData> CustomData;
};

struct OwnedItem {
    std::string ItemId;
    uint64_t InstanceId = 0;
    int RemainingUses = 1;
    int UsesIncrementedBy = 1;
};

// All that a player has, or what one operation has added.
struct Holdings {
    std::vector<OwnedItem> Items;
    CurrencyAmounts VirtualCurrency;
};

struct DropOutcome {
    DropStatus Status;
    Holdings Granted;
};

struct SaleStoreCustomData {
    enum class SaleStoreTrigger { None, FirstLogin };

    int HoursAvailable = 0;
    SaleStoreTrigger Trigger = SaleStoreTrigger::None;
};

struct SaleStore {
    std::string Name;
    std::string ExpiryDate;
    std::optional<SaleStoreCustomData> CustomData;
};

struct StoreListing {
    struct Entry {
        std::string ItemId;
        CurrencyAmounts VirtualCurrencyPrices;
        std::optional<QuorvelEngine::StoreItemConfig> Config;
    };

    std::vector<Entry> Entries;
    std::optional<SaleStoreCustomData> Metadata;
};

struct StoreOffer {
    UtcSeconds Expiry;
};

struct TriggerStoreOfferResult {
    StoreOffer Offer;
    bool NewOffer = false;
};

}  // namespace Veskaran::VantleCommon
