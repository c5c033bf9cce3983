#pragma once

#include <functional>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "services/ranks/RankSteps.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

// Moves the player's rank after each match with other people, and counts wins, losses and streaks.
class PlayerRanking : public Vantle::SceneBehaviour {
public:
    using Heroes = std::vector<const QuorvelEngine::Hero*>;

    struct Message {
        struct RankProgressUpdated
            : Common::IMessage<RankProgressUpdated, void(RankStanding before, const RankOutcome* outcome,
                                                         const Heroes* heroesDefeated)> {};
    };

    // For the room to set.
    std::function<std::vector<RankedPeer>()> Peers;

    static RankStanding Standing();
    static bool CommendationsEnabled();

    void OnGameEnd() const;
    // Whether leaving the match now abandons others, which costs a star and the winning streak.
    static bool IsAtStake();
    static void OnEndGameEarly();
    // With the number that the local player has received in this match.
    void OnPlayerCommendationReceived(int commendationCount) const;
};

}  // namespace Veskaran::VantleCommon
