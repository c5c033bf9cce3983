#include "client/match/SendAndWait.h"

namespace Veskaran::QuorvelVantle {

Vantle::Routine WaitWhileHeld(QuorvelEngine::TransactionPtr transaction) {
    while (transaction->Accepted() && !transaction->Completed()) co_await Vantle::NextFrame();
}

}  // namespace Veskaran::QuorvelVantle
