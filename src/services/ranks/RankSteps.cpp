#include "services/ranks/RankSteps.h"

#include <algorithm>

#include "assets/MetaGameAssets.h"
#include "data/GameDatabase.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

constexpr int UnderdogRequirement = 5;  // ranks
constexpr int RankTypes = RankConfigAsset::RankTypes;

// The highest rank keeps its bar full. One victory may lead through a whole rank.
RankStanding OnRankUp(RankStanding standing, int overflow) {
    if (standing.Rank < GameDatabase::Instance()->GetAsset<RankConfigAsset>()->MaxRank)
        return GainSteps({standing.Rank + 1, 0}, overflow);
    return {standing.Rank, FindRankAsset(standing.Rank)->ProgressForNextRank};
}

RankStanding OnRankDown(RankStanding standing, int underflow) {
    if (standing.Rank < 2) return standing;
    const RankAsset* lower = FindRankAsset(standing.Rank - 1);
    return {standing.Rank - 1, lower ? lower->ProgressForNextRank + underflow : 0};
}

RankStanding LoseSteps(RankStanding standing, int change) {
    const int progress = standing.Progress + change;
    const bool canLoseRank = standing.Rank > RankTypes || FindRankAsset(standing.Rank)->CanLoseRank;
    if (progress >= 0 || !canLoseRank) return {standing.Rank, std::max(0, progress)};
    return OnRankDown(standing, progress);
}

// From the beginning. Nobody is above the highest rank, or beyond the end of its bar.
int StepsUpTo(RankStanding standing) {
    const int last = std::min(standing.Rank, GameDatabase::Instance()->GetAsset<RankConfigAsset>()->MaxRank);
    int steps = std::clamp(standing.Progress, 0, FindRankAsset(last)->ProgressForNextRank);
    for (int rank = 1; rank < last; ++rank) steps += FindRankAsset(rank)->ProgressForNextRank;
    return steps;
}

bool AreThreeFriends(const std::vector<RankedPeer>& peers) {
    return peers.size() == 3 && peers[0].FriendGroup != 0 &&
           std::ranges::count(peers, peers[0].FriendGroup, &RankedPeer::FriendGroup) == 3;
}

}  // namespace

const RankAsset* FindRankAsset(int rank) {
    const int badge = (rank - 1) % RankTypes + 1;
    return GameDatabase::LookupWhere<RankAsset>([&](const RankAsset& asset) { return asset.Rank == badge; });
}

bool CanRank(RankStanding standing) {
    return FindRankAsset(standing.Rank) && FindRankAsset(std::min(standing.Rank, RankTypes)) &&
           GameDatabase::Instance()->GetAsset<RankConfigAsset>();
}

RankStanding GainSteps(RankStanding standing, int steps) {
    const int need = FindRankAsset(standing.Rank)->ProgressForNextRank;
    const int progress = standing.Progress + steps;
    if (need == 0 || progress <= need) return {standing.Rank, std::min(progress, need)};
    return OnRankUp(standing, progress - need);
}

RankStanding AddSteps(RankStanding standing, RankStanding before, RankStanding after) {
    if (!CanRank(standing) || !CanRank(before) || !CanRank(after)) return after;
    int steps = StepsUpTo(after) - StepsUpTo(before);
    for (; steps > 0; --steps) standing = GainSteps(standing, 1);
    for (; steps < 0; ++steps) standing = LoseSteps(standing, -1);
    return standing;
}

RankOutcome RankMatch(RankStanding standing, const RankedMatch& match) {
    const RankAsset& asset = *FindRankAsset(standing.Rank);
    std::vector<BonusType> bonuses(match.IsPublic ? std::max(0, asset.ProgressForFinishGame) : 0,
                                   BonusType::Contended);
    if (match.IsWon && match.WinStreak >= 2) bonuses.push_back(BonusType::WinStreak);
    for (const RankedPeer& peer : match.Peers)
        if (match.IsWon && peer.Rank >= standing.Rank + UnderdogRequirement)
            bonuses.push_back(BonusType::Underdog);
    if (match.IsPublic && standing.Rank > 3 && AreThreeFriends(match.Peers))
        bonuses.push_back(BonusType::LoneWolf);

    const int received = match.IsWon ? asset.ProgressForWinGame + match.HumanOpponents
                                     : FindRankAsset(std::min(standing.Rank, RankTypes))->ProgressForLoseGame;
    const int total = received + int(bonuses.size());
    return {total >= 0 ? GainSteps(standing, total) : LoseSteps(standing, total), received, bonuses};
}

RankStanding RankAbandon(RankStanding standing) {
    return LoseSteps(standing, FindRankAsset(standing.Rank)->ProgressForAbandonGame);
}

}  // namespace Veskaran::VantleCommon
