#pragma once

#include <functional>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "services/ranks/RankSteps.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

// What a ranked match has done to the local player's rank.
struct RankProgress {
    int StartRank = -1;
    int StartProgress = 0;
    int Change = 0;  // includes one for each defeated hero; below 0 for a loss
    std::vector<const QuorvelEngine::Hero*> HeroesDefeated{};
    std::vector<BonusType> Bonuses{};
};

// Moves the player's rank after each match with other people, and counts wins, losses and streaks.
class PlayerRanking : public Vantle::SceneBehaviour {
public:
    struct Message {
        struct RankProgressUpdated
            : Common::IMessage<RankProgressUpdated, void(const RankProgress* progress)> {};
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
