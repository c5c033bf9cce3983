#include "services/store/StorePlayFab.h"

#include <algorithm>
#include <cmath>

#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "services/store/Catalog.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

PriceData PriceOf(const StoreListing::Entry& listed, const CatalogEntry& reference, const std::string& code,
                  float multiplier) {
    const auto in = [&](const CurrencyAmounts& prices) {
        return prices.contains(code) ? float(prices.at(code)) * multiplier : 0;
    };
    PriceData price{.FinalPrice = in(listed.VirtualCurrencyPrices)};
    if (!price.IsPresent()) return {};
    price.InitialPrice = std::max(price.FinalPrice, in(reference.VirtualCurrencyPrices));
    price.Discount = int(std::lrint((price.InitialPrice - price.FinalPrice) * 100 / price.InitialPrice));
    return price;
}

bool HasPartOf(const Inventory& inventory, const InventoryAsset& asset) {
    if (inventory.OwnsItem(&asset)) return true;
    return asset.Type == InventoryItemType::Bundle &&
           std::ranges::any_of(asset.Bundle.Items, [&](const InventoryBundleItem& entry) {
               const InventoryAsset* part = FindInventoryAsset(entry.Item);
               return part && part->Availability.IsAvailable() && part->Type == InventoryItemType::Item &&
                      inventory.OwnsItem(part);
           });
}

}  // namespace

void StorePlayFab::Initialize(Catalog& catalog, Inventory& inventory) {
    Store::Initialize(catalog, inventory);
    EconomyBackend::EventLogin.Add(this, &StorePlayFab::ForgetOffers);
}

// Loading.

Vantle::Routine StorePlayFab::LoadCoroutine() {
    if (!std::exchange(_isLoading, true)) StartRoutine(LoadStores());
    while (_isLoading) co_await Vantle::NextFrame();
}

Vantle::Routine StorePlayFab::LoadStores() {
    if (!_inventory->IsLoaded()) co_await _inventory->LoadCoroutine();
    if (!_inventory->IsLoaded()) co_return OnLoadFailed();
    EconomyBackend::Current().GetSaleStores(WhileAlive(this, [this](const std::vector<SaleStore>* sales) {
        if (!sales) return OnLoadFailed();
        std::vector<SaleStore> stores(1);
        stores.front().Name = CatalogPlayFab::CatalogVersion();
        stores.insert(stores.end(), sales->begin(), sales->end());
        LoadListings(stores, 0, {});
    }));
}

void StorePlayFab::LoadListings(std::vector<SaleStore> stores, size_t index,
                                std::vector<StoreItemPtr> items) {
    if (index == stores.size()) {
        _isLoading = false;
        return OnItemsLoaded(items);
    }
    EconomyBackend::Current().GetStoreItems(stores[index].Name,
                                            WhileAlive(this, [=, this](const StoreListing* listing) {
                                                if (!listing) return OnLoadFailed();
                                                std::vector<StoreItemPtr> read = items;
                                                if (index == 0)
                                                    ReadMainStore(*listing, read);
                                                else
                                                    ReadSaleStore(stores[index], *listing, read);
                                                LoadListings(stores, index + 1, read);
                                            }));
}

void StorePlayFab::ReadMainStore(const StoreListing& listing, std::vector<StoreItemPtr>& items) const {
    for (const StoreListing::Entry& listed : listing.Entries) {
        const GameDatabaseAssetId id(listed.ItemId);
        const auto* asset = GameDatabase::LookupWhere<StoreItemAsset>(
            [&](const StoreItemAsset& entry) { return entry.InventoryItemAssetId == id; });
        if (!asset || !asset->InventoryItemAsset() || !_catalog->FindItem(listed.ItemId)) continue;
        StoreItem& item = *items.emplace_back(std::make_shared<StoreItem>(*_inventory.Target(), *asset));
        if (listed.Config) item.Config = *listed.Config;
        SetPrices(item, listed, CatalogPlayFab::CatalogVersion());
    }
}

void StorePlayFab::ReadSaleStore(SaleStore sale, const StoreListing& listing,
                                 const std::vector<StoreItemPtr>& items) const {
    if (listing.Metadata) sale.CustomData = listing.Metadata;
    if (sale.CustomData && sale.CustomData->Trigger == SaleStoreCustomData::SaleStoreTrigger::FirstLogin) {
        const UtcSeconds end =
            EconomyBackend::Current().DateCreated() + std::chrono::hours(sale.CustomData->HoursAvailable);
        sale.ExpiryDate = std::to_string(std::chrono::milliseconds(end.time_since_epoch()).count());
    }
    for (const StoreListing::Entry& listed : listing.Entries)
        for (const StoreItemPtr& item : items) {
            if (item->Asset->InventoryItemAsset()->AssetName() != listed.ItemId) continue;
            item->Config.DiscountExpiryDate = sale.ExpiryDate;
            item->Config.IsForceFeatured = true;
            SetPrices(*item, listed, sale.Name);
        }
}

void StorePlayFab::SetPrices(StoreItem& item, const StoreListing::Entry& listed,
                             const std::string& storeId) const {
    const CatalogEntry& reference = *_catalog->FindItem(listed.ItemId);
    item.StoreId = storeId;
    item.PriceVirtualUSD = PriceOf(listed, reference, RealMoneyCode, 0.01f);
    item.PriceVirtualUSD.Currency = &Common::Currencies::GetCurrencyByCode("USD");
    item.PriceHardCurrency = PriceOf(listed, reference, HardCurrencyCode, 1);
    item.PriceSoftCurrency = PriceOf(listed, reference, SoftCurrencyCode, 1);
    LoadPlatform(item);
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
    const auto onBought = [=, this](const Holdings* bought) {
        if (!bought) return Events::PurchaseFailed.Raise(item, currency);
        _inventory->Load();
        Events::PurchaseConfirmed.Raise(item, currency);
    };
    EconomyBackend::Current().PurchaseItem(item->StoreId, sold->AssetIdString(),
                                           isHard ? HardCurrencyCode : SoftCurrencyCode, price,
                                           WhileAlive(this, onBought));
}

std::optional<StoreOffer> StorePlayFab::GetOffer(const StoreItemAsset& asset) const {
    for (const auto& offers : {_triggeredOffers, EconomyBackend::Current().StoreOffers()})
        if (const auto found = offers.find(asset.AssetIdString()); found != offers.end())
            return found->second;
    return std::nullopt;
}

bool StorePlayFab::TriggerOffer(const StoreItemAsset* asset, std::function<void(const StoreOffer&)> onDone,
                                PlainAction onFailed) {
    EconomyBackend& backend = EconomyBackend::Current();
    if (!asset || !asset->IsTimedOffer || !backend.IsLoggedIn() || GetOffer(*asset)) return false;
    if (asset->InventoryItemAsset() && HasPartOf(*_inventory.Target(), *asset->InventoryItemAsset()))
        return false;
    const auto onResult = [=, this](const TriggerStoreOfferResult* result) {
        if (result) _triggeredOffers[asset->AssetIdString()] = result->Offer;
        if (result && result->NewOffer) {
            if (onDone) onDone(result->Offer);
            return Events::OfferStatusChanged.Raise();
        }
        if (result) Log::Error("Offer was found, but was not new");
        if (onFailed) onFailed();
    };
    backend.TriggerStoreOffer(asset->AssetIdString(), int64_t(asset->TimedOfferHoursDuration) * 3600,
                              WhileAlive(this, onResult));
    return true;
}

}  // namespace Veskaran::VantleCommon
