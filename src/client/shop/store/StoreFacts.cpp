#include "client/shop/store/StoreFacts.h"

#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/localised/TimeLeft.h"
#include "common/core/Platform.h"
#include "localisation/StringTable.h"
#include "services/account/Account.h"
#include "services/store/Catalog.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace VantleCommon;
using namespace std::chrono_literals;

Store& CurrentStore() {
    // Shared by the calls that find no store, so that callers needn't check for null.
    static Store none;
    Store* store = MetaGame::Instance()->Service<Store>();
    return store ? *store : none;
}

bool IsStoreOpenToPlayer() { return App::Instance()->IsGDPRCompliant() && CurrentStore().StoreAvailable(); }

bool IsAccountAtRisk() { return Common::Platform::IsMobilePlatform() && !Account::Current().IsRecoverable(); }

const InventoryAsset* GoodsOf(const StoreItem& item) {
    const InventoryAsset* sold = item.Asset->InventoryItemAsset();
    if (!item.IsAvailableForFree()) return sold;
    // A server may give something else than this game's records say.
    const CatalogItem* listed = MetaGame::Instance()->Service<Catalog>()->FindItem(sold->AssetIdString());
    // Guards front() below. A listing without a bundle, or with an empty one, leaves the choice to
    // the asset's own record.
    const bool namesGift = listed && listed->Bundle && !listed->Bundle->BundledItems.empty();
    return namesGift ? FindInventoryAsset(listed->Bundle->BundledItems.front())
                     : item.Asset->ClaimableInventoryItemAsset();
}

bool IsLockedByPrologue(const StoreItem& item) {
    const PrologueAct act = item.Asset->RequiredPrologueAct;
    return act != PrologueAct::None && !PlayerSaveData::Instance()->CheckPrologueActCompleted(act);
}

int ShownDiscount(const StoreItem& item) {
    // The order decides: if the localized price is unreduced and the hard currency price is
    // reduced with a Discount of 20, the result is 20, whatever the soft currency price says.
    for (const PriceData* price : {&item.PriceLocalized, &item.PriceHardCurrency, &item.PriceSoftCurrency})
        if (price->FinalPrice != price->InitialPrice) return price->Discount;
    return 0;
}

const PriceData& PriceIn(const StoreItem& item, Store::CurrencyType currency) {
    if (currency == Store::CurrencyType::Real) return item.PriceLocalized;
    return currency == Store::CurrencyType::Shards ? item.PriceHardCurrency : item.PriceSoftCurrency;
}

std::string PriceWithIcon(float price, Store::CurrencyType currency) {
    // Anything but Shards gets the royals icon, so real money has to be formatted elsewhere, as
    // StoreGridItem::ShowPrice does.
    return Common::Format("[icon=store/{0}]{1}",
                          currency == Store::CurrencyType::Shards ? "shards" : "royals", price);
}

int BundleQuantity(const StoreItem& item) {
    const InventoryAsset* sold = item.Asset->InventoryItemAsset();
    const bool isBundle = sold && sold->Type == InventoryItemType::Bundle && !sold->Bundle.Items.empty();
    return isBundle ? sold->Bundle.Items.front().Quantity : 1;
}

std::optional<std::chrono::seconds> TimeLeft(const StoreItem& item) {
    std::optional<std::chrono::sys_seconds> end;
    // A timed offer that the store doesn't currently list has no end here, even if its discount
    // has an expiry date.
    if (!item.Asset->IsTimedOffer)
        end = item.Config.DiscountExpiryDateTime();
    else if (const auto offer = CurrentStore().GetOffer(*item.Asset))
        end = offer->Expiry.TimePoint();
    if (!end) return std::nullopt;
    // Negative once the end has passed; both formatters below turn that into an empty text.
    return *end - UtcTime::Now().TimePoint();
}

std::string FormatCellCountdown(std::chrono::seconds left) { return left >= 5min ? TimeLeftText(left) : ""; }

std::string FormatButtonCountdown(std::chrono::seconds left) {
    // Whole units, rounded down: 1 h 59 min reads as 1 hour, 59 min 30 s as 59 minutes, and 59 s
    // as nothing.
    if (left >= 1h) return StringTable::Text("UI_TIME_HOURS", int(left / 1h));
    if (left >= 1min) return StringTable::Text("UI_TIME_MINUTES", int(left / 1min));
    return "";
}

}  // namespace Veskaran::QuorvelVantle
