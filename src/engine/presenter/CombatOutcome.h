#pragma once

#include <functional>
#include <vector>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

// Brings the result of a combat to the board: the strikes with their damage, then the deaths, then the end of
// a defender who has nowhere to go.
class CombatOutcome {
public:
    struct Message {
        struct Result : Common::IMessage<Result, void(CombatResult* result)> {};
        // Before the first strike, after the second, and when the dead have fallen. The outcome waits for
        // whoever accepts.
        struct PrepareToStrike : Common::IMessage<PrepareToStrike, void(TransactionPtr transaction)> {};
        struct StrikesComplete : Common::IMessage<StrikesComplete, void(TransactionPtr transaction)> {};
        struct DeathsComplete : Common::IMessage<DeathsComplete, void(TransactionPtr transaction)> {};
        // The view of the striker completes the damage when the blow lands, and the strike when it is over.
        struct Attack : Common::IMessage<Attack, void(Creature* striker, Creature* victim, int healthChange,
                                                      TransactionPtr strikeTransaction,
                                                      TransactionPtr damageTransaction)> {};
        struct ApplyBattleResultComplete
            : Common::IMessage<ApplyBattleResultComplete, void(TransactionPtr transaction)> {};
    };

    explicit CombatOutcome(Pump& pump) : _pump(pump) {}
    ~CombatOutcome() { Abort(); }

    // Accepts the transaction, and completes it at the end.
    void Apply(CombatResult* result, TransactionPtr applied);
    void Abort();

private:
    // Each step begins when all that the last one set off is complete.
    void RunNextStep();
    TransactionPtr Await(std::function<void()> action = nullptr);

    template <class HoldPoint>
    void Announce();
    void StrikeFirst() { Strike(_firstVictim); }
    void StrikeSecond() { Strike(OpponentOf(_firstVictim)); }
    void ProcessDeaths();
    void RoutDefender();
    void KillRoutedDefender();
    void Complete();

    Creature* OpponentOf(const Creature* fighter) const {
        return fighter == _attacker ? _defender : _attacker;
    }
    bool IsFallenKing(const Creature* creature) const;
    void Strike(Creature* victim);
    void BeginDeath(Creature* creature, bool processEffects);

    Pump& _pump;
    CombatResult* _result = nullptr;
    Creature* _attacker = nullptr;
    Creature* _defender = nullptr;
    Creature* _firstVictim = nullptr;
    TransactionPtr _applied;
    size_t _nextStep = 0;
    std::vector<TransactionPtr> _awaited;
};

}  // namespace Veskaran::QuorvelEngine
