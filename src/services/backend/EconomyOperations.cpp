#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "common/text/Text.h"
#include "common/util/ListExtensions.h"
#include "services/backend/PlayerHoldings.h"

namespace Veskaran::VantleCommon {

namespace BackendCatalog {
namespace {

using namespace QuorvelEngine;
using enum PlayFabErrorCode;

constexpr int64_t SecondsPerHour = 3600;

void RequireVersion(const std::string& version) {
    Require(version.empty() || version == Version, NotFound, "no such catalogue");
}

PlayFab::GetCatalogItemsResult GetCatalogItems(BackendCall&, const PlayFab::GetCatalogItemsRequest& request) {
    RequireVersion(request.CatalogVersion);
    PlayFab::GetCatalogItemsResult result;
    for (const InventoryAsset* item : All<InventoryAsset>()) result.Catalog.push_back(Describe(*item));
    return result;
}

PlayFab::GetUserInventoryResult GetUserInventory(BackendCall& call, const PlayFab::GetUserInventoryRequest&) {
    return PlayerHoldings(call).List();
}

// Stores.

// When the sale ends for this player; none for a sale without an end.
std::optional<UtcTime> EndOf(BackendCall& call, const StoreSaleAsset& sale) {
    if (sale.HoursAfterFirstLogin > 0)
        return UtcTime{call.Data.Number("SELECT created FROM accounts WHERE id = ?", call.Player)} +
               sale.HoursAfterFirstLogin * SecondsPerHour;
    const auto date = ParseStoreDate(sale.ExpiryDate);
    return date ? std::optional(UtcTime{date->time_since_epoch().count()}) : std::nullopt;
}

bool IsRunning(BackendCall& call, const StoreSaleAsset& sale) {
    const std::optional<UtcTime> end = EndOf(call, sale);
    return sale.Availability.IsAvailable() && (!end || call.Now < *end);
}

PlayFab::SaleStoreCustomData TermsOf(const StoreSaleAsset& sale) {
    return {sale.HoursAfterFirstLogin, sale.HoursAfterFirstLogin > 0 ? PlayFab::SaleStoreTrigger::FirstLogin
                                                                     : PlayFab::SaleStoreTrigger::None};
}

// The sale whose store this is; null for the main store.
const StoreSaleAsset* OpenStore(BackendCall& call, const std::string& storeId) {
    if (storeId.empty() || storeId == Version) return nullptr;
    const auto& sale = Get<StoreSaleAsset>(storeId);
    Require(IsRunning(call, sale), NotAllowed, "the sale is over");
    return &sale;
}

PlayFab::SaleStoresData GetSaleStores(BackendCall& call, const PlayFab::EmptyRecord&) {
    PlayFab::SaleStoresData result;
    for (const StoreSaleAsset* sale : All<StoreSaleAsset>()) {
        const std::optional<UtcTime> end = EndOf(call, *sale);
        if (IsRunning(call, *sale))
            result.SaleStores.push_back({sale->AssetIdString(), end ? end->ToString() : "", TermsOf(*sale)});
    }
    return result;
}

PlayFab::GetStoreItemsResult GetStoreItems(BackendCall& call, const PlayFab::GetStoreItemsRequest& request) {
    RequireVersion(request.CatalogVersion);
    const StoreSaleAsset* sale = OpenStore(call, request.StoreId);
    PlayFab::GetStoreItemsResult result{request.StoreId};
    if (sale) {
        const PlayFab::SaleStoreCustomData terms = TermsOf(*sale);
        result.MarketingData = {Common::ToJson(terms)};
    }
    for (const StoreItemAsset* entry : All<StoreItemAsset>())
        if (const InventoryAsset* item = entry->InventoryItemAsset(); IsListed(*entry, sale))
            result.Store.push_back({item->AssetIdString(), StorePrices(*item, sale)});
    return result;
}

// When the offer ends for this player; 0 before it has been triggered. If the end lies before the clock had
// been set, the offer begins anew.
UtcTime EndOfOffer(BackendCall& call, const StoreItemAsset& entry) {
    const UtcTime end{call.Data.Number("SELECT expiry FROM offers WHERE account = ? AND entry = ?",
                                       call.Player, entry.AssetIdString())};
    return call.IsObsolete(end) ? UtcTime{} : end;
}

PlayFab::TriggerStoreOfferResult TriggerStoreOffer(BackendCall& call,
                                                   const PlayFab::TriggerStoreOfferParams& request) {
    const auto& entry = Get<StoreItemAsset>(request.StoreItemId);
    Require(entry.IsTimedOffer, NotAllowed, "that is no timed offer");
    if (const UtcTime end = EndOfOffer(call, entry); end != UtcTime{}) return {{end}, false};
    const UtcTime end = call.Now + entry.TimedOfferHoursDuration * SecondsPerHour;
    call.Data.Run("REPLACE INTO offers VALUES (?, ?, ?)", call.Player, entry.AssetIdString(), end.Seconds);
    return {{end}, true};
}

PlayFab::PurchaseItemResult PurchaseItem(BackendCall& call, const PlayFab::PurchaseItemRequest& request) {
    RequireVersion(request.CatalogVersion);
    const StoreSaleAsset* sale = OpenStore(call, request.StoreId);
    const auto& item = Get<InventoryAsset>(request.ItemId);
    const auto* entry = GameDatabase::LookupWhere<StoreItemAsset>([&](const StoreItemAsset& each) {
        return each.InventoryItemAssetId == item.AssetId() && IsListed(each, sale);
    });
    Require(entry, NotFound, "the store doesn't sell that");
    const PlayFab::Prices prices = StorePrices(item, sale);
    const auto price = prices.find(request.VirtualCurrency);
    Require(price != prices.end() && int64_t(price->second) == request.Price, WrongPrice,
            "that isn't its price");
    PlayerHoldings holdings(call);
    Require((!entry->IsUniquePurchasable || !holdings.Owns(item)) && holdings.HasUseFor(item), NotAllowed,
            "the player has it already");
    Require(!entry->IsTimedOffer || call.Now < EndOfOffer(call, *entry), NotAllowed,
            "the offer isn't running");
    holdings.Pay(request.VirtualCurrency, request.Price);
    holdings.Grant(item);
    call.KeepClaim(request.Claim);
    return {holdings.GrantedItems};
}

// Items that become others.

PlayFab::UnlockContainerItemResult UnlockContainerInstance(
    BackendCall& call, const PlayFab::UnlockContainerInstanceRequest& request) {
    PlayerHoldings holdings(call);
    const InventoryAsset& chest = holdings.Consume(request.ContainerItemInstanceId);
    if (chest.DisplayType() != InventoryDisplayType::ChestKey) {
        Require(chest.DisplayType() == InventoryDisplayType::Chest, NotAllowed, "that is no chest");
        const InventoryAsset& key = holdings.Consume(request.KeyItemInstanceId);
        Require(
            key.DisplayType() == InventoryDisplayType::Key && key.CollectionAsset == chest.CollectionAsset,
            NotAllowed, "the key doesn't fit");
    }
    holdings.GrantOneItemOf(
        Get<InventoryAsset>(Get<InventoryCollectionAsset>(chest.CollectionAsset).ChestOpenResult));
    return {holdings.GrantedItems};
}

PlayFab::TransmogResult Transmog(BackendCall& call, const PlayFab::TransmogParams& request) {
    const auto& product = Get<InventoryAsset>(request.ProduceItemId);
    const InventoryTransmogRecipe& recipe = product.TransmogRecipe;
    Require(recipe.Amount > 0 && std::ssize(request.ConsumeItemInstances) == recipe.Amount, NotAllowed,
            "that isn't the recipe's amount");
    PlayerHoldings holdings(call);
    Require(holdings.HasUseFor(product), NotAllowed, "the player has it already");
    for (const std::string& instance : request.ConsumeItemInstances)
        Require(Common::Contains(recipe.Items, holdings.Consume(instance).AssetId()), NotAllowed,
                "that isn't in the recipe");
    if (recipe.CostAmount > 0)
        holdings.Pay(Get<InventoryAsset>(recipe.CostCurrency).VirtualCurrencyCode, recipe.CostAmount);
    holdings.GrantOneItemOf(product);
    return {holdings.GrantedItems};
}

// Gift barrels.

PlayFab::TransmogResult ExchangeItem(BackendCall& call, const PlayFab::ExchangeItemParams& request) {
    const auto& product = Get<InventoryAsset>(request.ProduceItemId);
    PlayerHoldings holdings(call);
    const InventoryAsset& consumed = holdings.Consume(request.ConsumeItemInstance);
    const bool isBarrel = Common::Contains(consumed.BarrelBundlePlaceholderItems, product.AssetId());
    Require(isBarrel || consumed.BarrelFinalBundle == product.AssetId(), NotAllowed,
            "that doesn't come out of it");
    if (isBarrel) holdings.Count(StatTrackType::GiftBarrelsOpened);
    holdings.Grant(product);
    return {holdings.GrantedItems};
}

// Gives the player a share of somebody else's gift barrel. Its id is proof enough, since only the share's
// holder can have told it.
PlayFab::ItemInstance TakeShare(BackendCall& call, const PlayFab::TakeShareParams& request) {
    const auto id = int64_t(ParseBackendId(request.ItemInstanceId).value_or(0));
    auto instance = call.Data.Query("SELECT item, uses FROM items WHERE id = ?", id);
    Require(instance.Next() &&
                Get<InventoryAsset>(instance.Text(0)).BarrelType == InventoryBarrelItemType::Regular,
            NotFound, "there is no such share");
    // The share gets a new id, or its former holder could take it back by the old one.
    const int64_t newId = call.NewId();
    const PlayFab::ItemInstance taken{instance.Text(0), call.IdText(newId), int(instance.Number(1))};
    call.Data.Run("UPDATE items SET id = ?, account = ? WHERE id = ?", newId, call.Player, id);
    return taken;
}

// Drops and unlocks.

UtcTime EndOfInterval(UtcTime start, const InventoryDrop& drop) {
    using namespace std::chrono;
    const sys_days day = floor<days>(start.TimePoint());
    const seconds ofMonths = sys_days(year_month_day(day) + months(drop.DropIntervalMonths)) - day;
    return start + ofMonths.count() + drop.TotalDropIntervalSeconds();
}

// The player's standing with a drop. While no interval runs, NextDropDate is the present moment. An interval
// that ends much later than one that begins now comes from a wrong clock, and doesn't count.
PlayFab::DropPlayerData StandingOf(BackendCall& call, const InventoryAsset& item) {
    auto row = call.Data.Query("SELECT refill, remaining FROM drops WHERE account = ? AND item = ?",
                               call.Player, item.AssetIdString());
    constexpr int64_t LongestMonth = 4 * 24 * SecondsPerHour;  // beyond the shortest
    const auto isRunning = [&](int64_t end) {
        return call.Now.Seconds < end && end <= EndOfInterval(call.Now, item.Drop).Seconds + LongestMonth;
    };
    if (row.Next() && (item.Drop.IsDropOnceOnly || isRunning(row.Number(0))))
        return {item.AssetIdString(), {row.Number(0)}, int(row.Number(1))};
    return {item.AssetIdString(), call.Now, item.Drop.IsDropOnceOnly ? 1 : item.Drop.DropsPerInterval};
}

// The latest claims that were granted, one to a line, the last one first. Several are kept: a claim whose
// answer got lost is sent again, and the player's other devices may have had theirs meanwhile.
std::string GrantedClaims(BackendCall& call, const std::string& drop) {
    auto row = call.Data.Query("SELECT claim FROM drops WHERE account = ? AND item = ?", call.Player, drop);
    return row.Next() ? row.Text(0) : "";
}

std::string WithClaim(const std::string& claims, const std::string& claim) {
    constexpr size_t MostKept = 20;
    if (claim.empty()) return claims;
    size_t end = 0;
    for (size_t kept = 1; kept < MostKept && end < claims.size(); ++kept)
        end = std::min(claims.find('\n', end), claims.size() - 1) + 1;
    return claim + '\n' + claims.substr(0, end);
}

PlayFab::DropStatusPlayFab UpdateDrop(BackendCall& call, const PlayFab::UpdateDropParams& request) {
    using Result = PlayFab::DropResult;
    constexpr size_t LongestClaim = 64;
    Require(request.Claim.size() <= LongestClaim, InvalidRequest, "the claim's name is too long");
    RequireVersion(request.CatalogVersion);
    const auto& item = Get<InventoryAsset>(request.ItemId);
    Require(item.Type == InventoryItemType::Drop, NotAllowed, "that is no drop");
    PlayFab::DropPlayerData standing = StandingOf(call, item);
    PlayerHoldings holdings(call);
    const std::string claims = GrantedClaims(call, request.ItemId);
    const bool isGranted =
        !request.Claim.empty() && Common::Contains(Common::Split(claims, '\n'), request.Claim);
    Result result = request.Grant && !isGranted ? Result::Granted : Result::Available;
    if (standing.DropsRemaining <= 0)
        result = item.Drop.IsDropOnceOnly ? Result::NotAvailable : Result::NoDropsRemaining;
    if (result == Result::Granted) {
        if (standing.NextDropDate <= call.Now) standing.NextDropDate = EndOfInterval(call.Now, item.Drop);
        --standing.DropsRemaining;
        call.Data.Run("REPLACE INTO drops VALUES (?, ?, ?, ?, ?)", call.Player, standing.DropId,
                      standing.NextDropDate.Seconds, standing.DropsRemaining,
                      WithClaim(claims, request.Claim));
        holdings.Grant(item);
    }
    const int64_t milliseconds = (standing.NextDropDate.Seconds - call.Now.Seconds) * 1000;
    return {{standing, DropOf(item), int(std::clamp<int64_t>(milliseconds, 0, INT32_MAX)), result},
            holdings.GrantedItems,
            holdings.GrantedCurrency};
}

// Whether the player has earned the item: a signet or amulet by its statistic for any clan, an achievement by
// owning its item.
bool HasEarned(BackendCall& call, const InventoryAsset& item) {
    const auto* loadoutItem = GameDatabase::Lookup<LoadoutItemAsset>(item.InGameAsset);
    if (!loadoutItem) return PlayerHoldings(call).Owns(item);
    return std::ranges::any_of(All<ClanAsset>(), [&](const ClanAsset* clan) {
        return call.Data.Number("SELECT value FROM statistics WHERE account = ? AND name = ?", call.Player,
                                loadoutItem->GetUnlockUserStatKey(clan->AssetId())) >=
               loadoutItem->Data.UnlockCount();
    });
}

PlayFab::UnlockItemResult UnlockItem(BackendCall& call, const PlayFab::UnlockItemParams& request) {
    RequireVersion(request.CatalogVersion);
    const auto& item = Get<InventoryAsset>(request.ItemId);
    Require(item.Unlock.IsEnabled, NotAllowed, "that can't be unlocked");
    const auto* rewarded = GameDatabase::LookupWhere<InventoryAsset>(
        [&](const InventoryAsset& each) { return each.UnlockRewardBundle == item.AssetId(); });
    Require(!rewarded || HasEarned(call, *rewarded), NotAllowed, "that hasn't been earned");
    PlayerHoldings holdings(call);
    const auto isOwned = [&](const InventoryBundleItem& part) {
        return holdings.Owns(Get<InventoryAsset>(part.Item));
    };
    if (item.Unlock.UnlockBundleOnceOnly && std::ranges::any_of(item.Bundle.Items, isOwned)) return {};
    if (!call.Data.Run("INSERT OR IGNORE INTO unlocks VALUES (?, ?) RETURNING 1", call.Player,
                       item.AssetIdString()))
        return {};
    holdings.Grant(item);
    PlayFab::UnlockItemResult result{.Unlocked = true, .GrantedItems = holdings.GrantedItems};
    if (!result.GrantedItems.empty()) result.Item = result.GrantedItems.front();
    return result;
}

BrawlRulesData GetBrawlHouseRules(BackendCall& call, const PlayFab::EmptyRecord&) {
    const std::vector<BrawlRulesData>& brawls = call.Operator.WeeklyBrawls;
    if (call.Operator.BrawlRules || brawls.empty())
        return call.Operator.BrawlRules.value_or(BrawlRulesData{-1, "", "", {}});
    constexpr int64_t FirstMonday = 4 * 24 * SecondsPerHour, Week = 7 * 24 * SecondsPerHour;
    const int64_t since = call.Now.Seconds - FirstMonday;
    BrawlRulesData brawl = brawls[size_t(since / Week) % brawls.size()];
    brawl.NextUpdate = int(Week - since % Week) * 1000;
    return brawl;
}

BackendOperation::Task ReadCloudScript(const std::string& json) {
    static const BackendOperations functions{
        {"ExchangeItem", BackendOperation::Of(&ExchangeItem)},
        {"GetBrawlHouseRules", BackendOperation::Of(&GetBrawlHouseRules)},
        {"GetSaleStores", BackendOperation::Of(&GetSaleStores)},
        {"TakeShare", BackendOperation::Of(&TakeShare)},
        {"Transmog", BackendOperation::Of(&Transmog)},
        {"TriggerStoreOffer", BackendOperation::Of(&TriggerStoreOffer)},
        {"UnlockItem", BackendOperation::Of(&UnlockItem)},
        {"UpdateDrop", BackendOperation::Of(&UpdateDrop)}};
    const auto request = BackendOperation::RequestIn<PlayFab::ExecuteCloudScriptRequest>(json);
    const auto function = functions.find(request.FunctionName);
    if (function == functions.end())
        return [](BackendCall&) -> std::string { throw PlayFabError{NotFound, "no such function"}; };
    const std::string& parameter = request.FunctionParameter;
    return [task = function->second.Read(parameter.empty() ? "{}" : parameter)](BackendCall& call) {
        const PlayFab::ExecuteCloudScriptResult result{task(call)};
        return Common::ToJson(result);
    };
}

}  // namespace
}  // namespace BackendCatalog

BackendOperations EconomyOperations() {
    using namespace BackendCatalog;
    BackendOperations operations = OperationsOf(&GetCatalogItems, &GetStoreItems, &GetUserInventory,
                                                &PurchaseItem, &UnlockContainerInstance);
    operations[PlayFab::ExecuteCloudScriptRequest::Operation] = {&ReadCloudScript};
    return operations;
}

}  // namespace Veskaran::VantleCommon
