#pragma once

#include "client/prologue/steps/TriggerSequenceElement.h"

namespace Veskaran::QuorvelVantle {

// A trigger that takes time accepts the transaction, and completes it when it is done.
using SequenceTriggerDelegate = void (*)(TriggerSequenceElement& step,
                                         const QuorvelEngine::TransactionPtr& done);

// What each trigger does. One that misses its hero, tile or view does nothing.
struct SequenceTriggerDelegates {
    // Null for a trigger without a handler.
    static SequenceTriggerDelegate Find(SequenceTrigger trigger);
};

}  // namespace Veskaran::QuorvelVantle
