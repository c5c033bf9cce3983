#pragma once

#include "common/logging/LogTag.h"
#include "engine/core/SimpleTransaction.h"
#include "vantle/core/Routine.h"

namespace Veskaran::QuorvelVantle {

// Lasts until whoever has accepted the transaction completes it.
Vantle::Routine WaitWhileHeld(QuorvelEngine::TransactionPtr transaction);

// Sends a message with a new transaction at its end, and lasts as long as a subscriber holds that.
template <class Message, class... Argument>
Vantle::Routine SendAndWait(Argument... argument) {
    auto transaction = QuorvelEngine::SimpleTransaction::Create();
    Message::Send(argument..., transaction, LogTag::GameplayVisualization);
    return WaitWhileHeld(std::move(transaction));
}

}  // namespace Veskaran::QuorvelVantle
