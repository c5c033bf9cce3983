#include "services/users/UserStatsStores.h"

#include <algorithm>

#include "common/core/ContinuationManager.h"
#include "common/logging/Log.h"
#include "persistence/SaveGame.h"
#include "services/account/PlatformSocial.h"
#include "services/playfab/AccountModels.h"
#include "services/playfab/PlayFabClient.h"
#include "services/users/UserManager.h"
#include "shell/app/BuildInfo.h"
#include "vantle/core/Clock.h"

namespace Veskaran::VantleCommon {

namespace {

// All others are progress: what rings, amulets and the like count, and what only ever rises.
constexpr UserStatKey NoProgress[] = {UserStatKey::None,
                                      UserStatKey::Rank,
                                      UserStatKey::RankProgress,
                                      UserStatKey::TotalWin,
                                      UserStatKey::TotalLose,
                                      UserStatKey::TotalAbandon,
                                      UserStatKey::TotalFinish,
                                      UserStatKey::TotalWinStreak,
                                      UserStatKey::TotalLoseStreak,
                                      UserStatKey::TotalAbandonStreak,
                                      UserStatKey::TotalActions,
                                      UserStatKey::TotalTurns,
                                      UserStatKey::TotalGameTime,
                                      UserStatKey::UNUSED1,
                                      UserStatKey::GameProgress,
                                      UserStatKey::ThronesAscended,
                                      UserStatKey::BanesVanquished,
                                      UserStatKey::SpiritStonesCollected,
                                      UserStatKey::BecomeCorrupt,
                                      UserStatKey::KingsGuardsMurdered,
                                      UserStatKey::HeroesDefeatedInBattle,
                                      UserStatKey::KingsSlainInBattle,
                                      UserStatKey::DeathsByKingInBattle,
                                      UserStatKey::UserLanguage};

bool IsProgress(UserStatKey key) { return !std::ranges::count(NoProgress, key); }

bool IsCounter(UserStatKey key) {
    using enum UserStatKey;
    const bool isStreak = key >= TotalWinStreak && key <= TotalAbandonStreak;
    return key != Rank && key != RankProgress && key != UserLanguage && !isStreak;
}

// These count how many statistics of a kind aren't 0.
constexpr std::pair<UserStatKey, std::string_view> UniqueCounters[] = {
    {UserStatKey::UniqueHeroGamesCompleted, "GamesCompletedWithHero"},
    {UserStatKey::UniqueClanRotVictories, "RotVictoriesWithClan"},
    {UserStatKey::UniqueClanSpiritStoneVictories, "SpiritStoneVictoriesWithClan"}};

// Of what the device has counted without an account.
std::string OfflineKey(UserStatKey key) { return "Offline" + NameOf(key); }

std::optional<int> ValueIn(const std::map<std::string, int>& stats, const std::string& name) {
    const auto found = stats.find(name);
    return found == stats.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace

bool UserStatsDefault::Load(Action onLoadComplete, Action) {
    if (onLoadComplete) onLoadComplete();
    return true;
}

bool UserStatsSaveGame::Load(Action onLoadComplete, Action) {
    if (!onLoadComplete) return true;
    if (SaveGame::Instance()->IsLoading())
        Common::ContinuationManager::When([] { return !SaveGame::Instance()->IsLoading(); }, onLoadComplete);
    else
        onLoadComplete();
    return true;
}

bool UserStatsSaveGame::SetInt(UserStatKey key, int value) {
    if (key == UserStatKey::None) return false;
    const auto& save = SaveGame::Instance();
    if (const int rise = value - GetIntOrDefault(key); IsProgress(key) && rise > 0)
        save->IncrementInt(SaveGameCategory::UserStats, OfflineKey(key), rise);
    save->SetInt(SaveGameCategory::UserStats, NameOf(key), value);
    return true;
}

std::optional<int> UserStatsSaveGame::GetInt(UserStatKey key) const {
    if (!SaveGame::Instance()->KeyExists(SaveGameCategory::UserStats, NameOf(key))) return std::nullopt;
    return SaveGame::Instance()->GetInt(SaveGameCategory::UserStats, NameOf(key));
}

bool UserStatsSaveGame::SetFloat(UserStatKey key, float value) {
    if (key != UserStatKey::None)
        SaveGame::Instance()->SetFloat(SaveGameCategory::UserStats, NameOf(key), value);
    return key != UserStatKey::None;
}

std::optional<float> UserStatsSaveGame::GetFloat(UserStatKey key) const {
    if (!SaveGame::Instance()->KeyExists(SaveGameCategory::UserStats, NameOf(key))) return std::nullopt;
    return SaveGame::Instance()->GetFloat(SaveGameCategory::UserStats, NameOf(key));
}

SAVED_MEMBERS(AccountStats, Values, AtServer, Underway)

int AccountStats::Merge(UserStatKey key, std::optional<int> atServer) const {
    const std::string name = NameOf(key);
    const std::optional<int> own = ValueIn(Values, name), underway = ValueIn(Underway, name);
    std::optional<int> known = ValueIn(AtServer, name);
    if (!own) return atServer.value_or(0);
    if (!IsCounter(key))
        return !atServer || known == atServer || key == UserStatKey::UserLanguage ? *own : *atServer;
    // It has arrived, though its answer hasn't.
    if (underway && atServer >= underway) known = underway;
    return atServer.value_or(0) + std::max(0, *own - known.value_or(0));
}

UserStatsPlayFab::UserStatsPlayFab(VantleCommon::NetworkPlayerId networkPlayerId)
    : UserStats(networkPlayerId) {
    UserManager::Current().EventCurrentUserChanged.Add(this, &UserStatsPlayFab::OnCurrentUserChanged);
}

bool UserStatsPlayFab::Load(Action onLoadComplete, Action onLoadFailed) {
    if (!Account::Current().IsLoggedIn() || !IsCurrentUser()) return false;
    _isAsking = true;
    if (SaveGame::Instance()->IsLoading()) {
        Common::ContinuationManager::When([] { return !SaveGame::Instance()->IsLoading(); },
                                          [this, life = Life(), onLoadComplete, onLoadFailed] {
                                              if (!life.expired()) Load(onLoadComplete, onLoadFailed);
                                          });
        return true;
    }
    ReadDevice();
    PlayFabClient::Call(
        this, PlayFab::GetPlayerStatisticsRequest{},
        [this, onLoadComplete](const auto& result) {
            std::map<std::string, int> atServer;
            for (const auto& [name, value] : result.Statistics) atServer[name] = value;
            AddOfflineProgress(atServer);
            Merge(atServer);
            _isLoaded = _hasHeard = true;
            _isAsking = _hasFailed = false;
            if (onLoadComplete) onLoadComplete();
        },
        [this, onLoadFailed](const PlayFabError& error) {
            Log::Error("{0}", error.ToString());
            RetryLater();
            if (onLoadFailed) onLoadFailed();
        });
    return true;
}

void UserStatsPlayFab::ReadDevice() {
    if (std::exchange(_isRead, true)) return;
    const auto writtenMeanwhile = std::exchange(
        _own, SaveGame::Instance()->Deserialize<AccountStats>(SaveGameCategory::UserStats, SaveKey()));
    for (const auto& [name, value] : writtenMeanwhile.Values) _own.Values[name] = value;
}

// Versions before this one kept no account of it, but named whose progress the device has.
void UserStatsPlayFab::AddOfflineProgress(const std::map<std::string, int>& atServer) {
    constexpr std::string_view Owner = "ProgressOwner";
    constexpr auto Category = SaveGameCategory::UserStats;
    const auto& save = SaveGame::Instance();
    const std::string owner = save->GetString(Category, Owner);
    const bool isOfOldVersion = owner == Account::Current().Id && !save->KeyExists(Category, SaveKey());
    int matches = 0;
    for (const UserStatKey key : GetValues<UserStatKey>()) {
        if (!IsProgress(key)) continue;
        const std::string name = NameOf(key);
        int earned = save->GetInt(Category, OfflineKey(key));
        if (owner.empty() || isOfOldVersion)
            earned =
                save->GetInt(Category, name) - (isOfOldVersion ? ValueIn(atServer, name).value_or(0) : 0);
        save->ClearKey(Category, OfflineKey(key));
        if (earned <= 0) continue;
        _own.Values[name] += earned;
        if (key == UserStatKey::GamesCompleted) matches = earned;
    }
    save->SetString(Category, Owner, Account::Current().Id);
    if (matches > 0) EventOfflineMatchesCounted.Raise(matches);
}

void UserStatsPlayFab::Merge(const std::map<std::string, int>& atServer) {
    std::map<std::string, int> merged = atServer;
    for (const auto& [name, value] : _own.Values)
        if (const auto key = Parse<UserStatKey>(name))
            merged[name] = _own.Merge(*key, ValueIn(atServer, name));
    for (const auto& [unique, kind] : UniqueCounters) {
        const auto count = std::ranges::count_if(
            merged, [&](const auto& stat) { return stat.first.starts_with(kind) && stat.second > 0; });
        if (count > 0)
            merged[NameOf(unique)] = std::max(ValueIn(atServer, NameOf(unique)).value_or(0), int(count));
    }
    _own = {{}, atServer, {}};
    for (const UserStatKey key : GetValues<UserStatKey>())
        if (IsProgress(key) || merged.contains(NameOf(key)))
            Store(key, ValueIn(merged, NameOf(key)).value_or(0));
}

// The device keeps progress apart, too, for whoever plays on without an account.
void UserStatsPlayFab::Store(UserStatKey key, int value) {
    const std::string name = NameOf(key);
    _own.Values[name] = value;
    _isSaved = _isSent = false;
    const auto& save = SaveGame::Instance();
    if (IsProgress(key) && save->GetInt(SaveGameCategory::UserStats, name) != value)
        save->SetInt(SaveGameCategory::UserStats, name, value);
}

bool UserStatsPlayFab::SetInt(UserStatKey key, int value) {
    if (key == UserStatKey::None || !Account::Current().IsLoggedIn() || !IsCurrentUser()) return false;
    Store(key, value);
    _hasHeard = false;
    return true;
}

std::optional<int> UserStatsPlayFab::GetInt(UserStatKey key) const {
    return ValueIn(_own.Values, NameOf(key));
}

void UserStatsPlayFab::Update() {
    if (!_isSent && !_isAsking && Vantle::Clock::RealTimeSinceStart() >= _nextTry) {
        // Another game may have counted for the account meanwhile.
        if (_hasHeard && !_hasFailed)
            Send();
        else
            Load();
    }
    if (_isRead && !std::exchange(_isSaved, true))
        SaveGame::Instance()->Serialize(SaveGameCategory::UserStats, SaveKey(), _own);
}

void UserStatsPlayFab::Send() {
    _isSent = true;
    PlayFab::UpdatePlayerStatisticsRequest request;
    for (const auto& [name, value] : _own.Values) {
        if (ValueIn(_own.AtServer, name).value_or(0) == value) continue;
        request.Statistics.push_back({name, value});
        _own.Underway[name] = value;
    }
    if (request.Statistics.empty()) return;
    _isSaved = false;
    _isAsking = true;
    PlayFabClient::Call(
        this, request,
        [this, sent = _own.Underway](const auto&) {
            for (const auto& [name, value] : sent) _own.AtServer[name] = value;
            _own.Underway.clear();
            _isSaved = _isAsking = false;
        },
        [this](const PlayFabError& error) {
            Log::Error("{0}", error.ToString());
            RetryLater();
        });
}

void UserStatsPlayFab::RetryLater() {
    constexpr float Seconds = 30;
    _nextTry = Vantle::Clock::RealTimeSinceStart() + Seconds;
    _isAsking = _isSent = false;
    _hasFailed = true;
}

bool UserStatsGooglePlay::Load(Action onLoadComplete, Action) {
    _events.clear();
    PlatformSocial::Current().FetchAllEvents([this, life = Life(), onLoadComplete](const auto& counts) {
        if (life.expired()) return;
        if (counts)
            for (const auto& [id, count] : *counts) TakeEvent(id, count);
        if (onLoadComplete) onLoadComplete();
    });
    return true;
}

std::map<std::string, UserStatKey> UserStatsGooglePlay::EventIdsOfSettings() {
    using enum UserStatKey;
    std::map<std::string, UserStatKey> ids;
    for (const UserStatKey key : GetValues<UserStatKey>())
        if ((key > None && key <= TotalGameTime) ||
            (key >= WinsWithRot && key <= GamesCompletedWithHeroRat04))
            ids[BuildSetting("EventId." + NameOf(key))] = key;
    ids.erase("");
    return ids;
}

void UserStatsGooglePlay::TakeEvent(const std::string& id, int count) {
    if (!EventIds.contains(id)) return Warn("Could not find event UserStatKey for event ID: " + id);
    _events[EventIds.at(id)] = {id, count};
}

std::optional<int> UserStatsGooglePlay::GetInt(UserStatKey key) const {
    return _events.contains(key) ? std::optional(_events.at(key).second) : std::nullopt;
}

bool UserStatsGooglePlay::SetInt(UserStatKey key, int value) {
    const std::optional<int> count = GetInt(key);
    if (count && *count < value) return IncrementInt(key, value - *count);
    Warn(Common::Format(count ? "Google Play events only support incrementing, key: {0}, value: {1}"
                              : "Could not find Google Play event for key: {0}, value: {1}",
                        key, value));
    return false;
}

bool UserStatsGooglePlay::IncrementInt(UserStatKey key, int increment) {
    if (increment < 0)
        Warn(Common::Format("Google Play events only support incrementing, key: {0}, increment: {1}", key,
                            increment));
    if (increment <= 0 || !_events.contains(key)) return increment == 0;
    PlatformSocial::Current().IncrementEvent(_events.at(key).first, increment);
    return true;
}

}  // namespace Veskaran::VantleCommon
