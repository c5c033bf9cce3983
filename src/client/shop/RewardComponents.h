#pragma once

namespace Veskaran::QuorvelVantle {

// Notifications, unlocks and gift barrels.
void RegisterRewardComponents();

}  // namespace Veskaran::QuorvelVantle
