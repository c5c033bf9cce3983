/*
 * Declares the one call that registers the feed's components with Vantle.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterFeedComponents();

}  // namespace Veskaran::QuorvelVantle
