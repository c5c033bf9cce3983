#pragma once

#include "services/users/UserStatKey.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

// For a platform that ranks its players.
class Leaderboards : public Vantle::SceneBehaviour {
public:
    // False when nothing was posted.
    virtual bool SetLeaderboard(LeaderboardKey, int /*value*/, bool /*keepBest*/) { return false; }
};

class LeaderboardsDefault : public Leaderboards {};

}  // namespace Veskaran::VantleCommon
