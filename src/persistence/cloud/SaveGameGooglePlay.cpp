#include "persistence/cloud/SaveGameGooglePlay.h"

#include <algorithm>

#include "common/core/LocalTime.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/saving/Bson.h"

namespace Veskaran::VantleCommon {
namespace {

constexpr float LongestLoadingSeconds = 10;
constexpr float RetrySeconds = 5;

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

template <class Map>
std::string EncodeCategory(const Map& values) {
    SerializedCategory record;
    for (const auto& [key, value] : values) {
        record.Keys.push_back(key);
        record.Values.push_back(value);
    }
    return Common::ToBson(record);
}

template <class Map>
std::optional<Map> DecodeCategory(std::string_view bytes, std::string& error) {
    SerializedCategory record;
    Common::ObjectRegion none;
    if (!Common::FromBson(bytes, record, none, error)) return std::nullopt;
    if (record.Keys.size() != record.Values.size()) {
        error = "the keys and the values differ in number";
        return std::nullopt;
    }
    Map values;
    for (size_t index = 0; index < record.Keys.size(); ++index)
        values.emplace(std::move(record.Keys[index]), std::move(record.Values[index]));
    return values;
}

}  // namespace

SaveGameGooglePlay::SaveGameGooglePlay(std::shared_ptr<SavedGamesClient> client)
    : _client(std::move(client)) {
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
    Flush();
}

// Values.

std::optional<std::string> SaveGameGooglePlay::Read(SaveGameCategory category, std::string_view key) const {
    const std::optional<Values>& values = _dataList[size_t(category)].Data;
    if (!values) return std::nullopt;
    const auto found = values->find(key);
    return found == values->end() ? std::nullopt : std::optional(found->second);
}

void SaveGameGooglePlay::Write(SaveGameCategory category, std::string_view key, std::string_view text) {
    SaveGameData& data = _dataList[size_t(category)];
    // A cleared category gets its version with its first value, or when it is sent.
    if (!data.Data && key == VersionKey && GetVersion(category) != 0) return;
    if (Read(category, key) == text) return;
    AddNewCategory(data).insert_or_assign(std::string(key), std::string(text));
    data.IsDirty = true;
}

void SaveGameGooglePlay::Remove(SaveGameCategory category, std::string_view key) {
    SaveGameData& data = _dataList[size_t(category)];
    if (data.Data && data.Data->erase(std::string(key)) != 0) data.IsDirty = true;
}

void SaveGameGooglePlay::RemoveAll(SaveGameCategory category) {
    SaveGameData& data = _dataList[size_t(category)];
    if (data.Data) data.IsDirty = true;
    data.Data.reset();
}

SaveGameGooglePlay::Values& SaveGameGooglePlay::AddNewCategory(SaveGameData& data) {
    if (data.Data) return *data.Data;
    Values& values = data.Data.emplace();
    if (const int version = GetVersion(data.Category)) values.emplace(VersionKey, std::to_string(version));
    return values;
}

// Loading.

Vantle::Routine SaveGameGooglePlay::Init() {
    if (!_client->IsInitialized()) {
        Log::Warn(LogTag::SaveGame, "Play Games Platform not yet initialized, waiting...");
        _client->CurrentUserChanged.Add(this, &SaveGameGooglePlay::LoadFilesFromCloud);
        co_return;
    }
    FetchSavesMetaData();
    co_await Vantle::Until([&] { return !IsReading(); });
}

bool SaveGameGooglePlay::IsLoading() const { return !_client->HasCurrentUser() || IsReading(); }

bool SaveGameGooglePlay::IsReading() const {
    return _loadingEnd && std::ranges::any_of(_dataList, [](const SaveGameData& data) {
               return !data.IsRead && data.Waits != WaitCategory::Empty;
           });
}

void SaveGameGooglePlay::DontWaitAnyLoading() {
    _loadingEnd.reset();
    for (SaveGameData& data : _dataList)
        if (!data.IsRead) data.Waits = WaitCategory::Empty;
}

void SaveGameGooglePlay::LoadFilesFromCloud() {
    if (IsReading()) return;
    _requests.Clear();
    for (SaveGameData& data : _dataList) data = {data.Category};
    if (!_client->HasCurrentUser())
        Log::Warn(LogTag::SaveGame, "current user is null");
    else if (!_client->IsInitialized())
        Log::Warn(LogTag::SaveGame, "Play Games Platform not yet initialized");
    else
        FetchSavesMetaData();
}

void SaveGameGooglePlay::FetchSavesMetaData() {
    _loadingEnd = Time::UnscaledTime() + LongestLoadingSeconds;
    for (SaveGameData& data : _dataList) data.Waits = WaitCategory::FetchMetaData;
    _client->FetchAllSavedGames([this, life = _requests.Life()](Status status, std::vector<SavedGame> games) {
        if (!life.expired()) ProcessFetchedMetaDataResults(status, games);
    });
}

void SaveGameGooglePlay::ProcessFetchedMetaDataResults(Status status,
                                                       const std::vector<SavedGame>& filesMeta) {
    for (SaveGameData& data : _dataList) data.Waits = WaitCategory::Empty;
    if (!Log::CheckWarn(LogTag::SaveGame, status == Status::Success, "Could not fetch cloud saves")) return;
    for (const SavedGame& game : filesMeta)
        if (const auto category = Filename2Category(game->Filename); category && game->IsOpen)
            _dataList[size_t(*category)].OpenedFile = game;
    for (SaveGameData& data : _dataList) {
        if (data.OpenedFile && data.OpenedFile->IsOpen)
            LoadGameData(data);
        else
            OpenSavedGame(data);
    }
}

void SaveGameGooglePlay::OpenSavedGame(SaveGameData& data) {
    _client->Open(Category2Filename(data.Category), ConflictResolutionStrategy::UseOriginal,
                  Await(data, WaitCategory::OpenFile, &SaveGameGooglePlay::OnSavedGameOpened));
}

void SaveGameGooglePlay::OnSavedGameOpened(SaveGameData& data, Status status, SavedGame game) {
    if (status != Status::Success || !game)
        return Log::Warn(LogTag::SaveGame, "Save open error: {0} for game '{1}'", status, data.Category);
    data.OpenedFile = std::move(game);
    LoadGameData(data);
}

void SaveGameGooglePlay::LoadGameData(SaveGameData& data) {
    _client->ReadBinaryData(data.OpenedFile,
                            Await(data, WaitCategory::ReadFile, &SaveGameGooglePlay::OnGameDataLoaded));
}

// Damaged content counts as read: it is of no use, and would otherwise keep the category from being saved.
void SaveGameGooglePlay::OnGameDataLoaded(SaveGameData& data, Status status, std::string bytes) {
    constexpr std::string_view Failure = "Game data load error for '{0}': {1}";
    if (status != Status::Success) return Log::Warn(LogTag::SaveGame, Failure, data.Category, status);
    data.IsRead = true;
    if (bytes.empty()) return;
    std::string error;
    std::optional<Values> values = DecodeCategory<Values>(bytes, error);
    if (!values) return Log::Warn(LogTag::SaveGame, Failure, data.Category, error);
    data.Data = std::move(values);
    data.IsDirty = false;
    CheckVersion(data.Category);
}

// Sending.

void SaveGameGooglePlay::Flush() {
    const auto isWaiting = [](const SaveGameData& data) { return data.Waits != WaitCategory::Empty; };
    if (!_client->IsAuthenticated() || !_client->HasCurrentUser() || Time::UnscaledTime() < _retryTime ||
        std::ranges::any_of(_dataList, isWaiting))
        return;
    for (SaveGameData& data : _dataList)
        if (data.IsDirty && data.IsRead) Upload(data);
}

void SaveGameGooglePlay::Upload(SaveGameData& data) {
    if (!data.Data && GetVersion(data.Category) == 0)
        DeleteGameData(data);
    else if (data.OpenedFile && data.OpenedFile->IsOpen)
        SaveGame(data);
    else
        OpenSavedGameForWriting(data);
}

void SaveGameGooglePlay::SaveGame(SaveGameData& data) {
    data.IsDirty = false;
    std::string bytes = EncodeCategory(AddNewCategory(data));
    const std::string description = Common::Format(
        "{0}/{1} - {2:yyyy-MM-dd HH:mm:ss}", data.OpenedFile->Filename, bytes.size(), Common::LocalTimeNow());
    _client->CommitUpdate(data.OpenedFile, description, std::move(bytes),
                          Await(data, WaitCategory::WriteFile, &SaveGameGooglePlay::OnSavedGameWritten));
}

// The category stays dirty, so a later flush writes it.
void SaveGameGooglePlay::OpenSavedGameForWriting(SaveGameData& data) {
    Log::Warn(LogTag::SaveGame, "Category '{0}' is still not opened. Opening it firstly", data.Category);
    _client->Open(Category2Filename(data.Category), ConflictResolutionStrategy::UseOriginal,
                  Await(data, WaitCategory::OpenFile, &SaveGameGooglePlay::OnOpenedForWriting));
}

void SaveGameGooglePlay::DeleteGameData(SaveGameData& data) {
    data.IsDirty = false;
    _client->Open(Category2Filename(data.Category), ConflictResolutionStrategy::UseLongestPlaytime,
                  Await(data, WaitCategory::DeleteFile, &SaveGameGooglePlay::DeleteSavedGame));
}

void SaveGameGooglePlay::OnOpenedForWriting(SaveGameData& data, Status status, SavedGame game) {
    data.OpenedFile = status == Status::Success ? std::move(game) : nullptr;
    if (data.OpenedFile) return;
    Log::Warn(LogTag::SaveGame, "Save open error: '{0}' for game {1}", status, data.Category);
    RetryLater(data);
}

void SaveGameGooglePlay::OnSavedGameWritten(SaveGameData& data, Status status, SavedGame) {
    if (status == Status::Success) return;
    Log::Warn(LogTag::SaveGame, "Game '{0}' save error {1}", data.Category, status);
    RetryLater(data);
}

void SaveGameGooglePlay::DeleteSavedGame(SaveGameData& data, Status status, SavedGame game) {
    if (status == Status::Success && game) return _client->Delete(game);
    Log::Warn(LogTag::SaveGame, "Could not delete saved game '{0}'", data.Category);
    RetryLater(data);
}

void SaveGameGooglePlay::RetryLater(SaveGameData& data) {
    data.IsDirty = true;
    _retryTime = Time::UnscaledTime() + RetrySeconds;
}

}  // namespace Veskaran::VantleCommon
