/*
 * Listens to the error log, crashes, the account, the store, the inventory and unlock messages,
 * and writes what they announce into events held by the AnalyticsController. Authentication and
 * login are spans: a start handler opens an event, and a later success or failure closes it and
 * adds the outcome. The other handlers record an event at once and fill in its fields through the
 * reference they get back. A successful login also sets the controller's personal data, and a
 * failed one clears it.
 */
#include "services/analytics/AppAnalytics.h"

#include "assets/LoadoutItemAsset.h"
#include "common/logging/Log.h"
#include "common/logging/LogService.h"
#include "common/text/Text.h"
#include "common/text/TextHash.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "services/analytics/AnalyticsController.h"
#include "services/ranks/Unlocks.h"

namespace Veskaran::Analytics {

using namespace QuorvelEngine;
using namespace VantleCommon;

namespace {

// The lines of a crash log that are reported, each under its key without the blanks.
constexpr std::string_view CrashLogKeys[] = {
    "Incident Identifier", "CrashReporter Key", "Hardware Model",  "Process",        "Path",
    "Identifier",          "Version",           "Code Type",       "Parent Process", "OS Version",
    "Report Version",      "Exception Type",    "Exception Codes", "Crashed Thread"};

// Empty for an item that is never shown.
std::string ItemObtainedType(const InventoryAsset& asset) {
    // The barrel type is tested before the display type, so a barrel item gets its reward name
    // even if it has no display type.
    if (asset.BarrelType == InventoryBarrelItemType::Special) return "BarrelOpenerReward";
    if (asset.BarrelType == InventoryBarrelItemType::Regular) return "BarrelReceiverReward";
    if (!asset.DisplayTypeAsset()) return "";
    using Type = InventoryDisplayType;
    const Type type = asset.DisplayType();
    // None, Coin and GiftBarrel are not expected here: they are logged and reported as "Error", so
    // the event is still recorded.
    if (type != Type::None && type != Type::Coin && type != Type::GiftBarrel) return NameOf(type);
    Log::Error(LogTag::Analytics, "ItemObtained: Unknown type {0}", type);
    return "Error";
}

// An item without an asset or a display type counts as not opened. A gift barrel counts as opened
// even when CanBeOpened is false.
bool IsOpenedByExchange(const InventoryItemPtr& item) {
    const InventoryDisplayTypeAsset* display = item->Asset() ? item->Asset()->DisplayTypeAsset() : nullptr;
    return display && (display->CanBeOpened || display->Type() == InventoryDisplayType::GiftBarrel);
}

// Sets the three fields even when the item has no price in this currency. They then hold the
// values of a default PriceData, so a purchase event has the same price fields whatever the item
// is sold for.
void SetPrices(AnalyticsEvent& event, const std::string& currency, const PriceData& price, bool isPriced) {
    const PriceData told = isPriced ? price : PriceData();
    event.Set("Price" + currency, told.FinalPrice)
        .Set("OriginalPrice" + currency, told.InitialPrice)
        .Set("Discount" + currency, float(told.Discount));
}

}  // namespace

AppAnalytics::AppAnalytics(AnalyticsController& controller) : _controller(controller) {
    using enum EventType;
    Common::LogService::EventError.Add(this, &AppAnalytics::OnLogError);
    App::EventCrash.Add(this, &AppAnalytics::OnCrash);

    Account& account = Account::Current();
    account.EventAuthenticateStart.Add(this, &AppAnalytics::OnAccountStepStart<SessionAuthenticate>);
    account.EventAuthenticate.Add(this, &AppAnalytics::OnAuthenticate);
    // A failed authentication needs nothing beyond closing its event, so it goes straight to the
    // template. A failed login has its own handler because it must also clear the personal data.
    account.EventAuthenticateFailed.Add(this, &AppAnalytics::OnAccountStepEnd<SessionAuthenticate>);
    account.EventLoginStart.Add(this, &AppAnalytics::OnAccountStepStart<SessionLogin>);
    account.EventLogin.Add(this, &AppAnalytics::OnLogin);
    account.EventLoginFailed.Add(this, &AppAnalytics::OnLoginFailed);

    Store::Events::PurchaseStart.Add(this, &AppAnalytics::OnPurchase<StoreItemPurchaseStart>);
    Store::Events::PurchaseConfirmed.Add(this, &AppAnalytics::OnPurchase<StoreItemPurchaseComplete>);
    Store::Events::PurchaseFailed.Add(this, &AppAnalytics::OnPurchase<StoreItemPurchaseFailed>);
    Inventory::Events::ItemGranted.Add(this, &AppAnalytics::OnItemGranted);
    Inventory::Events::ItemsExchanged.Add(this, &AppAnalytics::OnItemsExchanged);
    _messages.Add<Unlocks::Message::SignetUnlocked>(this, &AppAnalytics::OnUnlocked);
    _messages.Add<Unlocks::Message::AmuletUnlocked>(this, &AppAnalytics::OnUnlocked);
}

// Errors and crashes.

void AppAnalytics::OnLogError(LogTag tag, LogErrorType type, const std::string& text) {
    // The order matters: Admits uses up one of the run's few places, so an error raised before the
    // App exists must be turned away first.
    if (!App::HasInstance() || !_previousErrors.Admits(text)) return;
    const std::optional<GameData> match = GameData::Now();
    AnalyticsEvent& event = _controller.Record(EventType::Error);
    event.Set("ErrorMessageHash", Common::GetStableHashCode(text)).Set("ErrorMessage", text);
    event.Set("LogTag", tag).Set("LogErrorType", type).Include(AppSystemData::Now()).Include(match);
    // Windows line ends are reduced first, so that splitting at the line feed leaves no carriage
    // return at the end of a line.
    const std::string lines = Common::Replace(text, "\r\n", "\n");
    size_t count = 0;
    // Blank lines take no number: "a", an empty line and "b" give ErrorLine01 = a and ErrorLine02
    // = b. Lines past MaxErrorLines get no field of their own, though ErrorMessage still has the
    // whole text.
    for (const std::string_view line : Common::Split(lines, '\n'))
        if (!line.empty() && count < MaxErrorLines)
            event.Set(Common::Format("ErrorLine{0:D2}", ++count), std::string(line));
}

void AppAnalytics::OnCrash(std::time_t crashTime, const std::string& crashLog) {
    AnalyticsEvent& event = _controller.Record(EventType::CrashReport).Set("CrashTime", UtcTime{crashTime});
    // The pieces are views into crashLog, not copies, so values are copied into strings when they
    // are set on the event.
    const std::vector<std::string_view> lines = Common::Split(crashLog, '\n');
    for (const std::string_view key : CrashLogKeys) {
        const std::string start = std::string(key) + ":";
        // The key must open the line and be followed by a colon, so "Identifier" does not match
        // "Incident Identifier: 7". The first match wins, and a key that is not found leaves its
        // field out. A line "OS Version:  12" becomes OSVersion = "12".
        const auto found = std::ranges::find_if(lines, [&](auto line) { return line.starts_with(start); });
        if (found != lines.end())
            event.Set(Common::Replace(std::string(key), " ", ""),
                      std::string(Common::TrimStart(found->substr(start.size()))));
    }
}

// The account.

template <EventType Step>
void AppAnalytics::OnAccountStepStart() {
    // The event stays open until OnAccountStepEnd is called with the same Step, so both
    // registrations in the constructor must name the same one.
    _controller.Open(std::make_unique<MetagameEvent>(Step, AppData::Now()));
}

template <EventType Step>
void AppAnalytics::OnAccountStepEnd(Outcome outcome, const std::string& error) {
    // Close gives null when no event of this step is open; the outcome is then dropped.
    if (AnalyticsEvent* event = _controller.Close(Step))
        event->Set("AccountOutcome", outcome).Set("Error", error);
}

void AppAnalytics::OnAuthenticate() {
    OnAccountStepEnd<EventType::SessionAuthenticate>(Outcome::Success, "");
}

void AppAnalytics::OnLogin() {
    const Account& account = Account::Current();
    _controller.SetPersonalData(PersonalData{account.Id, App::Instance()->DeviceId()});
    // These fields go onto the login event while it is still open, so this must come before
    // OnAccountStepEnd, which closes it. For the user name, email address and display name only
    // their presence is told, not their text.
    if (AnalyticsEvent* login = _controller.FindOpen(EventType::SessionLogin))
        login->Set("IsRecoverable", account.IsRecoverable())
            .Set("IsDeveloper", account.IsDeveloper())
            .Set("IsAuthenticated", account.IsAuthenticated())
            .Set("IsBanned", account.IsBanned())
            .Set("HasUserName", !account.UserName.empty())
            .Set("HasEmail", !account.EmailAddress.empty())
            .Set("HasDisplayName", !account.DisplayName.empty());
    OnAccountStepEnd<EventType::SessionLogin>(Outcome::Success, "");
}

void AppAnalytics::OnLoginFailed(Outcome outcome, const std::string& error) {
    // The personal data is cleared before the failed login's event is closed.
    _controller.SetPersonalData(std::nullopt);
    OnAccountStepEnd<EventType::SessionLogin>(outcome, error);
}

// Purchases and gifts.

template <EventType Step>
void AppAnalytics::OnPurchase(const StoreItemPtr& item, CurrencyType currency) {
    if (!item) return;
    AnalyticsEvent& event = _controller.Record(Step).Set("CurrencyType", currency);
    // The code is set only for an item priced in real money whose currency is known; otherwise the
    // field is absent.
    if (item->IsPricedRealMoney() && item->Currency())
        event.Set("CurrencyCode", item->Currency()->ToString());
    event.Set("ItemId", item->ToString()).Set("StoreId", item->StoreId);
    event.Set("PurchaseableContentType", item->PurchaseableContentType());
    SetPrices(event, "RealCurrency", item->PriceLocalized, item->IsPricedRealMoney());
    // The dollar price follows the real money flag too, so RealCurrency and USD are filled in or
    // left at their defaults together.
    SetPrices(event, "USD", item->PriceVirtualUSD, item->IsPricedRealMoney());
    SetPrices(event, "Shards", item->PriceHardCurrency, item->IsPricedHardCurrency());
    SetPrices(event, "Royals", item->PriceSoftCurrency, item->IsPricedSoftCurrency());
}

// Returns the recorded event so that callers can add to it. Without an asset the type is empty,
// but the asset id is still told.
AnalyticsEvent& AppAnalytics::RecordItem(const InventoryItem& item, ItemGrantedSource source) {
    const std::string type = item.Asset() ? ItemObtainedType(*item.Asset()) : "";
    return _controller.Record(EventType::ItemObtained)
        .Set("ItemObtainedType", type)
        .Set("ItemObtainedSource", source)
        .Set("ItemObtainedAssetId", item.AssetId);
}

void AppAnalytics::OnItemGranted(const InventoryAddedItem& added, ItemGrantedSource source) {
    if (!added.Item) return;
    AnalyticsEvent& event = RecordItem(*added.Item, source);
    // Where the player was is told for drops alone; other sources leave it out.
    if (source == ItemGrantedSource::Drop) event.Include(GameActivity::Now());
}

void AppAnalytics::OnItemsExchanged(const InventoryAsset*, const InventoryAddedItem& added,
                                    const InventoryItems& consumed) {
    if (!added.Item) return;
    // A single openable item among those consumed makes the whole exchange an opening.
    const bool isOpening = std::ranges::any_of(consumed, &IsOpenedByExchange);
    AnalyticsEvent& event = RecordItem(
        *added.Item, isOpening ? ItemGrantedSource::Opening : ItemGrantedSource::Transmogrification);
    // Fields are numbered from 0 and stop at MaxConsumedItems: seven consumed items give
    // ItemConsumedAssetId0 to ItemConsumedAssetId4.
    for (size_t index = 0; index < std::min(consumed.size(), MaxConsumedItems); ++index)
        event.Set(Common::Format("ItemConsumedAssetId{0}", index), consumed[index]->AssetId);
}

// The item's count has risen; this match may have been the one that was still missing.
void AppAnalytics::OnUnlocked(const LoadoutItemAsset* item, int countBefore) {
    const Player* player = BaseGame::HasInstance() ? BaseGame::Instance()->LocalPlayer() : nullptr;
    // A count that had already reached UnlockCount means the item was not unlocked just now. With
    // an UnlockCount of 3, a countBefore of 3 ends here, while 2 goes on to ask whether the
    // conditions are met for the local player's clan.
    if (!player || countBefore >= item->Data.UnlockCount() ||
        !item->HasMetUnlockConditions(player->GameplayRecord()->ClanAssetId()))
        return;
    _controller
        .Record(std::make_unique<CreatureEvent>(EventType::UnlockableObtained, _controller.SessionAnalytics(),
                                                player))
        .Set("UnlockableAssetId", item->AssetIdString())
        .Set("UnlockableType", item->Data.Type);
}

}  // namespace Veskaran::Analytics
