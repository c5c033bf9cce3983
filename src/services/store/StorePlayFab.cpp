/*
 * Loads the entries and prices from PlayFab, buys entries for the game's currencies and starts
 * timed offers. A load goes through the inventory, the list of sales, one listing after another
 * and then LoadPlatform, where a derived store sets its real-money prices; it ends in
 * OnLoadComplete or OnLoadFailed. The main store's listing makes the entries, and the sales'
 * listings change them. The catalog must be loaded before that, because listings are matched
 * against it. Offers triggered here are kept in _triggeredOffers beside those of the account's
 * data.
 */
#include "services/store/StorePlayFab.h"

#include <algorithm>
#include <cmath>

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/util/Guid.h"
#include "services/account/Account.h"
#include "services/economy/LoggedFailure.h"
#include "services/playfab/AccountModels.h"
#include "services/store/Catalog.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

PriceData PriceOf(const PlayFab::StoreItem& listed, const CatalogItem& reference, const std::string& code,
                  float multiplier) {
    const auto in = [&](const PlayFab::Prices& prices) {
        return prices.contains(code) ? float(prices.at(code)) * multiplier : 0;
    };
    // Without a listed price there is none, which also keeps the division below from 0. A listing
    // of 750 against 1000 in the catalog gives 1000 as the initial price and 250 * 100 / 1000 = 25
    // percent. Taking the larger as the initial price keeps the discount from going below 0.
    PriceData price{.FinalPrice = in(listed.VirtualCurrencyPrices)};
    if (!price.IsPresent()) return {};
    price.InitialPrice = std::max(price.FinalPrice, in(reference.VirtualCurrencyPrices));
    price.Discount = int(std::lrint((price.InitialPrice - price.FinalPrice) * 100 / price.InitialPrice));
    return price;
}

// A phone's shop knows only what is paid now, so the discount is that of the price in dollars.
void RefreshDiscountPricing(StoreItem& item) {
    PriceData& price = item.PriceLocalized;
    if (!price.IsPresent()) return;
    // The cap keeps the divisor above 0. A price of 7.50 at 25 percent gives 7.50 / 0.75 = 10 as
    // the initial price.
    price.Discount = std::min(item.PriceVirtualUSD.Discount, 99);
    price.InitialPrice = price.FinalPrice / (1 - float(price.Discount) / 100);
}

bool HasPartOf(const Inventory& inventory, const InventoryAsset& asset) {
    if (inventory.OwnsItem(&asset)) return true;
    // One owned part is enough for a bundle, but parts that aren't available, or are bundles
    // themselves, don't count.
    return asset.Type == InventoryItemType::Bundle &&
           std::ranges::any_of(asset.Bundle.Items, [&](const InventoryBundleItem& entry) {
               const InventoryAsset* part = FindInventoryAsset(entry.Item);
               return part && part->Availability.IsAvailable() && part->Type == InventoryItemType::Item &&
                      inventory.OwnsItem(part);
           });
}

}  // namespace

std::string StorePlayFab::GetStoreName(Common::PlatformType platform) {
    return CatalogPlayFab::CatalogVersion(platform);
}

void StorePlayFab::Initialize(Catalog& catalog, Inventory& inventory) {
    StoreCommon::Initialize(catalog, inventory);
    Account::Current().EventLogin.Add(this, &StorePlayFab::ForgetOffers);
}

// Loading.

Vantle::Routine StorePlayFab::LoadCoroutine() {
    if (!std::exchange(_isLoading, true)) StartRoutine(LoadStores());
    while (_isLoading) co_await Vantle::NextFrame();
}

Vantle::Routine StorePlayFab::LoadStores() {
    // Ownership and free claims decide what is offered, so the inventory comes first; without it
    // the load fails.
    if (!_inventory->IsLoaded()) co_await _inventory->LoadCoroutine();
    if (!_inventory->IsLoaded()) co_return OnLoadFailed();
    const auto onSales = [this](const std::string& answer) {
        // An unreadable answer counts as no sales. The main store goes to the front, because
        // LoadListings reads index 0 as the one that makes the entries.
        auto sales = ParseJson<PlayFab::SaleStoresData>(answer).value_or(PlayFab::SaleStoresData());
        sales.SaleStores.insert(sales.SaleStores.begin(), PlayFab::SaleStore{StoreName()});
        LoadListings(sales.SaleStores, 0, {});
    };
    PlayFab::EmptyRecord none;
    PlayFabClient::CallScriptForText(this, "GetSaleStores", none, onSales,
                                     LoggedFailure([this] { OnLoadFailed(); }));
}

void StorePlayFab::LoadListings(std::vector<PlayFab::SaleStore> stores, size_t index, StoreItems items) {
    // The former entries are replaced only once every listing has arrived, so a failure on the way
    // leaves them in place.
    if (index == stores.size()) {
        _lastLoadTime = Time::RealTimeSinceStart();
        _allInventoryItems = std::move(items);
        return LoadPlatform([this] { OnLoadComplete(); }, [this] { OnLoadFailed(); });
    }
    // The callback owns copies of both lists, and is mutable so that ReadMainStore can add to its
    // own. The copies share the entries, so a sale changes them for all.
    const auto onListing = [=, this](const PlayFab::GetStoreItemsResult& listing) mutable {
        if (index == 0)
            ReadMainStore(listing, items);
        else
            ReadSaleStore(stores[index], listing, items);
        LoadListings(stores, index + 1, items);
    };
    PlayFabClient::Call(this,
                        PlayFab::GetStoreItemsRequest{CatalogPlayFab::CatalogVersion(), stores[index].Name},
                        onListing, LoggedFailure([this] { OnLoadFailed(); }));
}

void StorePlayFab::ReadMainStore(const PlayFab::GetStoreItemsResult& listing, StoreItems& items) const {
    for (const PlayFab::StoreItem& listed : listing.Store) {
        const StoreItemAsset* asset = FindAssetByInventoryAssetId(listed.ItemId);
        // SetPrices uses the catalog item without a check, so a listed id that the catalog lacks
        // is skipped here.
        if (!asset || !_catalog->FindItem(listed.ItemId)) continue;
        StoreItem& item = *items.emplace_back(std::make_shared<StoreItem>(*this, *asset));
        if (!listed.CustomData.empty())
            item.Config = ParseJson<StoreItemConfig>(listed.CustomData).value_or(item.Config);
        SetPrices(item, listed, StoreName());
    }
}

void StorePlayFab::ReadSaleStore(PlayFab::SaleStore sale, const PlayFab::GetStoreItemsResult& listing,
                                 const StoreItems& items) const {
    if (listing.MarketingData)
        if (const auto data = ParseJson<PlayFab::SaleStoreCustomData>(listing.MarketingData->Metadata))
            sale.CustomData = data;
    // Such a sale runs from the player's own start: 48 hours end 172800 seconds after the account
    // was created.
    if (sale.CustomData && sale.CustomData->Trigger == PlayFab::SaleStoreTrigger::FirstLogin)
        sale.ExpiryDate =
            (Account::Current().DateCreated + int64_t(sale.CustomData->HoursAvailable) * 3600).ToString();
    for (const PlayFab::StoreItem& listed : listing.Store)
        for (const StoreItemPtr& item : items) {
            if (item->Asset->InventoryItemAsset()->AssetName() != listed.ItemId) continue;
            item->Config.DiscountExpiryDate = sale.ExpiryDate;
            item->Config.IsForceFeatured = true;
            SetPrices(*item, listed, sale.Name);
        }
}

void StorePlayFab::SetPrices(StoreItem& item, const PlayFab::StoreItem& listed,
                             const std::string& storeId) const {
    const CatalogItem& reference = *_catalog->FindItem(listed.ItemId);
    // The store goes with the prices, since a purchase names the one that listed them. A currency
    // missing from this listing loses its price, even if an earlier one had it.
    item.StoreId = storeId;
    // Real money is listed in hundredths: 499 becomes 4.99.
    item.PriceVirtualUSD = PriceOf(listed, reference, RealMoneyCode, 0.01f);
    item.PriceVirtualUSD.Currency = &Common::Currencies::GetCurrencyByCode("USD");
    item.PriceHardCurrency = PriceOf(listed, reference, HardCurrencyCode, 1);
    item.PriceSoftCurrency = PriceOf(listed, reference, SoftCurrencyCode, 1);
}

void StorePlayFab::OnLoadComplete() {
    _isLoading = false;
    _isLoaded = true;
    // The order matters: discounts need the prices that LoadPlatform has set, availability asks
    // whether there is a price, and listeners should find the finished list.
    for (const StoreItemPtr& item : _allInventoryItems) RefreshDiscountPricing(*item);
    RefreshInventoryAvailability();
    Events::LoadComplete.Raise();
}

void StorePlayFab::OnLoadFailed() {
    _isLoading = false;
    Events::LoadFailed.Raise();
}

// Buying.

void StorePlayFab::PurchaseItemInternal(StoreItemPtr item, CurrencyType currency) {
    const bool isHard = currency == CurrencyType::Shards;
    const int price = int((isHard ? item->PriceHardCurrency : item->PriceSoftCurrency).FinalPrice);
    const InventoryAsset* sold = item->Asset->InventoryItemAsset();
    if (!sold) return Events::PurchaseFailed.Raise(item, currency);
    const auto onBought = [=, this](const PlayFab::PurchaseItemResult&) {
        _inventory->Load();
        Events::PurchaseConfirmed.Raise(item, currency);
    };
    // The new id marks this one purchase; findClaim looks for it among the player's statistics.
    const PlayFab::PurchaseItemRequest request{CatalogPlayFab::CatalogVersion(),
                                               item->StoreId,
                                               sold->AssetIdString(),
                                               isHard ? HardCurrencyCode : SoftCurrencyCode,
                                               price,
                                               Common::NewGuid()};
    const auto tell = [=](bool isPaid) {
        (isPaid ? Events::PurchaseConfirmed : Events::PurchaseFailed).Raise(item, currency);
    };
    // If only the answer got lost, the price has been paid, and the player must not be led to pay it again.
    const auto findClaim = [=, self = Vantle::WeakReference<StorePlayFab>(this)] {
        const auto onStatistics = [=](const PlayFab::GetPlayerStatisticsResult& result) {
            const std::string claim = PlayFab::UpdatePlayerStatisticsRequest::ClaimKey + request.Claim;
            // A statistic named after the claim is the proof of payment; its value doesn't matter.
            tell(std::ranges::count(result.Statistics, claim, &PlayFab::StatisticValue::StatisticName) > 0);
        };
        if (self)
            PlayFabClient::Call(self.Target(), PlayFab::GetPlayerStatisticsRequest{}, onStatistics,
                                LoggedFailure([=] { tell(false); }));
    };
    const auto onError = [=, this](const PlayFabError& error) {
        // Only an unavailable service leaves the outcome open; for other errors no claim is looked
        // up.
        const bool isUnanswered = error.Error == PlayFabErrorCode::ServiceUnavailable;
        RefusedUse(*_inventory, [=] { isUnanswered ? findClaim() : tell(false); })(error);
    };
    PlayFabClient::Call(this, request, onBought, onError);
}

// Timed offers.

std::optional<StoreOffer> StorePlayFab::GetOffer(const StoreItemAsset& asset) const {
    using Offers = std::map<std::string, StoreOffer>;
    // Offers triggered here come first, as the account's data may be older. One that has run out
    // is returned as well.
    for (const Offers& offers :
         {_triggeredOffers, Account::Current().GetUserReadonlyData<Offers>("StoreOffers")})
        if (const auto found = offers.find(asset.AssetIdString()); found != offers.end())
            return found->second;
    return std::nullopt;
}

bool StorePlayFab::TriggerOffer(const StoreItemAsset* asset, std::function<void(const StoreOffer&)> onDone,
                                PlainAction onFailed) {
    // Since GetOffer also finds expired offers, an asset on record gets no second one.
    if (!asset || !asset->IsTimedOffer || !Account::Current().IsLoggedIn() || GetOffer(*asset)) return false;
    if (asset->InventoryItemAsset() && HasPartOf(*_inventory.Target(), *asset->InventoryItemAsset()))
        return false;
    const auto onResult = [=, this](const std::string& answer) {
        if (OnTriggerOffer(*asset, answer)) {
            // GetOffer can be dereferenced because OnTriggerOffer stored the offer before
            // returning true.
            if (onDone) onDone(*GetOffer(*asset));
            Events::OfferStatusChanged.Raise();
        } else if (onFailed) {
            onFailed();
        }
    };
    PlayFab::TriggerStoreOfferParams params{asset->AssetIdString(),
                                            int64_t(asset->TimedOfferHoursDuration) * 3600};
    PlayFabClient::CallScriptForText(this, "TriggerStoreOffer", params, onResult, LoggedFailure(onFailed));
    return true;
}

bool StorePlayFab::OnTriggerOffer(const StoreItemAsset& asset, const std::string& answer) {
    const auto result = ParseJson<PlayFab::TriggerStoreOfferResult>(answer);
    // An offer that isn't new is stored as well, so that the next TriggerOffer stops at GetOffer
    // without asking the server.
    if (result) _triggeredOffers[asset.AssetIdString()] = result->Offer;
    if (result && result->NewOffer) return true;
    Log::Error(answer.empty() ? "No offer returned"
               : !result      ? "Offer returned was invalid format"
                              : "Offer was found, but was not new");
    return false;
}

void StorePlayFabTest::LoadPlatform(PlainAction onLoad, PlainAction) {
    // With no shop to ask, the dollar price, currency included, serves as the local one. onLoad
    // runs at once, inside the call.
    for (const StoreItemPtr& item : _allInventoryItems) item->PriceLocalized = item->PriceVirtualUSD;
    onLoad();
}

}  // namespace Veskaran::VantleCommon
