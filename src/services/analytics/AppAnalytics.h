/*
 * Declares the listener for what happens outside the course of a match, and the filter that keeps
 * repeated errors from flooding it. AppAnalytics subscribes in its constructor and has no other
 * public method, so it works purely by callbacks that write to the controller it was given. The
 * Step of a templated handler is fixed when it is registered.
 */
#pragma once

#include <set>

#include "assets/Forward.h"
#include "common/logging/LogTag.h"
#include "common/messaging/MessageRegister.h"
#include "services/account/Account.h"
#include "services/analytics/AnalyticsEvent.h"
#include "services/store/Store.h"

namespace Veskaran::Analytics {

class AnalyticsController;

// Lets each thing through once, and only so many of them in a run.
class FirstFew {
public:
    // Counts distinct keys, not calls.
    static constexpr size_t Most = 11;

    // The size is tested first, so once the set is full it stops growing and even new keys are
    // refused. A key seen before fails at the insertion and takes no further place.
    bool Admits(const std::string& key) { return _seen.size() < Most && _seen.insert(key).second; }

private:
    std::set<std::string> _seen;
};

// Turns what the log, the account, the inventory and the store announce into events.
class AppAnalytics : public Vantle::Trackable {
public:
    // What goes beyond these limits is left out of the event; the event itself is still recorded.
    static constexpr size_t MaxErrorLines = 25, MaxConsumedItems = 5;

    explicit AppAnalytics(AnalyticsController& controller);

private:
    using Outcome = VantleCommon::Account::AccountOutcome;
    using CurrencyType = VantleCommon::Store::CurrencyType;

    void OnLogError(LogTag tag, LogErrorType type, const std::string& text);
    void OnCrash(std::time_t crashTime, const std::string& crashLog);

    template <EventType Step>
    void OnAccountStepStart();
    template <EventType Step>
    void OnAccountStepEnd(Outcome outcome, const std::string& error);
    void OnAuthenticate();
    void OnLogin();
    void OnLoginFailed(Outcome outcome, const std::string& error);

    template <EventType Step>
    void OnPurchase(const VantleCommon::StoreItemPtr& item, CurrencyType currency);
    AnalyticsEvent& RecordItem(const VantleCommon::InventoryItem& item,
                               VantleCommon::ItemGrantedSource source);
    void OnItemGranted(const VantleCommon::InventoryAddedItem& added, VantleCommon::ItemGrantedSource source);
    void OnItemsExchanged(const QuorvelEngine::InventoryAsset*, const VantleCommon::InventoryAddedItem& added,
                          const VantleCommon::InventoryItems& consumed);
    void OnUnlocked(const QuorvelEngine::LoadoutItemAsset* item, int countBefore);

    // Held by reference, so the controller must outlive this object.
    AnalyticsController& _controller;
    // Never cleared, so its limit holds for as long as this object lives.
    FirstFew _previousErrors;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::Analytics
