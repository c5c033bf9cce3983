#pragma once

#include <map>

#include "common/saving/Saved.h"
#include "common/weak/WeakEvent.h"
#include "services/users/UserStats.h"
#include "vantle/core/FolderSeat.h"

namespace Veskaran::VantleCommon {

class User;

// Statistics that aren't kept.
class UserStatsDefault : public UserStats {
public:
    using UserStats::UserStats;
    bool Load(Action onLoadComplete = {}, Action onLoadFailed = {}) override;
    bool SetInt(UserStatKey, int) override { return false; }
    std::optional<int> GetInt(UserStatKey) const override { return std::nullopt; }
};

// Statistics in the save store.
class UserStatsSaveGame : public UserStats {
public:
    using UserStats::UserStats;
    bool Load(Action onLoadComplete = {}, Action onLoadFailed = {}) override;
    bool SetInt(UserStatKey key, int value) override;
    std::optional<int> GetInt(UserStatKey key) const override;
    bool SetFloat(UserStatKey key, float value) override;
    std::optional<float> GetFloat(UserStatKey key) const override;
};

// A device's knowledge of an account's statistics.
struct AccountStats {
    std::map<std::string, int> Values;    // as the player sees them
    std::map<std::string, int> AtServer;  // when it was last heard
    std::map<std::string, int> Underway;  // sent, and not yet confirmed
    std::string Claim;                    // under which they were sent

    // Adds what has happened here to what the account already has from elsewhere.
    void AddTo(std::map<std::string, int>& merged, const std::map<std::string, int>& atServer) const;
    // The server's value, with what has happened here since.
    int Merge(UserStatKey key, const std::map<std::string, int>& atServer) const;
    // Adds rank and progress in the same way. They go together.
    void AddStanding(std::map<std::string, int>& merged, const std::map<std::string, int>& atServer) const;
    // The server's values from before the latest changes here.
    std::map<std::string, int> Before(const std::map<std::string, int>& atServer) const;
    // The change of the value here since then.
    int Change(UserStatKey key, const std::map<std::string, int>& atServer) const;
    SAVED_RECORD(AccountStats)
};

// Statistics at the back-end, with a copy on the device. The copy is written first, so the server hears later
// what it doesn't hear now. What was earned without an account goes into the first that is signed in to.
// Games that use one data folder at once have a copy each, like different devices; the copies of ended games
// are taken over.
class UserStatsPlayFab : public UserStats {
public:
    // Tells how many matches that were finished offline count for the account from now on.
    inline static Common::WeakEvent<int> EventOfflineMatchesCounted;

    // Gives what the device knows of an account that the server has lost to the account in its place.
    static void Inherit(VantleCommon::NetworkPlayerId lost, VantleCommon::NetworkPlayerId heir);

    // Whether the account is another one of the player who is signed in: his device has one at each back-end,
    // and so has every other device that shares his folder.
    static bool IsOfSamePlayer(const std::string& account);

    explicit UserStatsPlayFab(VantleCommon::NetworkPlayerId networkPlayerId);
    void Update() override;
    bool Load(Action onLoadComplete = {}, Action onLoadFailed = {}) override;
    bool SetInt(UserStatKey key, int value) override;
    std::optional<int> GetInt(UserStatKey key) const override;

private:
    void OnCurrentUserChanged(User*) { Load(); }
    static std::string SaveKey(VantleCommon::NetworkPlayerId id, int seat);
    std::string SaveKey(int seat) const { return SaveKey(NetworkPlayerId, seat); }
    static bool HasRecord(VantleCommon::NetworkPlayerId id);
    void ReadDevice();
    void Save();
    static void StoreApart(UserStatKey key, int value, int rise = 0);
    void AddOfflineProgress(const std::map<std::string, int>& atServer);
    void Merge(const std::map<std::string, int>& atServer);
    // The ended games' seats stay locked for as long as the result is kept.
    std::vector<Vantle::FolderSeat> TakeOverFromEndedGames(std::map<std::string, int>& merged,
                                                           const std::map<std::string, int>& atServer);
    void NoteUnderway();
    void Send();
    void RetryLater();

    AccountStats _own;
    enum class Copy { Unread, Changed, Saved } _copy = Copy::Unread;  // on the device
    // How far the server is told of a change. Another game may have counted for the account meanwhile, so the
    // server is heard first, and what will be sent is noted on the device.
    enum class News { None, Unheard, Heard, Noted } _news = News::None;
    bool _isCarrying = false;  // what was earned without an account and can't arrive yet
    bool _isAsking = false;    // a call is under way
    double _nextTry = 0;       // in real time
};

// Statistics as counters of the platform's game service, which can only rise. The settings "EventId.Rank" and
// so on name them.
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
