#pragma once

#include <memory>
#include <vector>

namespace Veskaran::VantleCommon {

class NetworkPlayer;

// Messages, caches and lists on the screen keep players who have left.
using NetworkPlayerPtr = std::shared_ptr<NetworkPlayer>;
// Always a copy, so that players may come and go while it is walked.
using NetworkPlayerList = std::vector<NetworkPlayerPtr>;

}  // namespace Veskaran::VantleCommon
