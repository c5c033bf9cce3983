/*
 * Declares the one call that registers the card components.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterCardComponents();

}  // namespace Veskaran::QuorvelVantle
