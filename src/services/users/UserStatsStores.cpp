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

namespace Veskaran::VantleCommon {

namespace {

// What rings, amulets and the like count. All of it only ever rises.
bool IsProgress(UserStatKey key) {
    return key >= UserStatKey::WinsWithRot && key != UserStatKey::UserLanguage;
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
    if (key != UserStatKey::None)
        SaveGame::Instance()->SetInt(SaveGameCategory::UserStats, NameOf(key), value);
    return key != UserStatKey::None;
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

UserStatsPlayFab::UserStatsPlayFab(VantleCommon::NetworkPlayerId networkPlayerId)
    : UserStats(networkPlayerId) {
    UserManager::Current().EventCurrentUserChanged.Add(this, &UserStatsPlayFab::OnCurrentUserChanged);
}

bool UserStatsPlayFab::Load(Action onLoadComplete, Action onLoadFailed) {
    if (!Account::Current().IsLoggedIn() || !IsCurrentUser()) return false;
    if (_loadsUnderWay++ == 0) _writtenDuringLoad = _statsToUpdate;
    PlayFabClient::Call(
        this, PlayFab::GetPlayerStatisticsRequest{},
        [this, onLoadComplete](const auto& result) {
            --_loadsUnderWay;
            _isLoaded = true;
            _stats = _writtenDuringLoad;
            for (const auto& [name, value] : result.Statistics) _stats.emplace(name, value);
            ShareProgressWithDevice();
            if (onLoadComplete) onLoadComplete();
        },
        [this, onLoadFailed](const PlayFabError& error) {
            --_loadsUnderWay;
            Log::Error("{0}", error.ToString());
            if (onLoadFailed) onLoadFailed();
        });
    return true;
}

bool UserStatsPlayFab::SetInt(UserStatKey key, int value) {
    if (key == UserStatKey::None || !Account::Current().IsLoggedIn() || !IsCurrentUser()) return false;
    if (!_isLoaded && key != UserStatKey::UserLanguage) {
        if (_loadsUnderWay == 0) Load();
        return false;
    }
    const std::string name = NameOf(key);
    _stats[name] = _statsToUpdate[name] = _writtenDuringLoad[name] = value;
    if (IsProgress(key)) UserStatsSaveGame(NetworkPlayerId).SetInt(key, value);
    return true;
}

// What another account has left on the device isn't this player's.
void UserStatsPlayFab::ShareProgressWithDevice() {
    constexpr std::string_view Owner = "ProgressOwner";
    const auto& save = SaveGame::Instance();
    const std::string owner = save->GetString(SaveGameCategory::UserStats, Owner);
    const bool isShared = owner.empty() || owner == Account::Current().Id;
    save->SetString(SaveGameCategory::UserStats, Owner, Account::Current().Id);

    const UserStatsSaveGame device(NetworkPlayerId);
    for (const UserStatKey key : GetValues<UserStatKey>()) {
        const int own = GetIntOrDefault(key), onDevice = device.GetIntOrDefault(key);
        if (IsProgress(key) && own != onDevice) SetInt(key, isShared ? std::max(own, onDevice) : own);
    }
}

std::optional<int> UserStatsPlayFab::GetInt(UserStatKey key) const {
    const auto found = _stats.find(NameOf(key));
    return found == _stats.end() ? std::nullopt : std::optional(found->second);
}

void UserStatsPlayFab::Update() {
    if (!_statsToUpdate.empty()) Account::Current().SetAccountStats(std::exchange(_statsToUpdate, {}));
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
