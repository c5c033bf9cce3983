#include "services/playfab/ScriptModels.h"

namespace Veskaran::VantleCommon::PlayFab {

SAVED_MEMBERS(DropConfiguration, DropIntervalSeconds, DropIntervalMonths, DropsPerInterval, DropFirstTime,
              DropOnceOnly, DropPerformanceBased, DropMultiplayerOnly, DropDeveloperOnly, DropItems)
SAVED_MEMBERS(TransmogRecipe, Items, Amount, CurrencyCode, CurrencyCost)
SAVED_MEMBERS(CustomItemData, SteamId, IsMarketable, IsTradable, TransmogRecipe, Drop, Unlock, BundleDiscount)
SAVED_MEMBERS(TransmogParams, ProduceItemId, ConsumeItemInstances)
SAVED_MEMBERS(TransmogResult, GrantedItems)
SAVED_MEMBERS(DropAnalytics, event, properties)
SAVED_MEMBERS(UpdateDropParams, ItemId, Grant, CatalogVersion, Analytics, Claim)
SAVED_MEMBERS(DropPlayerData, DropId, NextDropDate, DropsRemaining)
SAVED_MEMBERS(DropStatus, PlayerData, Configuration, TimeRemaining, DropResult)
SAVED_MEMBERS_OF(DropStatusPlayFab, DropStatus, GrantedItems, GrantedSteamItems, GrantedVirtualCurrency)
SAVED_MEMBERS(UnlockItemParams, ItemId, CatalogVersion)
SAVED_MEMBERS(UnlockItemResult, Item, Unlocked, GrantedItems, GrantedSteamItems)
SAVED_MEMBERS(ExchangeItemParams, ProduceItemId, ConsumeItemInstance)
SAVED_MEMBERS(TakeShareParams, ItemInstanceId)
SAVED_MEMBERS(StoreOffer, Expiry)
SAVED_MEMBERS(TriggerStoreOfferParams, StoreItemId, Duration)
SAVED_MEMBERS(TriggerStoreOfferResult, Offer, NewOffer)
SAVED_MEMBERS(SaleStoreCustomData, HoursAvailable, Trigger)
SAVED_MEMBERS(SaleStore, Name, ExpiryDate, CustomData)
SAVED_MEMBERS(SaleStoresData, SaleStores)

}  // namespace Veskaran::VantleCommon::PlayFab
