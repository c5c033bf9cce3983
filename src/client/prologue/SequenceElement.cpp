#include "client/prologue/SequenceElement.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(SequenceElement, Time, Index, OverrideSkip)

Vantle::Routine SequenceElement::Process(CustomSequence&) { co_return; }

}  // namespace Veskaran::QuorvelVantle
