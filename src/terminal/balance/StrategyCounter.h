#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"
#include "terminal/balance/Tally.h"

namespace Veskaran::QuorvelEngine {

// Counts which victories the computer players play for, how near they come to the King, and what
// costs them Prestige.
class StrategyCounter {
public:
    explicit StrategyCounter(Tally& tally);

private:
    void OnEndTurn(ITurnTaker* turnTaker);
    void OnEnterPalace();
    void OnCombatEnd(CombatResult* result);
    void OnChangePrestige(const CreatureStatsChange& change);
    void OnPerilStart(PerilChallenge* challenge);

    Tally& _tally;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine
