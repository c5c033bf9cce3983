/*
 * Declares the call that registers the store's component types.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterStoreComponents();

}  // namespace Veskaran::QuorvelVantle
