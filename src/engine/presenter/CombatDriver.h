#pragma once

#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/presenter/CombatOutcome.h"
#include "engine/presenter/QuickRoll.h"

namespace Veskaran::QuorvelEngine {

// Takes the match's combat from state to state, on every peer as the match events tell it. A screen that
// shows a state accepts its transaction and completes it when it is done; every other state goes by quickly.
class CombatDriver {
public:
    struct Message {
        // Before the rules enter a state, so that a screen can watch them build the dice pools, and after.
        // Both carry the same transaction.
        struct PrepareCombatState
            : Common::IMessage<PrepareCombatState, void(CombatState state, TransactionPtr stateTransaction)> {
        };
        struct StartCombatState
            : Common::IMessage<StartCombatState, void(CombatState state, TransactionPtr stateTransaction)> {};
        // All peers have shown the state. The next one follows the transaction.
        struct CompleteCombatState
            : Common::IMessage<CompleteCombatState,
                               void(CombatState state, TransactionPtr completeTransaction)> {};
    };

    explicit CombatDriver(Pump& pump);
    ~CombatDriver() { Stop(); }

private:
    void OnAdvanceToNextCombatState(TransactionPtr transaction);
    void OnCompleteCombatState(TransactionPtr transaction);
    void OnRemoteCombatantReadyToAdvance(CombatState remoteCombatState);
    void OnFinishDiceConfigSync();
    void OnCombatResolve(const CombatRollResult& attackerRollResult,
                         const CombatRollResult& defenderRollResult, TransactionPtr transaction);
    void OnCopyItemPreBattle(InstanceId copierId, InstanceId targetCreatureId, InstanceId itemInstanceId);

    void TakeQuickStep(CombatState state, const TransactionPtr& stateTransaction);
    void Stop();

    Pump& _pump;
    QuickRoll _roll{_pump};
    CombatOutcome _outcome{_pump};
    // The step after the dice pools were shown, until all peers have come so far.
    TransactionPtr _awaitingPeers;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine
