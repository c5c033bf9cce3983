#pragma once

#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"
#include "engine/presenter/QuickRoll.h"

namespace Veskaran::QuorvelEngine {

// Takes the running peril challenge from state to state, on every peer as the match events tell it. A screen
// that shows a state accepts its transaction and completes it when it is done; every other state goes by
// quickly.
class PerilDriver {
public:
    struct Message {
        // Before the rules enter a state, so that a screen can watch them build the dice pool, and after.
        // Both carry the same transaction.
        struct PreparePerilState
            : Common::IMessage<PreparePerilState,
                               void(PerilChallengeState state, TransactionPtr stateTransaction)> {};
        struct StartPerilState : Common::IMessage<StartPerilState, void(PerilChallengeState state,
                                                                        TransactionPtr stateTransaction)> {};
    };

    explicit PerilDriver(Pump& pump);
    ~PerilDriver() { Stop(); }

private:
    void OnAdvanceToNextPerilState(TransactionPtr transaction);
    void OnPerilChallengeResolve(PerilChallengeResult result, TransactionPtr transaction);
    void Stop();

    Pump& _pump;
    QuickRoll _roll{_pump};
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine
