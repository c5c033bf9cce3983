#pragma once

#include "engine/core/SimpleTransaction.h"
#include "vantle/core/Routine.h"

namespace Veskaran::QuorvelVantle {

// Sends a message whose last argument is a new transaction, and waits for whoever accepts that.
template <class Message, class... Arguments>
Vantle::Routine SendAndWait(Arguments... arguments) {
    const QuorvelEngine::TransactionPtr transaction = QuorvelEngine::SimpleTransaction::Create([] {});
    Message::Send(arguments..., transaction, LogTag::GameplayVisualization);
    while (transaction->Accepted() && !transaction->Completed()) co_await Vantle::NextFrame();
}

}  // namespace Veskaran::QuorvelVantle
