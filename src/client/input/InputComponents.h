/*
 * Declares the one call that registers the input components.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterInputComponents();

}  // namespace Veskaran::QuorvelVantle
