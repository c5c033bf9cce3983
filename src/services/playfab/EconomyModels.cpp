#include "services/playfab/EconomyModels.h"

namespace Veskaran::VantleCommon::PlayFab {

SAVED_MEMBERS(CatalogItemBundleInfo, BundledItems, BundledVirtualCurrencies)
SAVED_MEMBERS(CatalogItem, ItemId, CustomData, Tags, Bundle, VirtualCurrencyPrices)
SAVED_MEMBERS(GetCatalogItemsResult, Catalog)
SAVED_MEMBERS(GetCatalogItemsRequest, CatalogVersion)
SAVED_MEMBERS(StoreItem, ItemId, VirtualCurrencyPrices, CustomData)
SAVED_MEMBERS(StoreMarketingModel, Metadata)
SAVED_MEMBERS(GetStoreItemsResult, StoreId, Store, MarketingData)
SAVED_MEMBERS(GetStoreItemsRequest, CatalogVersion, StoreId)
SAVED_MEMBERS(ItemInstance, ItemId, ItemInstanceId, RemainingUses, UsesIncrementedBy)
SAVED_MEMBERS(GetUserInventoryResult, Inventory, VirtualCurrency, TrackedStats)
SAVED_MEMBERS(PurchaseItemResult, Items)
SAVED_MEMBERS(PurchaseItemRequest, CatalogVersion, StoreId, ItemId, VirtualCurrency, Price, Claim)
SAVED_MEMBERS(UnlockContainerItemResult, GrantedItems)
SAVED_MEMBERS(UnlockContainerInstanceRequest, ContainerItemInstanceId, KeyItemInstanceId)
SAVED_MEMBERS(ScriptExecutionError, Error, Message, StackTrace)
SAVED_MEMBERS(LogStatement, Level, Message)
SAVED_MEMBERS(ExecuteCloudScriptResult, FunctionResult, Error, Logs)
SAVED_MEMBERS(ExecuteCloudScriptRequest, FunctionName, FunctionParameter, SpecificRevision)

}  // namespace Veskaran::VantleCommon::PlayFab
