#pragma once

#include <string>
#include <vector>

#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelVantle {

// What creatures have gained and lost, until a line of the log tells it.
class FeedLedger {
public:
    // The cause is the name of a card, ring, amulet or power, if one is to be named.
    void Add(const QuorvelEngine::Creature* owner, QuorvelEngine::CreatureStatsType stat, int change,
             std::string_view cause = "");
    bool IsEmpty() const { return _accounts.empty(); }
    // Those whose line it is. Nobody owns the Prestige of a hidden hero, which everybody sees.
    std::vector<const QuorvelEngine::Creature*> Owners() const;
    // Such as "Hroar: −2 Health, +1 Prestige; Hroar (Copper Ring): +1 Gold; Tova: −1 Health".
    std::string Words() const;

private:
    struct Account {
        const QuorvelEngine::Creature* Owner;
        std::string Cause, Changes;
    };
    std::vector<Account> _accounts;
};

}  // namespace Veskaran::QuorvelVantle
