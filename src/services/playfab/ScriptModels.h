#pragma once

#include "services/playfab/EconomyModels.h"

// The custom data of the catalogue, and the parameters and results of the back-end's functions.
namespace Veskaran::VantleCommon::PlayFab {

struct DropConfiguration {
    std::optional<int64_t> DropIntervalSeconds{};
    std::optional<int64_t> DropIntervalMonths{};
    int DropsPerInterval = 0;
    std::optional<bool> DropFirstTime{};
    std::optional<bool> DropOnceOnly{};
    std::optional<bool> DropPerformanceBased{};
    std::optional<bool> DropMultiplayerOnly{};
    std::optional<bool> DropDeveloperOnly{};
    std::vector<std::string> DropItems{};

    SAVED_RECORD(DropConfiguration)
};

struct UnlockConfiguration : EmptyRecord {};

struct TransmogRecipe {
    std::vector<std::string> Items{};
    int Amount = 0;
    std::string CurrencyCode{};
    std::optional<int> CurrencyCost{};

    SAVED_RECORD(TransmogRecipe)
};

struct CustomItemData {
    std::optional<int> SteamId{};
    std::optional<bool> IsMarketable{};
    std::optional<bool> IsTradable{};
    std::optional<PlayFab::TransmogRecipe> TransmogRecipe{};
    std::optional<DropConfiguration> Drop{};
    std::optional<UnlockConfiguration> Unlock{};
    std::optional<int> BundleDiscount{};

    SAVED_RECORD(CustomItemData)
};

// "Transmog"
struct TransmogParams {
    std::string ProduceItemId{};
    std::vector<std::string> ConsumeItemInstances{};

    SAVED_RECORD(TransmogParams)
};

struct TransmogResult {
    std::vector<ItemInstance> GrantedItems{};

    SAVED_RECORD(TransmogResult)
};

// "ExchangeItem": a gift barrel becomes shares, and a share gifts.
struct ExchangeItemParams {
    std::string ProduceItemId{};
    std::string ConsumeItemInstance{};

    SAVED_RECORD(ExchangeItemParams)
};

// "TakeShare": of somebody else's gift barrel, who has told its id. Gives the item.
struct TakeShareParams {
    std::string ItemInstanceId{};

    SAVED_RECORD(TakeShareParams)
};

ENUM(DropResult, int, Unknown, Available, NotAvailable, Granted, NoDropsRemaining)

struct DropAnalytics {
    std::string event{};
    std::map<std::string, std::string> properties{};

    SAVED_RECORD(DropAnalytics)
};

// "UpdateDrop"
struct UpdateDropParams {
    std::string ItemId{};
    bool Grant = false;
    std::string CatalogVersion{};
    std::optional<DropAnalytics> Analytics{};
    std::string Claim{};  // names what is asked for, so that asking again brings nothing more

    SAVED_RECORD(UpdateDropParams)
};

struct DropPlayerData {
    std::string DropId{};
    UtcTime NextDropDate{};
    int DropsRemaining = 0;

    SAVED_RECORD(DropPlayerData)
};

struct DropStatus {
    std::optional<DropPlayerData> PlayerData{};
    std::optional<DropConfiguration> Configuration{};
    int TimeRemaining = 0;  // in milliseconds
    PlayFab::DropResult DropResult{};

    std::chrono::milliseconds TimeRemainingAsTimeSpan() const {
        return std::chrono::milliseconds(TimeRemaining);
    }

    SAVED_RECORD(DropStatus)
};

struct DropStatusPlayFab : DropStatus {
    std::vector<ItemInstance> GrantedItems{};
    Balances GrantedVirtualCurrency{};
    std::vector<ItemInstance> GrantedSteamItems{};  // carried, not read

    SAVED_RECORD(DropStatusPlayFab)
};

// "UnlockItem"
struct UnlockItemParams {
    std::string ItemId{};
    std::string CatalogVersion{};

    SAVED_RECORD(UnlockItemParams)
};

struct UnlockItemResult {
    std::optional<ItemInstance> Item{};
    bool Unlocked = false;
    std::vector<ItemInstance> GrantedItems{};
    std::vector<ItemInstance> GrantedSteamItems{};  // carried, not read

    SAVED_RECORD(UnlockItemResult)
};

struct StoreOffer {
    UtcTime Expiry{};

    SAVED_RECORD(StoreOffer)
};

// "TriggerStoreOffer"
struct TriggerStoreOfferParams {
    std::string StoreItemId{};
    int64_t Duration = 0;

    SAVED_RECORD(TriggerStoreOfferParams)
};

struct TriggerStoreOfferResult {
    StoreOffer Offer{};
    bool NewOffer = false;

    SAVED_RECORD(TriggerStoreOfferResult)
};

ENUM(SaleStoreTrigger, int, None, FirstLogin)

struct SaleStoreCustomData {
    int HoursAvailable = 0;
    SaleStoreTrigger Trigger{};

    SAVED_RECORD(SaleStoreCustomData)
};

struct SaleStore {
    std::string Name{};
    std::string ExpiryDate{};
    std::optional<SaleStoreCustomData> CustomData{};

    SAVED_RECORD(SaleStore)
};

// "GetSaleStores"
struct SaleStoresData {
    std::vector<SaleStore> SaleStores{};

    SAVED_RECORD(SaleStoresData)
};

}  // namespace Veskaran::VantleCommon::PlayFab
