/*
 * Declares the one call that registers the component classes for creatures.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterCreatureComponents();

}  // namespace Veskaran::QuorvelVantle
