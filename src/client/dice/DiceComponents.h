/*
 * Declares the one call that registers the dice's components.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterDiceComponents();

}  // namespace Veskaran::QuorvelVantle
