#include "persistence/cloud/SaveGameGooglePlay.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "common/core/LocalTime.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/saving/Bson.h"
#include "common/text/TextHash.h"
#include "persistence/SaveTroubles.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {
namespace {

using Vantle::Preferences;

constexpr float LongestLoadingSeconds = 10;
constexpr float SecondsPerFetch = 5;
constexpr std::chrono::seconds LongestFarewell(5);

std::string Category2Filename(SaveGameCategory category) { return NameOf(category); }
std::optional<SaveGameCategory> Filename2Category(std::string_view filename) {
    return Parse<SaveGameCategory>(filename);
}

// The content of one saved game.
struct SerializedCategory {
    std::vector<std::string> Keys;
    std::vector<std::string> Values;

    SAVED_RECORD(SerializedCategory)
};

SAVED_MEMBERS(SerializedCategory, Keys, Values)

std::string EncodeCategory(const CategoryTexts& texts) {
    SerializedCategory record;
    for (const auto& [key, value] : texts) {
        record.Keys.push_back(key);
        record.Values.push_back(value);
    }
    return Common::ToBson(record);
}

std::optional<CategoryTexts> DecodeCategory(std::string_view bytes) {
    SerializedCategory record;
    Common::ObjectRegion none;
    std::string error;
    if (bytes.size() > SharedCopy::Room || !Common::FromBson(bytes, record, none, error) ||
        record.Keys.size() != record.Values.size())
        return std::nullopt;
    CategoryTexts texts;
    for (size_t index = 0; index < record.Keys.size(); ++index)
        texts.emplace(std::move(record.Keys[index]), std::move(record.Values[index]));
    return texts;
}

// Each player of the service has his own place on the device, which this names.
std::string NameOfOwner(const SavedGamesClient& client) {
    return Common::Format("{0:x8}", uint32_t(Common::TextHash(client.Owner())));
}

}  // namespace

SaveGameGooglePlay::SaveGameGooglePlay(std::shared_ptr<SavedGamesClient> client)
    : SharedCopy(NameOfOwner(*client)), _client(std::move(client)), _disk("Disk." + NameOfOwner(*_client)) {
    for (const SaveGameCategory category : GetValues<SaveGameCategory>()) _dataList.push_back({category});
}

template <class Result>
SavedGamesClient::Answer<Result> SaveGameGooglePlay::Await(SaveGameData& data, WaitCategory wait,
                                                           void (SaveGameGooglePlay::*handler)(SaveGameData&,
                                                                                               Status,
                                                                                               Result)) {
    data.Waits = wait;
    return [this, &data, handler, life = _requests.Life()](Status status, Result result) {
        if (life.expired()) return;
        data.Waits = WaitCategory::Empty;
        (this->*handler)(data, status, std::move(result));
    };
}

void SaveGameGooglePlay::Update() {
    _client->Update();
    if (_loadingEnd && Time::UnscaledTime() > *_loadingEnd) DontWaitAnyLoading();
    if (!_client->IsAuthenticated() || !_client->HasCurrentUser() || !_client->IsInitialized() || IsWaiting())
        return;
    if (Time::UnscaledTime() >= _nextFetch)
        FetchSavesMetaData();
    else
        Flush();
}

void SaveGameGooglePlay::SendAll() {
    const auto end = std::chrono::steady_clock::now() + LongestFarewell;
    _nextFetch = std::numeric_limits<float>::max();
    const auto isSending = [this](const SaveGameData& data) {
        return !data.IsAway && (data.Waits != WaitCategory::Empty || Unsent(data.Category) != 0);
    };
    for (Update(); std::ranges::any_of(_dataList, isSending) && std::chrono::steady_clock::now() < end;
         Update())
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

// Loading.

Vantle::Routine SaveGameGooglePlay::Init() {
    if (!_client->IsInitialized()) {
        Log::Warn(LogTag::SaveGame, "Play Games Platform not yet initialized, waiting...");
        _client->CurrentUserChanged.Add(this, &SaveGameGooglePlay::LoadFilesFromCloud);
        co_return;
    }
    LoadFilesFromCloud();
    co_await Vantle::Until([&] { return !IsReading(); });
}

bool SaveGameGooglePlay::IsLoading() const { return !_client->HasCurrentUser() || IsReading(); }

bool SaveGameGooglePlay::IsWaiting() const {
    return std::ranges::any_of(_dataList,
                               [](const SaveGameData& data) { return data.Waits != WaitCategory::Empty; });
}

bool SaveGameGooglePlay::IsReading() const {
    return _loadingEnd && std::ranges::any_of(_dataList, [](const SaveGameData& data) {
               return !data.IsRead && data.Waits != WaitCategory::Empty;
           });
}

void SaveGameGooglePlay::DontWaitAnyLoading() {
    _loadingEnd.reset();
    if (!std::ranges::all_of(_dataList, &SaveGameData::IsRead)) OnAway();
}

void SaveGameGooglePlay::LoadFilesFromCloud() {
    if (IsReading()) return;
    _requests.Clear();
    for (SaveGameData& data : _dataList) data = {data.Category};
    if (!_client->HasCurrentUser()) return Log::Warn(LogTag::SaveGame, "current user is null");
    if (!_client->IsInitialized())
        return Log::Warn(LogTag::SaveGame, "Play Games Platform not yet initialized");
    _loadingEnd = Time::UnscaledTime() + LongestLoadingSeconds;
    FetchSavesMetaData();
}

void SaveGameGooglePlay::FetchSavesMetaData() {
    _nextFetch = Time::UnscaledTime() + SecondsPerFetch;
    for (SaveGameData& data : _dataList) data.Waits = WaitCategory::FetchMetaData;
    _client->FetchAllSavedGames([this, life = _requests.Life()](Status status, std::vector<SavedGame> games) {
        if (!life.expired()) ProcessFetchedMetaDataResults(status, games);
    });
}

// Decides what an empty folder means. If its disk may be away, nothing is written, since that would be hidden
// once the disk is back. If somebody has emptied the folder, it is filled again. If it was never used, it
// takes over what was played on this device.
void SaveGameGooglePlay::ProcessFetchedMetaDataResults(Status status,
                                                       const std::vector<SavedGame>& filesMeta) {
    std::map<SaveGameCategory, std::string> revisions;
    for (const SavedGame& game : filesMeta)
        if (const auto category = Filename2Category(game->Filename)) revisions[*category] = game->Revision;
    const std::string place = _client->Place(), former = Preferences::GetString(_disk);
    const bool isSamePlace = !place.empty() && place == former;
    for (SaveGameData& data : _dataList) data.Waits = WaitCategory::Empty;
    if (status != Status::Success || (revisions.empty() && !IsNew() && !isSamePlace)) {
        if (!_isTroubled) Log::Warn(LogTag::SaveGame, "Could not fetch cloud saves");
        return OnAway();
    }
    for (SaveGameData& data : _dataList) data.IsAway = false;
    if (place != former) Preferences::SetString(_disk, place);
    if (IsNew() && revisions.empty()) {
        if (!OwesAny()) TakeOverDevice();
        OfferAll();
    }
    for (SaveGameData& data : _dataList) {
        if (revisions[data.Category] != SeenRevision(data.Category))
            OpenSavedGame(data);
        else
            data.IsRead = true;
    }
}

void SaveGameGooglePlay::OpenSavedGame(SaveGameData& data) {
    _client->Open(Category2Filename(data.Category), ConflictResolutionStrategy::UseOriginal,
                  Await(data, WaitCategory::OpenFile, &SaveGameGooglePlay::OnSavedGameOpened));
}

void SaveGameGooglePlay::OnSavedGameOpened(SaveGameData& data, Status status, SavedGame game) {
    if (status != Status::Success || !game) return OnFailure(data, "opened", NameOf(status));
    data.OpenedFile = std::move(game);
    if (data.OpenedFile->Revision != SeenRevision(data.Category)) return LoadGameData(data);
    data.IsRead = true;
    if (Unsent(data.Category) != 0) SaveGame(data);
}

void SaveGameGooglePlay::LoadGameData(SaveGameData& data) {
    _client->ReadBinaryData(data.OpenedFile,
                            Await(data, WaitCategory::ReadFile, &SaveGameGooglePlay::OnGameDataLoaded));
}

// The device's copy takes the place of a saved game that is gone, damaged or too large. What was there is
// also kept aside, since a new device has no copy. It counts as unseen until it is whole again.
void SaveGameGooglePlay::OnGameDataLoaded(SaveGameData& data, Status status, std::string bytes) {
    if (status != Status::Success) return OnFailure(data, "read", NameOf(status));
    data.IsRead = true;
    const std::optional<CategoryTexts> theirs = DecodeCategory(bytes);
    const bool isJoined = theirs && JoinWith(data.Category, *theirs);
    if (!isJoined && !bytes.empty()) {
        Log::CheckWarn(LogTag::SaveGame, _isTroubled, "The saved game '{0}' is damaged", data.Category);
        auto damaged = std::make_shared<SavedGamesClient::Metadata>(*data.OpenedFile);
        damaged->IsDamaged = true;
        data.OpenedFile = std::move(damaged);
    }
    if (data.OpenedFile->IsDamaged || TextsOf(data.Category) != theirs.value_or(CategoryTexts()))
        return SaveGame(data);
    Settle(data.Category, data.OpenedFile->Revision, Unsent(data.Category));
}

// Sending.

// The folder counts as back once nothing is left to be read or sent. Before that, it may be there but full,
// or locked.
void SaveGameGooglePlay::Flush() {
    if (!OwesAny()) {
        if (_isTroubled && std::ranges::none_of(_dataList, &SaveGameData::IsAway)) {
            _isTroubled = false;
            SaveTroubles::End(SaveTrouble::SharedFolderAway);
        }
        return;
    }
    for (SaveGameData& data : _dataList)
        if (!data.IsAway && Unsent(data.Category) != 0) OpenSavedGame(data);
}

void SaveGameGooglePlay::SaveGame(SaveGameData& data) {
    data.Changes = Unsent(data.Category);
    std::string bytes = EncodeCategory(Sign(data.Category));
    const std::string description = Common::Format(
        "{0}/{1} - {2:yyyy-MM-dd HH:mm:ss}", data.OpenedFile->Filename, bytes.size(), Common::LocalTimeNow());
    _client->CommitUpdate(data.OpenedFile, description, std::move(bytes),
                          Await(data, WaitCategory::WriteFile, &SaveGameGooglePlay::OnSavedGameWritten));
}

// A text that has changed again since it was sent stays marked. After a conflict, the next flush first reads
// what the other device has written.
void SaveGameGooglePlay::OnSavedGameWritten(SaveGameData& data, Status status, SavedGame game) {
    if (status == Status::Conflict) return;
    if (status != Status::Success || !game) return OnFailure(data, "written", NameOf(status));
    Settle(data.Category, game->Revision, data.Changes);
}

// Only this category has to wait for the next fetch, and no other.
void SaveGameGooglePlay::OnFailure(SaveGameData& data, std::string_view what, std::string_view reason) {
    if (!_isTroubled)
        Log::Warn(LogTag::SaveGame, "The saved game '{0}' can't be {1}: {2}", data.Category, what, reason);
    const bool isNew = SeenRevision(data.Category).empty() && Unsent(data.Category) == 0;
    if (!std::exchange(data.IsRead, true) && isNew) TakeOverDevice(data.Category);
    data.IsAway = true;
    ReportTrouble();
}

// A device that has never reached the folder goes on with its own progress meanwhile. Otherwise its player
// would be taken for a newcomer.
void SaveGameGooglePlay::OnAway() {
    if (!_isTroubled && IsNew() && !OwesAny()) TakeOverDevice();
    _loadingEnd.reset();
    for (SaveGameData& data : _dataList) data.IsAway = true;
    ReportTrouble();
}

void SaveGameGooglePlay::ReportTrouble() {
    _isTroubled = true;
    SaveTroubles::Report(SaveTrouble::SharedFolderAway);
}

}  // namespace Veskaran::VantleCommon
