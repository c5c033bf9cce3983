/*
 * Collects stat changes as text, in one account for each pair of creature and cause, until they
 * are read out together. A change is put into words as soon as it is added, so amounts are not
 * summed: +2 and then −1 of one stat stay two entries. Accounts keep the order in which they were
 * opened.
 */
#include "client/hud/feed/FeedLedger.h"

#include <algorithm>

#include "client/hud/feed/FeedWords.h"
#include "common/text/Format.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {
bool IsHidden(const Creature& creature) {
    return creature.IsConcealedToLocalPlayer() && !creature.IsVisibleToLocalPlayer();
}
}

// Everybody sees the Prestige of all heroes, but nothing else of a hidden one.
void FeedLedger::Add(const Creature* owner, CreatureStatsType stat, int change, std::string_view cause) {
    if (change == 0 || (stat != CreatureStatsType::Prestige && IsHidden(*owner))) return;
    auto account = std::ranges::find_if(
        _accounts, [&](const Account& each) { return each.Owner == owner && each.Cause == cause; });
    // Inserting may move the accounts, so the iterator is taken anew from insert.
    if (account == _accounts.end()) account = _accounts.insert(account, {owner, std::string(cause), {}});
    if (!account->Changes.empty()) account->Changes += ", ";
    account->Changes += FeedWords::OfChange(stat, change);
}

std::vector<const Creature*> FeedLedger::Owners() const {
    std::vector<const Creature*> owners;
    // A creature with accounts for two causes is listed twice.
    for (const Account& account : _accounts)
        if (!IsHidden(*account.Owner)) owners.push_back(account.Owner);
    return owners;
}

std::string FeedLedger::Words() const {
    std::string words;
    for (const Account& account : _accounts) {
        words += (words.empty() ? "" : "; ") + FeedWords::Of(account.Owner);
        if (!account.Cause.empty()) words += Common::Format(" ({0})", account.Cause);
        words += ": " + account.Changes;
    }
    return words;
}

}  // namespace Veskaran::QuorvelVantle
