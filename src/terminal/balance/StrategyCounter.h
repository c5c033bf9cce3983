#pragma once

#include <set>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "terminal/balance/Tally.h"

namespace Veskaran::QuorvelEngine {

// Counts which victories the computer players play for, how near they come to the King, what costs
// them Prestige, and whether they stop each other.
class StrategyCounter {
public:
    explicit StrategyCounter(Tally& tally);

private:
    void OnStartTurn(ITurnTaker* turnTaker);
    void OnEndTurn(ITurnTaker* turnTaker);
    void OnPreCombat(Creature* attacker, Creature* defender);
    void OnPlayCardOnCreature(ITurnTaker* cardPlayer, Card* card, Creature* target);
    void OnEnterPalace();
    void OnCombatEnd(CombatResult* result);
    void OnChangePrestige(const CreatureStatsChange& change);
    void OnPerilStart(PerilChallenge* challenge);

    Tally& _tally;
    // The heroes whom the player on turn should stop.
    std::set<const Creature*> _threats;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine
