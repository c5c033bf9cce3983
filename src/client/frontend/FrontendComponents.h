/*
 * Declares the single call that registers the menus' components.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterFrontendComponents();

}  // namespace Veskaran::QuorvelVantle
