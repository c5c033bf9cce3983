#pragma once

#include <map>

#include "services/users/UserStats.h"

namespace Veskaran::VantleCommon {

class User;

// Keeps nothing.
class UserStatsDefault : public UserStats {
public:
    using UserStats::UserStats;
    bool Load(Action onLoadComplete = {}, Action onLoadFailed = {}) override;
    bool SetInt(UserStatKey, int) override { return false; }
    std::optional<int> GetInt(UserStatKey) const override { return std::nullopt; }
};

// In the save store.
class UserStatsSaveGame : public UserStats {
public:
    using UserStats::UserStats;
    bool Load(Action onLoadComplete = {}, Action onLoadFailed = {}) override;
    bool SetInt(UserStatKey key, int value) override;
    std::optional<int> GetInt(UserStatKey key) const override;
    bool SetFloat(UserStatKey key, float value) override;
    std::optional<float> GetFloat(UserStatKey key) const override;
};

// At the back-end, with a copy here. Until that has come, a total would be counted from nothing: writes are
// refused, and ask for the copy again. Progress is kept on the device too, so that nobody loses any by
// signing in or out.
class UserStatsPlayFab : public UserStats {
public:
    explicit UserStatsPlayFab(VantleCommon::NetworkPlayerId networkPlayerId);
    void Update() override;
    bool Load(Action onLoadComplete = {}, Action onLoadFailed = {}) override;
    bool SetInt(UserStatKey key, int value) override;
    std::optional<int> GetInt(UserStatKey key) const override;

private:
    void OnCurrentUserChanged(User*) { Load(); }
    void ShareProgressWithDevice();

    std::map<std::string, int> _stats, _statsToUpdate;
    std::map<std::string, int> _writtenDuringLoad;  // newer than what the load brings
    int _loadsUnderWay = 0;
};

// As counters of the platform's game service, which only ever rise. The settings "EventId.Rank" and so on
// name them.
class UserStatsGooglePlay : public UserStats {
public:
    using UserStats::UserStats;

    std::map<std::string, UserStatKey> EventIds = EventIdsOfSettings();
    bool Load(Action onLoadComplete = {}, Action onLoadFailed = {}) override;
    bool SetInt(UserStatKey key, int value) override;
    std::optional<int> GetInt(UserStatKey key) const override;
    bool IncrementInt(UserStatKey key, int increment = 1) override;

private:
    static std::map<std::string, UserStatKey> EventIdsOfSettings();
    void TakeEvent(const std::string& id, int count);

    std::map<UserStatKey, std::pair<std::string, int>> _events;  // id and count
};

}  // namespace Veskaran::VantleCommon
