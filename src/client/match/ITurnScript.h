#pragma once

#include <functional>

#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelVantle {

// May take over the start of a turn of the King, his creatures or a computer player: in the prologue, the act
// does. The component is found in the scene.
class ITurnScript {
public:
    using AcceptStartOfTurn = std::function<QuorvelEngine::TransactionPtr()>;

    // True when a script takes it over: then it has asked for the transaction, and completes it when it is
    // done.
    static bool OfferStartOfTurn(QuorvelEngine::ITurnTaker* turnTaker, const AcceptStartOfTurn& accept);

protected:
    ~ITurnScript() = default;

private:
    virtual bool TakeStartOfTurn(QuorvelEngine::ITurnTaker* turnTaker, const AcceptStartOfTurn& accept) = 0;
};

}  // namespace Veskaran::QuorvelVantle
