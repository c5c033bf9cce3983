#pragma once

#include <functional>
#include <optional>

#include "common/core/NetworkPlayerId.h"
#include "services/users/UserStatKey.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

// A user's statistics. Writes tell whether they were stored; the key None never is.
class UserStats : public Vantle::Trackable {
public:
    using Action = std::function<void()>;

    // Progress is counted in sixteenths of a rank.
    static constexpr int MaxProgress = 16;

    // The current user's, or null.
    static UserStats* Current();

    explicit UserStats(VantleCommon::NetworkPlayerId networkPlayerId) : NetworkPlayerId(networkPlayerId) {}
    virtual ~UserStats() = default;

    const VantleCommon::NetworkPlayerId NetworkPlayerId;

    bool IsLoaded() const { return _isLoaded; }
    bool IsCurrentUser() const;
    std::string ToString() const { return "UserStats (" + NetworkPlayerId.ToString() + ")"; }

    virtual void Update() {}
    // False when it can't begin; then neither action is called.
    virtual bool Load(Action /*onLoadComplete*/ = {}, Action /*onLoadFailed*/ = {}) { return true; }
    virtual bool SetInt(UserStatKey key, int value) = 0;
    virtual std::optional<int> GetInt(UserStatKey key) const = 0;
    virtual bool SetFloat(UserStatKey, float) { return false; }
    virtual std::optional<float> GetFloat(UserStatKey) const { return std::nullopt; }
    virtual bool IncrementInt(UserStatKey key, int increment = 1);
    virtual bool SetLeaderboard(LeaderboardKey, int /*value*/, bool /*keepBest*/) { return false; }

    bool DecrementInt(UserStatKey key, int decrement);
    int GetIntOrDefault(UserStatKey key, int otherwise = 0) const { return GetInt(key).value_or(otherwise); }
    float GetFloatOrDefault(UserStatKey key, float otherwise = 0) const {
        return GetFloat(key).value_or(otherwise);
    }

    // With the statistic's own default: the first rank, no language, else 0.
    int Get(UserStatKey key) const;
    // Also posts to the statistic's leaderboard, where it has one.
    bool Set(UserStatKey key, int value);

    int Rank() const { return Get(UserStatKey::Rank); }
    int RankProgress() const { return Get(UserStatKey::RankProgress); }
    float RankProgressDecimal() const { return float(RankProgress()) / MaxProgress; }
    float RankDecimal() const { return float(Rank()) + RankProgressDecimal(); }
    float ActionsPerTurn() const {
        return float(Get(UserStatKey::TotalActions)) / float(Get(UserStatKey::TotalTurns));
    }

protected:
    void Warn(const std::string& text) const;

    bool _isLoaded = false;
};

}  // namespace Veskaran::VantleCommon
