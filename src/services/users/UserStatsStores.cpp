/*
 * Loads, stores and merges statistics in the save store, on the account's server or as platform
 * events. The server's variant is the intricate one: SetInt changes a record on the device, and
 * Update then drives the exchange. It loads the server's numbers, merges them with the record,
 * with progress made offline and with the records of ended games, notes the differences on the
 * device, and sends them. The record keeps what the server last had, so that changes can be added
 * to numbers which other devices have raised meanwhile.
 */
#include "services/users/UserStatsStores.h"

#include <algorithm>

#include "assets/MetaGameAssets.h"
#include "common/core/ContinuationManager.h"
#include "common/logging/Log.h"
#include "common/util/Guid.h"
#include "persistence/SaveGame.h"
#include "services/account/PlatformSocial.h"
#include "services/backend/Secrets.h"
#include "services/playfab/AccountModels.h"
#include "services/playfab/PlayFabClient.h"
#include "services/ranks/RankSteps.h"
#include "services/users/UserManager.h"
#include "shell/app/BuildInfo.h"
#include "vantle/core/Clock.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/FolderSeat.h"
#include "vantle/core/Preferences.h"
#include "vantle/math/CappedSum.h"

namespace Veskaran::VantleCommon {

using Vantle::CappedSum, Vantle::FolderSeat, Vantle::Preferences;

namespace {

constexpr auto Category = SaveGameCategory::UserStats;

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

bool IsStreak(UserStatKey key) {
    return key >= UserStatKey::TotalWinStreak && key <= UserStatKey::TotalAbandonStreak;
}

bool IsCounter(UserStatKey key) {
    using enum UserStatKey;
    // The range tests here and in IsStreak rest on the order of the enum. A key inserted between
    // these two would become a feat, and its rises would no longer be added up.
    const bool isFeat = key >= GameProgress && key <= DeathsByKingInBattle;
    return key != Rank && key != RankProgress && key != UserLanguage && !IsStreak(key) && !isFeat;
}

// Statistics that count how many statistics of a kind aren't 0.
constexpr std::pair<UserStatKey, std::string_view> UniqueCounters[] = {
    {UserStatKey::UniqueHeroGamesCompleted, "GamesCompletedWithHero"},
    {UserStatKey::UniqueClanRotVictories, "RotVictoriesWithClan"},
    {UserStatKey::UniqueClanSpiritStoneVictories, "SpiritStoneVictoriesWithClan"}};

bool IsOfStanding(UserStatKey key) { return key == UserStatKey::Rank || key == UserStatKey::RankProgress; }

// Whether several games may raise the statistic at once, each by its own amount.
bool AddsUp(UserStatKey key) {
    // The unique counters are left out because two games can count the same thing: if both
    // complete a first match with the same hero, adding their rises would give 2 for one hero.
    return (IsCounter(key) || IsStreak(key)) &&
           std::ranges::none_of(UniqueCounters, [&](const auto& unique) { return unique.first == key; });
}

// Whether no other device can sign in to the account.
bool IsOfDeviceAlone() {
    PlayFabClient* client = PlayFabClient::Instance();
    return client && (client->Address().empty() || !Account::Current().IsRecoverable());
}

// The key of a number that devices have counted without an account.
std::string OfflineKey(UserStatKey key) { return std::string(SaveGameRuntime::OfflineKey) + NameOf(key); }
// The key of the part of that number that devices have taken for their accounts. Both only rise, so that a
// shared folder can tell which of two values is the later one.
std::string TakenKey(UserStatKey key) {
    return std::string(SaveGameRuntime::OfflineKey) + "Given" + NameOf(key);
}
// The key of the part that this device has taken, and its account is still to get.
std::string CarriedKey(UserStatKey key) {
    return std::string(SaveGameRuntime::AccountRecordKey) + "Carried" + NameOf(key);
}
int Carried(UserStatKey key) { return SaveGame::DevicePrefs()->GetInt(Category, CarriedKey(key)); }

// Devices that share a folder can take the same for one account. So it arrives only once the folder knows
// that it was taken.
bool MayArrive() { return IsOfDeviceAlone() || SaveGame::Instance()->IsSettled(Category); }

// The part of the number that is left for accounts. Below 0, two devices have taken the same.
int Left(UserStatKey key) {
    // With 12 counted offline and 7 taken, 5 are left. Take raises the taken part to 12 and this
    // device's carried part by 5, so a second Take finds nothing.
    return SaveGame::Instance()->GetInt(Category, OfflineKey(key)) -
           SaveGame::Instance()->GetInt(Category, TakenKey(key));
}

void Take(UserStatKey key) {
    const int left = Left(key);
    if (left <= 0) return;
    SaveGame::Instance()->IncrementInt(Category, TakenKey(key), left);
    SaveGame::DevicePrefs()->IncrementInt(Category, CarriedKey(key), left);
}

// Hands over what this device has taken for its account. What another has taken as well goes back.
int HandOver(UserStatKey key) {
    // If two devices have each taken the same 5, the offline number is 5 and the taken one 10, so
    // 5 are left below 0. The first to hand over gives its 5 back, which raises the offline number
    // to 10, and returns 0. The second then finds no excess and returns its 5, so they are counted
    // once. The clamp keeps a device from giving back more than it carries.
    const int carried = Carried(key), excess = std::clamp(-Left(key), 0, carried);
    if (excess > 0) SaveGame::Instance()->IncrementInt(Category, OfflineKey(key), excess);
    if (carried > 0) SaveGame::DevicePrefs()->ClearKey(Category, CarriedKey(key));
    return carried - excess;
}

std::optional<int> ValueIn(const std::map<std::string, int>& stats, const std::string& name) {
    const auto found = stats.find(name);
    return found == stats.end() ? std::nullopt : std::optional(found->second);
}

RankStanding StandingIn(const std::map<std::string, int>& stats) {
    const int rank = ValueIn(stats, NameOf(UserStatKey::Rank)).value_or(0);
    // A missing or lower rank is lifted to the default one, so that standings to be compared start
    // from a valid rank.
    return {std::max(QuorvelEngine::RankConfigAsset::DefaultRank, rank),
            ValueIn(stats, NameOf(UserStatKey::RankProgress)).value_or(0)};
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
    // Games that share the store may raise a number at once. Going from 10 to 12 is therefore
    // written as an increment of 2, which keeps another game's rise. A fall, or a statistic that
    // doesn't add up, is written as the value itself.
    const int rise = value - GetIntOrDefault(key);
    if (IsProgress(key) && rise > 0) save->IncrementInt(Category, OfflineKey(key), rise);
    if (AddsUp(key) && rise > 0)
        save->IncrementInt(Category, NameOf(key), rise);
    else
        save->SetInt(Category, NameOf(key), value);
    return true;
}

std::optional<int> UserStatsSaveGame::GetInt(UserStatKey key) const {
    const auto read = [](UserStatKey stat) { return SaveGame::Instance()->GetInt(Category, NameOf(stat)); };
    // Games that played at once with different heroes have each raised it from the same number.
    const auto unique = std::ranges::find(UniqueCounters, key, [](const auto& each) { return each.first; });
    // Counts the statistics of the kind that are above 0. If the stored number is 3 but four
    // heroes have completed games, the result is 4. For other keys the count stays 0 and the
    // stored number decides.
    const auto count = unique == std::end(UniqueCounters)
                           ? 0
                           : std::ranges::count_if(GetValues<UserStatKey>(), [&](UserStatKey each) {
                                 return NameOf(each).starts_with(unique->second) && read(each) > 0;
                             });
    // A count above 0 is an answer even where the unique counter itself has never been written.
    if (count == 0 && !SaveGame::Instance()->KeyExists(Category, NameOf(key))) return std::nullopt;
    return std::max(read(key), int(count));
}

bool UserStatsSaveGame::SetFloat(UserStatKey key, float value) {
    if (key != UserStatKey::None) SaveGame::Instance()->SetFloat(Category, NameOf(key), value);
    return key != UserStatKey::None;
}

std::optional<float> UserStatsSaveGame::GetFloat(UserStatKey key) const {
    if (!SaveGame::Instance()->KeyExists(Category, NameOf(key))) return std::nullopt;
    return SaveGame::Instance()->GetFloat(Category, NameOf(key));
}

SAVED_MEMBERS(AccountStats, Values, AtServer, Underway, Claim)

// Changes that are underway may have arrived, though the answer hasn't.
std::map<std::string, int> AccountStats::Before(const std::map<std::string, int>& atServer) const {
    // Each sending has its own claim, which the server lists among the statistics once the update
    // has arrived. Without it there, the last known server numbers are still the base.
    if (!atServer.contains(PlayFab::UpdatePlayerStatisticsRequest::ClaimKey + Claim)) return AtServer;
    std::map<std::string, int> before = Underway;
    // The insertion leaves names that are already present alone, so the sent values win over the
    // older ones.
    before.insert(AtServer.begin(), AtServer.end());
    return before;
}

int AccountStats::Change(UserStatKey key, const std::map<std::string, int>& atServer) const {
    const std::string name = NameOf(key);
    // With 10 at the server, 13 underway and 14 now, the change is 1 if the claim has arrived and
    // 4 if it hasn't. This keeps an update whose answer was lost from being counted twice.
    return ValueIn(Values, name).value_or(0) - ValueIn(Before(atServer), name).value_or(0);
}

int AccountStats::Merge(UserStatKey key, const std::map<std::string, int>& stats) const {
    const std::optional<int> own = ValueIn(Values, NameOf(key)), atServer = ValueIn(stats, NameOf(key));
    const int present = atServer.value_or(0);
    // A statistic that this record doesn't know is taken from the server as it is.
    if (!own) return present;
    const int change = Change(key, stats);
    // A server that knows of less has lost something.
    if (IsCounter(key)) return std::max(*own, CappedSum(present, std::max(0, change)));
    // A streak that fell has been broken here, so the own value replaces the server's. One that
    // rose is continued from the server's number: from 2 to 4 here, with 3 there, gives 5.
    if (IsStreak(key) && atServer) return change < 0 ? *own : CappedSum(present, change);
    // Own value less change is the number this record started from. If the server still has it,
    // nobody else has written, and the own value is the later one. Otherwise the server's stands,
    // except for the language, where this device's choice wins.
    const bool isOwnLater = !atServer || *own - change == present || key == UserStatKey::UserLanguage;
    return isOwnLater ? *own : present;
}

void AccountStats::AddStanding(std::map<std::string, int>& merged,
                               const std::map<std::string, int>& atServer) const {
    const std::string rank = NameOf(UserStatKey::Rank);
    if (!Values.contains(rank)) return;
    // Rank and progress form one standing and are read and written as a pair. Merging them key by
    // key could join the rank of one device with the progress of another.
    const RankStanding before = StandingIn(Before(atServer));
    const RankStanding own = StandingIn(Values);
    const RankStanding sum = merged.contains(rank) ? AddSteps(StandingIn(merged), before, own) : own;
    merged[rank] = sum.Rank;
    merged[NameOf(UserStatKey::RankProgress)] = sum.Progress;
}

void AccountStats::AddTo(std::map<std::string, int>& merged,
                         const std::map<std::string, int>& atServer) const {
    for (const auto& [name, value] : Values) {
        const auto key = Parse<UserStatKey>(name);
        if (!key || key == UserStatKey::UserLanguage || IsOfStanding(*key)) continue;
        // A name that is new to the merged numbers gets a 0 here, which equals the 0 assumed below
        // for one that the server lacks.
        int& sum = merged[name];
        // Rises of several games are summed: if the server has 10, the merged number is 12 and
        // this record went from 10 to 13, the result is 15. Other values are merged in only while
        // the number is still the server's, so a change that has already been merged isn't
        // overwritten.
        if (const int change = Change(*key, atServer); AddsUp(*key) && change > 0)
            sum = CappedSum(sum, change);
        else if (sum == ValueIn(atServer, name).value_or(0))
            sum = Merge(*key, atServer);
    }
    AddStanding(merged, atServer);
}

UserStatsPlayFab::UserStatsPlayFab(VantleCommon::NetworkPlayerId networkPlayerId)
    : UserStats(networkPlayerId) {
    UserManager::Current().EventCurrentUserChanged.Add(this, &UserStatsPlayFab::OnCurrentUserChanged);
}

bool UserStatsPlayFab::Load(Action onLoadComplete, Action onLoadFailed) {
    if (!Account::Current().IsLoggedIn() || !IsCurrentUser()) return false;
    // Set before the wait for the save store, because Update would otherwise start another load in
    // the meantime.
    _isAsking = true;
    if (SaveGame::Instance()->IsLoading()) {
        Common::ContinuationManager::When([] { return !SaveGame::Instance()->IsLoading(); },
                                          [this, life = Life(), onLoadComplete, onLoadFailed] {
                                              if (!life.expired()) Load(onLoadComplete, onLoadFailed);
                                          });
        return true;
    }
    // The record must be read before the answer is merged, since its changes are measured against
    // what the server had when it was written.
    ReadDevice();
    PlayFabClient::Call(
        this, PlayFab::GetPlayerStatisticsRequest{},
        [this, onLoadComplete](const auto& result) {
            std::map<std::string, int> atServer;
            for (const auto& [name, value] : result.Statistics) atServer[name] = value;
            // Comes before Merge, which then treats the added progress like other changes of this
            // device and leaves it to be sent.
            AddOfflineProgress(atServer);
            Merge(atServer);
            _isLoaded = true;
            _isAsking = false;
            _news = News::Heard;
            if (onLoadComplete) onLoadComplete();
        },
        [this, onLoadFailed](const PlayFabError& error) {
            Log::Error("{0}", error.ToString());
            RetryLater();
            if (onLoadFailed) onLoadFailed();
        });
    return true;
}

std::string UserStatsPlayFab::SaveKey(VantleCommon::NetworkPlayerId id, int seat) {
    // Games that run at once on a device each have a seat and so a record of their own. Seat 0 has
    // the plain key, seat 2 ends in ".2".
    return std::string(SaveGameRuntime::AccountRecordKey) + id.ToString() +
           (seat > 0 ? "." + std::to_string(seat) : "");
}

// Another device may have brought the same already, so what the lost account's server had isn't added anew.
void UserStatsPlayFab::Inherit(VantleCommon::NetworkPlayerId lost, VantleCommon::NetworkPlayerId heir) {
    SaveGameRuntime& device = *SaveGame::DevicePrefs();
    // An heir with a record of its own keeps it, as moving the lost account's record there would
    // overwrite its unsent changes.
    if (HasRecord(heir)) return;
    for (int seat = 0; seat < FolderSeat::Count; ++seat) {
        if (!device.KeyExists(Category, SaveKey(lost, seat))) continue;
        device.SetString(Category, SaveKey(heir, seat), device.GetString(Category, SaveKey(lost, seat)));
        device.ClearKey(Category, SaveKey(lost, seat));
    }
}

bool UserStatsPlayFab::HasRecord(VantleCommon::NetworkPlayerId id) {
    for (int seat = 0; seat < FolderSeat::Count; ++seat)
        if (SaveGame::DevicePrefs()->KeyExists(Category, SaveKey(id, seat))) return true;
    return false;
}

bool UserStatsPlayFab::IsOfSamePlayer(const std::string& account) {
    const std::optional<uint64_t> id = ParseBackendId(account);
    if (!id) return false;
    const std::string& own = Account::Current().Id;
    const std::set<std::string> ofDevice = Account::Current().DeviceAccounts();
    if (!ofDevice.contains(own)) return false;
    // The save store is shared when it isn't the device's own preferences. Then it may hold
    // numbers of an account that this device has no record of, which the last line takes for the
    // same player's on another device.
    const bool isShared = SaveGame::Instance() != SaveGame::DevicePrefs();
    // Whoever copies the data folder to another device has the same account on both.
    if (account == own) return isShared && IsOfDeviceAlone();
    return ofDevice.contains(account) || (isShared && !HasRecord(VantleCommon::NetworkPlayerId(*id)));
}

void UserStatsPlayFab::ReadDevice() {
    if (_copy != Copy::Unread) return;
    SaveGameRuntime& shared = *SaveGame::Instance();
    // Versions before this one kept it where other devices have it, too.
    const bool wasShared = !HasRecord(NetworkPlayerId) && shared.KeyExists(Category, SaveKey(0));
    const auto writtenMeanwhile =
        std::exchange(_own, wasShared ? shared.Deserialize<AccountStats>(Category, SaveKey(0))
                                      : SaveGame::DevicePrefs()->Deserialize<AccountStats>(
                                            Category, SaveKey(Preferences::Seat().Number())));
    for (const auto& [name, value] : writtenMeanwhile.Values) _own.Values[name] = value;
    _copy = writtenMeanwhile.Values.empty() ? Copy::Saved : Copy::Changed;
    if (!wasShared) return;
    shared.ClearKey(Category, SaveKey(0));
    Save();
}

void UserStatsPlayFab::Save() {
    _copy = Copy::Saved;
    SaveGame::DevicePrefs()->Serialize(Category, SaveKey(Preferences::Seat().Number()), _own);
}

// Works in two passes. The first takes what is left of the offline progress for this account; the
// second hands it over, or leaves it carried until the shared folder has settled. The second also
// compares the save store's own numbers with the merged ones, so that progress of the same player
// from elsewhere is added.
void UserStatsPlayFab::AddOfflineProgress(const std::map<std::string, int>& atServer) {
    constexpr std::string_view Owner = SaveGameRuntime::ProgressOwnerKey;
    const auto& save = SaveGame::Instance();
    const std::string owner = save->GetString(Category, Owner);
    const bool isOfSamePlayer = owner == SaveGameRuntime::GivenToFolder || IsOfSamePlayer(owner);
    for (const UserStatKey key : GetValues<UserStatKey>()) {
        if (!IsProgress(key)) continue;
        // Versions before this one didn't count apart what was earned without an account.
        if (const int all = save->GetInt(Category, NameOf(key));
            owner.empty() && all > save->GetInt(Category, OfflineKey(key)))
            save->SetInt(Category, OfflineKey(key), all);
        Take(key);
    }
    // Asked after the first pass, because it is the takings just written that the folder must know
    // of.
    _isCarrying = !MayArrive();
    int matches = 0;
    for (const UserStatKey key : GetValues<UserStatKey>()) {
        if (!IsProgress(key)) continue;
        const std::string name = NameOf(key);
        const int earned = _isCarrying ? 0 : HandOver(key);
        // Raises the own value but not the server's known one, so the difference shows up as a
        // change to be sent.
        if (earned > 0) _own.Values[name] = CappedSum(_own.Values[name], earned);
        if (key == UserStatKey::GamesCompleted) matches = earned;
        // The save store's number includes what is still carried, which must not enter by this way
        // as well. With 20 stored and 5 carried, 15 come from elsewhere; if the merge yields 12,
        // the own value rises by 3.
        const int elsewhere = isOfSamePlayer ? save->GetInt(Category, name) - Carried(key) : 0;
        if (const int known = _own.Merge(key, atServer); elsewhere > known)
            _own.Values[name] = CappedSum(_own.Values[name], elsewhere - known);
    }
    // From now on the store's numbers belong to this account, and the next load judges by this
    // owner whether they may be added.
    save->SetString(Category, Owner, Account::Current().Id);
    Save();
    if (matches > 0) EventOfflineMatchesCounted.Raise(matches);
}

void UserStatsPlayFab::Merge(const std::map<std::string, int>& atServer) {
    std::map<std::string, int> merged = atServer;
    for (const auto& [name, value] : _own.Values)
        if (const auto key = Parse<UserStatKey>(name); key && !IsOfStanding(*key))
            merged[name] = _own.Merge(*key, atServer);
    _own.AddStanding(merged, atServer);
    // The seats stay in this list until the end of the method, so the ended games' records are
    // saved as taken over while their seats are still held.
    const std::vector<FolderSeat> ended = TakeOverFromEndedGames(merged, atServer);
    for (const auto& [unique, kind] : UniqueCounters) {
        // Counted anew from the merged numbers instead of added: heroes that were played on
        // different devices count together, and one played on both counts once. The server's
        // number is kept if it is higher.
        const auto count = std::ranges::count_if(
            merged, [&](const auto& stat) { return stat.first.starts_with(kind) && stat.second > 0; });
        if (count > 0)
            merged[NameOf(unique)] = std::max(ValueIn(atServer, NameOf(unique)).value_or(0), int(count));
    }
    // The server's answer becomes the new base, and the old claim and what was underway are
    // settled by it. Where the values filled in below differ from the base, they are what
    // NoteUnderway will find.
    _own = {{}, atServer, {}, {}};
    for (const UserStatKey key : GetValues<UserStatKey>())
        if (IsProgress(key) || merged.contains(NameOf(key))) {
            const int value = ValueIn(merged, NameOf(key)).value_or(0);
            _own.Values[NameOf(key)] = value;
            // The carried part is added because the save store is to show the player's full number
            // even before the account has got it. AddOfflineProgress subtracts it again.
            if (IsProgress(key)) StoreApart(key, CappedSum(value, Carried(key)));
        }
    Save();
    if (!ended.empty()) Preferences::Save();  // before another game may take them over
}

std::vector<FolderSeat> UserStatsPlayFab::TakeOverFromEndedGames(std::map<std::string, int>& merged,
                                                                 const std::map<std::string, int>& atServer) {
    SaveGameRuntime& device = *SaveGame::DevicePrefs();
    std::vector<FolderSeat> ended;
    for (int number = 0; number < FolderSeat::Count; ++number) {
        const std::string key = SaveKey(number);
        // This game's own seat is skipped, as its record is already in memory.
        if (number == Preferences::Seat().Number() || !device.KeyExists(Category, key)) continue;
        std::optional<FolderSeat> seat = FolderSeat::Take(Vantle::DataFolder(), number);
        // A seat that can't be taken keeps its record untouched for a later load.
        if (!seat) continue;
        Preferences::Save();  // which reads what that game has written last
        device.Deserialize<AccountStats>(Category, key).AddTo(merged, atServer);
        device.ClearKey(Category, key);
        // The seat moves to the caller, which has to hold it until the cleared record is saved.
        ended.push_back(std::move(*seat));
    }
    return ended;
}

// Keeps the value in the save store too, for a player without an account or on another device.
void UserStatsPlayFab::StoreApart(UserStatKey key, int value, int rise) {
    SaveGameRuntime& save = *SaveGame::Instance();
    // A rise is added so that games sharing the store don't overwrite each other. Otherwise the
    // number is written only if it differs, which spares the store a needless change.
    if (rise > 0 && AddsUp(key))
        save.IncrementInt(Category, NameOf(key), rise);
    else if (save.GetInt(Category, NameOf(key)) != value)
        save.SetInt(Category, NameOf(key), value);
}

bool UserStatsPlayFab::SetInt(UserStatKey key, int value) {
    if (key == UserStatKey::None || !Account::Current().IsLoggedIn() || !IsCurrentUser()) return false;
    // Changes that were only about to be sent are sent with this one.
    if (std::exchange(_news, News::Unheard) == News::Noted) _own.Underway.clear();
    // The rise is measured against the old value and so has to come before the assignment below.
    if (IsProgress(key)) StoreApart(key, value, value - GetIntOrDefault(key));
    _own.Values[NameOf(key)] = value;
    // With the saved match that has brought it and is cleared now: one of the two outlasts a power cut.
    if (_copy != Copy::Unread) Save();
    return true;
}

std::optional<int> UserStatsPlayFab::GetInt(UserStatKey key) const {
    return ValueIn(_own.Values, NameOf(key));
}

void UserStatsPlayFab::Update() {
    // Takes one step per call: Unheard loads, Heard notes the changes, Noted sends them, and None
    // rests. Nothing starts while an answer is awaited or before the time of the next try. Sending
    // waits until the preferences are saved or have failed to save, and carried progress starts a
    // new load once it may arrive.
    if (!_isAsking && Vantle::Clock::RealTimeSinceStart() >= _nextTry) {
        if (_news == News::Unheard)
            Load();
        else if (_news == News::Heard)
            NoteUnderway();
        else if (_news == News::Noted && (Preferences::IsSaved() || Preferences::Failure()))
            Send();
        else if (_news == News::None && _isCarrying && MayArrive())
            Load();
    }
    // Runs after the step above, so changes noted in this call are saved in it too, and Send comes
    // in a later one.
    if (_copy == Copy::Changed) Save();
}

// On the device first: a game that ends before the answer has come must know that it may have been counted.
void UserStatsPlayFab::NoteUnderway() {
    for (const auto& [name, value] : _own.Values)
        if (ValueIn(_own.AtServer, name).value_or(0) != value) _own.Underway[name] = value;
    // The new claim belongs to this set of changes alone and is what Before looks for if the
    // answer gets lost.
    _own.Claim = Common::NewGuid();
    _news = _own.Underway.empty() ? News::None : News::Noted;
    if (_news == News::Noted) _copy = Copy::Changed;
}

void UserStatsPlayFab::Send() {
    PlayFab::UpdatePlayerStatisticsRequest request{.Claim = _own.Claim};
    for (const auto& [name, value] : _own.Underway) {
        request.Statistics.push_back({name, value});
        // Numbers that add up are sent with their starting point: 14 with 10 before it stands for
        // a rise of 4.
        if (AddsUp(Parse<UserStatKey>(name).value_or(UserStatKey::None)))
            request.Statistics.back().Before = ValueIn(_own.AtServer, name).value_or(0);
    }
    // Reset before the call, so that a SetInt made while the answer is awaited can set it to
    // Unheard and isn't overlooked.
    _news = News::None;
    _isAsking = true;
    PlayFabClient::Call(
        this, request,
        [this, sent = _own.Underway](const auto&) {
            // The base takes on what was sent and not the current values, which may have changed
            // since. Those later changes remain to be sent.
            for (const auto& [name, value] : sent) _own.AtServer[name] = value;
            _own.Underway.clear();
            _copy = Copy::Changed;
            _isAsking = false;
        },
        [this](const PlayFabError& error) {
            // What is underway and its claim are kept, because a failed call may still have
            // arrived. The load that follows finds out.
            Log::Error("{0}", error.ToString());
            RetryLater();
        });
}

void UserStatsPlayFab::RetryLater() {
    constexpr float Seconds = 30;
    _nextTry = Vantle::Clock::RealTimeSinceStart() + Seconds;
    _isAsking = false;
    // The next try begins with a load, even if it was the sending that failed.
    _news = News::Unheard;
}

bool UserStatsGooglePlay::Load(Action onLoadComplete, Action) {
    // Until the counts arrive, and also if none do, GetInt has no value for the keys. The
    // completion action is called in both outcomes.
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
    // Keys whose setting is empty have ended up under one empty id, which is removed so that it
    // can't stand for an event.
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
    // Events can only be raised, so a target becomes a difference: from 7 to 10 is an increment of
    // 3. An equal or lower value is refused, as is a key without a fetched count.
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
    // An increment of 0 succeeds without a call, even for an unknown key. A negative one, or a key
    // without a fetched event, gives false.
    if (increment <= 0 || !_events.contains(key)) return increment == 0;
    PlatformSocial::Current().IncrementEvent(_events.at(key).first, increment);
    return true;
}

}  // namespace Veskaran::VantleCommon
