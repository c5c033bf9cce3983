#include "client/hud/feed/FeedLedger.h"

#include "client/hud/feed/FeedWords.h"
#include "common/text/Format.h"
#include "common/util/ListExtensions.h"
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
    Account* account = Common::FindBy(_accounts, owner, &Account::Owner);
    if (!account) account = &_accounts.emplace_back(Account{owner, {}});
    if (!account->Changes.empty()) account->Changes += ", ";
    account->Changes += FeedWords::OfChange(stat, change);
    if (!cause.empty()) account->Changes += Common::Format(" ({0})", cause);
}

std::vector<const Creature*> FeedLedger::Owners() const {
    std::vector<const Creature*> owners;
    for (const Account& account : _accounts)
        if (!IsHidden(*account.Owner)) owners.push_back(account.Owner);
    return owners;
}

std::string FeedLedger::Words() const {
    std::string words;
    for (const Account& account : _accounts)
        words += (words.empty() ? "" : "; ") + FeedWords::Of(account.Owner) + ": " + account.Changes;
    return words;
}

}  // namespace Veskaran::QuorvelVantle
