#pragma once

#include <chrono>

#include "services/store/Store.h"

// What the store's widgets say about an entry.
namespace Veskaran::QuorvelVantle {

using QuorvelEngine::StoreCategoryAsset;
using VantleCommon::Store;
using VantleCommon::StoreItem;
using VantleCommon::StoreItemPtr;
using VantleCommon::StoreItems;

// On a platform without a store, one that offers nothing.
Store& CurrentStore();
// Whether the player may go to the store. What has been loaded stays when he signs out, and can't be bought
// then.
bool IsStoreOpenToPlayer();
// Whether the account would be lost with the player's phone. Such an account gets no daily gift.
bool IsAccountAtRisk();

// What the player gets: of a free entry, the thing that its drop holds. Null for a mere teaser.
const QuorvelEngine::InventoryAsset* GoodsOf(const StoreItem& item);
bool IsLockedByPrologue(const StoreItem& item);
// In percent, of the first price that is reduced; 0 when none is.
int ShownDiscount(const StoreItem& item);
const VantleCommon::PriceData& PriceIn(const StoreItem& item, Store::CurrencyType currency);
// As a label shows it, with the currency's icon.
std::string PriceWithIcon(float price, Store::CurrencyType currency);
// How many of its first thing a bundle holds; 1 for anything else.
int BundleQuantity(const StoreItem& item);

// Until its offer or its discount ends; nothing when neither does.
std::optional<std::chrono::seconds> TimeLeft(const StoreItem& item);
// Both are empty when too little is left to be worth a countdown.
std::string FormatCellCountdown(std::chrono::seconds left);
std::string FormatButtonCountdown(std::chrono::seconds left);

}  // namespace Veskaran::QuorvelVantle
