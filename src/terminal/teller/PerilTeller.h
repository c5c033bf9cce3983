#pragma once

#include "engine/Forward.h"
#include "terminal/teller/Teller.h"

namespace Veskaran::QuorvelEngine {

// Tells how heroes fare against what lies in wait for them.
class PerilTeller : Teller {
public:
    explicit PerilTeller(Telling& telling);

private:
    // A lost challenge is told before it takes effect.
    void OnPreTakePerilEffect(Player* player);
    void OnResolve(PerilChallenge* challenge, PerilChallengeResult result);
    void TellMeeting(const Creature* hero, const Peril& peril, std::string_view wording);
};

}  // namespace Veskaran::QuorvelEngine
