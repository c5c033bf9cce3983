/*
 * Registers the feed's component types with Vantle in one call, so its callers need none of their
 * headers.
 */
#include "client/hud/feed/StatusFeed.h"
#include "client/hud/feed/StatusFeedGameState.h"
#include "client/hud/feed/StatusFeedLine.h"

namespace Veskaran::QuorvelVantle {

void RegisterFeedComponents() {
    Vantle::RegisterComponents<StatusFeed, StatusFeedLine, StatusFeedScroller, StatusFeedGameState>();
}

}  // namespace Veskaran::QuorvelVantle
