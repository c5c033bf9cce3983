#pragma once

#include <vector>

#include "assets/Forward.h"
#include "common/core/Enum.h"

namespace Veskaran::VantleCommon {

// The arithmetic of ranks. It reads the authored ranks and nothing else.

// The reason for which a star of a rank was given.
ENUM(BonusType, int, Contended, Victory, PlayerDefeated, WinStreak, LoneWolf, Underdog, Commendation)

struct RankStanding {
    int Rank = 1;
    int Progress = 0;

    bool operator==(const RankStanding&) const = default;
};

// Another human in the room. Both are 0 when unknown.
struct RankedPeer {
    int Rank = 0;
    int FriendGroup = 0;
};

struct RankedMatch {
    bool IsWon = false;
    bool IsPublic = false;
    int WinStreak = 0;  // with this match
    int HumanOpponents = 0;
    std::vector<RankedPeer> Peers{};
};

struct RankOutcome {
    RankStanding After;
    int ProgressReceived = 0;  // without the bonuses
    std::vector<BonusType> Bonuses{};
};

// The record of a rank. Beyond the last kind of badge they begin again. Null where the content has none.
const QuorvelEngine::RankAsset* FindRankAsset(int rank);
// Whether the ranks that the others need are authored.
bool CanRank(RankStanding standing);
RankStanding GainSteps(RankStanding standing, int steps);
// Adds as many steps to the standing as there are between the other two.
RankStanding AddSteps(RankStanding standing, RankStanding before, RankStanding after);
RankOutcome RankMatch(RankStanding standing, const RankedMatch& match);
RankStanding RankAbandon(RankStanding standing);

}  // namespace Veskaran::VantleCommon
