/*
 * Declares the call that registers every step kind as a component.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterSequenceElements();

}  // namespace Veskaran::QuorvelVantle
