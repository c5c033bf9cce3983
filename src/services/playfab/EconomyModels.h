#pragma once

#include "services/playfab/PlayFabError.h"
#include "services/playfab/UtcTime.h"

// Requests and results of the back-end about items. What is called custom data, metadata, or a function's
// parameter or result is JSON in a text.
namespace Veskaran::VantleCommon::PlayFab {

// Amounts by currency code.
using Prices = std::map<std::string, uint32_t>;
using Balances = std::map<std::string, int>;

struct CatalogItemBundleInfo {
    std::vector<std::string> BundledItems{};
    Prices BundledVirtualCurrencies{};

    SAVED_RECORD(CatalogItemBundleInfo)
};

struct CatalogItem {
    std::string ItemId{};
    std::string CustomData{};  // a CustomItemData
    std::vector<std::string> Tags{};
    std::optional<CatalogItemBundleInfo> Bundle{};
    Prices VirtualCurrencyPrices{};

    SAVED_RECORD(CatalogItem)
};

struct GetCatalogItemsResult {
    std::vector<CatalogItem> Catalog{};

    SAVED_RECORD(GetCatalogItemsResult)
};

struct GetCatalogItemsRequest {
    static constexpr const char* Operation = "GetCatalogItems";
    using Result = GetCatalogItemsResult;

    std::string CatalogVersion{};

    SAVED_RECORD(GetCatalogItemsRequest)
};

struct StoreItem {
    std::string ItemId{};
    Prices VirtualCurrencyPrices{};
    std::string CustomData{};  // a StoreItemConfig, or empty

    SAVED_RECORD(StoreItem)
};

struct StoreMarketingModel {
    std::string Metadata{};  // a SaleStoreCustomData

    SAVED_RECORD(StoreMarketingModel)
};

struct GetStoreItemsResult {
    std::string StoreId{};
    std::vector<StoreItem> Store{};
    std::optional<StoreMarketingModel> MarketingData{};

    SAVED_RECORD(GetStoreItemsResult)
};

struct GetStoreItemsRequest {
    static constexpr const char* Operation = "GetStoreItems";
    using Result = GetStoreItemsResult;

    std::string CatalogVersion{};
    std::string StoreId{};

    SAVED_RECORD(GetStoreItemsRequest)
};

struct ItemInstance {
    std::string ItemId{};
    std::string ItemInstanceId{};  // hexadecimal
    std::optional<int> RemainingUses{};
    std::optional<int> UsesIncrementedBy{};

    SAVED_RECORD(ItemInstance)
};

struct GetUserInventoryResult {
    std::vector<ItemInstance> Inventory{};
    Balances VirtualCurrency{};
    std::map<std::string, int> TrackedStats{};  // what items may count

    SAVED_RECORD(GetUserInventoryResult)
};

struct GetUserInventoryRequest : EmptyRecord {
    static constexpr const char* Operation = "GetUserInventory";
    using Result = GetUserInventoryResult;
};

struct PurchaseItemResult {
    std::vector<ItemInstance> Items{};

    SAVED_RECORD(PurchaseItemResult)
};

struct PurchaseItemRequest {
    static constexpr const char* Operation = "PurchaseItem";
    using Result = PurchaseItemResult;

    std::string CatalogVersion{};
    std::string StoreId{};
    std::string ItemId{};
    std::string VirtualCurrency{};
    int Price = 0;
    std::string Claim{};  // a new name, by which a purchase without an answer is found

    SAVED_RECORD(PurchaseItemRequest)
};

struct UnlockContainerItemResult {
    std::vector<ItemInstance> GrantedItems{};

    SAVED_RECORD(UnlockContainerItemResult)
};

struct UnlockContainerInstanceRequest {
    static constexpr const char* Operation = "UnlockContainerInstance";
    using Result = UnlockContainerItemResult;

    std::string ContainerItemInstanceId{};
    std::string KeyItemInstanceId{};

    SAVED_RECORD(UnlockContainerInstanceRequest)
};

// A function that refuses does so with an error of the call.
struct ScriptExecutionError {
    std::string Error{};
    std::string Message{};
    std::string StackTrace{};

    SAVED_RECORD(ScriptExecutionError)
};

struct LogStatement {
    std::string Level{};
    std::string Message{};

    SAVED_RECORD(LogStatement)
};

struct ExecuteCloudScriptResult {
    std::string FunctionResult{};
    std::optional<ScriptExecutionError> Error{};
    std::vector<LogStatement> Logs{};

    SAVED_RECORD(ExecuteCloudScriptResult)
};

struct ExecuteCloudScriptRequest {
    static constexpr const char* Operation = "ExecuteCloudScript";
    using Result = ExecuteCloudScriptResult;

    std::string FunctionName{};
    std::string FunctionParameter{};
    std::optional<int> SpecificRevision{};

    SAVED_RECORD(ExecuteCloudScriptRequest)
};

}  // namespace Veskaran::VantleCommon::PlayFab
