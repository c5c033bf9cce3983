/*
 * Builds sums, defaults and leaderboard posts on the SetInt and GetInt that the individual stores
 * supply. Set writes the statistic first and then posts to the leaderboard that belongs to its
 * key.
 */
#include "services/users/UserStats.h"

#include <cmath>

#include "assets/MetaGameAssets.h"
#include "common/logging/Log.h"
#include "services/users/UserManager.h"
#include "vantle/math/CappedSum.h"

namespace Veskaran::VantleCommon {

UserStats* UserStats::Current() {
    const User* user = UserManager::Current().CurrentUser();
    return user ? &user->Stats() : nullptr;
}

bool UserStats::IsCurrentUser() const { return Current() && Current()->NetworkPlayerId == NetworkPlayerId; }

bool UserStats::IncrementInt(UserStatKey key, int increment) {
    return SetInt(key, Vantle::CappedSum(GetIntOrDefault(key), increment));
}

bool UserStats::DecrementInt(UserStatKey key, int decrement) {
    // A value that can't be read isn't lowered from 0: nothing is written and the result is false.
    // IncrementInt, by contrast, starts from 0.
    const std::optional<int> value = GetInt(key);
    return value && SetInt(key, *value - decrement);
}

int UserStats::Get(UserStatKey key) const {
    if (key == UserStatKey::Rank) return GetIntOrDefault(key, QuorvelEngine::RankConfigAsset::DefaultRank);
    return GetIntOrDefault(key, key == UserStatKey::UserLanguage ? -1 : 0);
}

bool UserStats::Set(UserStatKey key, int value) {
    const bool isStored = SetInt(key, value);
    if (key == UserStatKey::Rank && isStored) SetLeaderboard(LeaderboardKey::Rank, value, false);
    // RankDecimal reads the rank back from the store, so a new rank must be set before its
    // progress. Rank 3 with progress 4 of 16 is 3.25 and is posted as 3250.
    if (key == UserStatKey::RankProgress && isStored)
        SetLeaderboard(LeaderboardKey::RankDecimal, int(std::nearbyint(RankDecimal() * 1000)), false);
    // The totals and streaks have their leaderboards in the same order.
    if (key >= UserStatKey::TotalWin && key <= UserStatKey::TotalAbandonStreak)
        SetLeaderboard(LeaderboardKey(int(LeaderboardKey::Win) + int(key) - int(UserStatKey::TotalWin)),
                       value, true);
    return isStored;
}

void UserStats::Warn(const std::string& text) const {
    Log::Warn(LogTag::NetworkGame, "{0}: {1}", ToString(), text);
}

}  // namespace Veskaran::VantleCommon
