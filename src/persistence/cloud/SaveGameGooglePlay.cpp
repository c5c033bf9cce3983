#include "persistence/cloud/SaveGameGooglePlay.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "common/core/LocalTime.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/saving/Bson.h"
#include "common/saving/JsonText.h"
#include "common/text/TextHash.h"
#include "persistence/SaveTroubles.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {
namespace {

using Vantle::Preferences;

// These begin keys of the device's preferences, before a folder's name and a category: the device's copy of
// the texts, and the last revision that it has seen.
const std::string PlaceKey = "Cloud.", SeenKey = "Seen.";
// Likewise, before a folder's name alone: the disk on which the folder was.
const std::string DiskKey = "Disk.";

constexpr float LongestLoadingSeconds = 10;
constexpr float SecondsPerFetch = 5;
constexpr std::chrono::seconds LongestFarewell(5);
// Far more than any match needs. A larger file, which only somebody else can have put there, could hold up
// the start for minutes, and fill the device's preferences until they can't be written any more. The notes of
// SharedCounts come on top of MostKeys.
constexpr size_t LargestCategory = 8 << 20, MostKeys = 5000;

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

// How many bytes the category takes in the device's preferences. A control character takes six there, and a
// key stands there up to four times: with its text, in the category's list, as a mark, and with what was
// counted.
size_t SizeOnDevice(SerializedCategory& record) {
    return Common::ToJson(record.Values).size() + 4 * Common::ToJson(record.Keys).size();
}

std::optional<CategoryTexts> DecodeCategory(std::string_view bytes) {
    SerializedCategory record;
    Common::ObjectRegion none;
    std::string error;
    if (bytes.size() > LargestCategory || !Common::FromBson(bytes, record, none, error) ||
        record.Keys.size() != record.Values.size() ||
        record.Keys.size() - size_t(std::ranges::count_if(record.Keys, &SharedCounts::IsNote)) > MostKeys ||
        SizeOnDevice(record) > LargestCategory)
        return std::nullopt;
    CategoryTexts texts;
    for (size_t index = 0; index < record.Keys.size(); ++index)
        texts.emplace(std::move(record.Keys[index]), std::move(record.Values[index]));
    return texts;
}

// Whether a text isn't shared with other devices. The news matter only where they are read, and their
// pictures are large.
bool StaysOnDevice(SaveGameCategory category, std::string_view key) {
    using Store = SaveGameRuntime;
    for (const std::string_view beginning : {Store::SecretKey, Store::AccountRecordKey, Store::PartyKey})
        if (key.starts_with(beginning)) return true;
    return category == SaveGameCategory::Newsfeed;
}

// Each player of the service has his own place on the device, which this names.
std::string NameOfOwner(const SavedGamesClient& client) {
    return Common::Format("{0:x8}", uint32_t(Common::TextHash(client.Owner())));
}

}  // namespace

SaveGameGooglePlay::SaveGameGooglePlay(std::shared_ptr<SavedGamesClient> client)
    : SaveGameDevicePrefs(PlaceKey + NameOfOwner(*client)),
      _client(std::move(client)),
      _owner(NameOfOwner(*_client)),
      _marks("Unsent." + _owner + "."),
      _counts(_owner) {
    for (const SaveGameCategory category : GetValues<SaveGameCategory>()) {
        _dataList.push_back({category});
        const CategoryTexts texts = TextsOf(category);
        _counts.CatchUp(category, texts, texts);
    }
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
        return !data.IsAway && (data.Waits != WaitCategory::Empty || !Unsent(data.Category).empty());
    };
    for (Update(); std::ranges::any_of(_dataList, isSending) && std::chrono::steady_clock::now() < end;
         Update())
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

// On the device.

void SaveGameGooglePlay::Write(SaveGameCategory category, std::string_view key, std::string_view text) {
    const std::optional<std::string> former = Read(category, key);
    if (former == text) return;
    SaveGameDevicePrefs::Write(category, key, text);
    _counts.Forget(category, key,
                   [&](const std::string& note) { return Read(category, note).value_or("0"); });
    Mark(category, key, former);
}

void SaveGameGooglePlay::Add(SaveGameCategory category, std::string_view key, int amount) {
    const std::optional<std::string> former = Read(category, key);
    SaveGameDevicePrefs::Add(category, key, amount);
    _counts.Add(category, key, amount);
    Mark(category, key, former);
}

void SaveGameGooglePlay::Remove(SaveGameCategory category, std::string_view key) {
    const std::optional<std::string> former = Read(category, key);
    if (!former || SharedCounts::IsNote(key)) return;
    SaveGameDevicePrefs::Remove(category, key);
    _counts.Forget(category, key,
                   [&](const std::string& note) { return Read(category, note).value_or("0"); });
    Mark(category, key, former);
}

bool SaveGameGooglePlay::IsNew() const {
    return std::ranges::all_of(
        _dataList, [this](const SaveGameData& data) { return SeenRevision(data.Category).empty(); });
}

std::set<std::string> SaveGameGooglePlay::FormerNames() const {
    std::set<std::string> names;
    for (const std::string& key : Preferences::KeysFrom(PlaceKey))
        names.insert(key.substr(PlaceKey.size(), key.find('.', PlaceKey.size()) - PlaceKey.size()));
    names.erase(_owner);
    return names;
}

void SaveGameGooglePlay::TakeOverDevice() {
    for (const SaveGameData& data : _dataList) TakeOverDevice(data.Category);
}

// Begins a category of a new folder with the device's own progress, and with that from other shared folders,
// one of which this may replace.
void SaveGameGooglePlay::TakeOverDevice(SaveGameCategory category) {
    CategoryTexts texts = SaveGameDevicePrefs().TextsOf(category);
    for (const std::string& name : FormerNames()) {
        const CategoryTexts former = SaveGameDevicePrefs(PlaceKey + name).TextsOf(category);
        texts = SharedTexts{category, former, former, {}}.MergeWith(texts);
    }
    for (const auto& [key, text] : texts)
        if (!StaysOnDevice(category, key)) SaveGameDevicePrefs::Write(category, key, text);
    _counts.CatchUp(category, {}, texts);
}

// Removes the offline progress from the device, once the folder has it. Otherwise an account would count it
// twice: from the folder, and from the device or the next folder.
void SaveGameGooglePlay::GiveAwayOfflineProgress() const {
    constexpr auto Category = SaveGameCategory::UserStats;
    SaveGameDevicePrefs device;
    for (const auto& [key, text] : device.TextsOf(Category))
        if (key.starts_with(OfflineKey) && KeyExists(Category, key)) device.ClearKey(Category, key);
    if (!device.KeyExists(Category, ProgressOwnerKey))
        device.SetString(Category, ProgressOwnerKey, GivenToFolder);
}

// Recognises a folder that now lies elsewhere, such as on a stick that was plugged in again, by a revision
// that this device has seen. What was played meanwhile is kept under the folder's former name.
void SaveGameGooglePlay::TakeOverFormerName(const Revisions& revisions) {
    const std::vector<std::string> keys = Preferences::KeysFrom(SeenKey);
    const auto known = std::ranges::find_if(keys, [&](const std::string& key) {
        const auto category = Filename2Category(key.substr(key.rfind('.') + 1));
        const auto revision = category ? revisions.find(*category) : revisions.end();
        return revision != revisions.end() && Preferences::GetString(key) == revision->second;
    });
    if (known != keys.end()) Rename(known->substr(SeenKey.size(), known->rfind('.') - SeenKey.size()));
}

// Recognises a folder in which another device has gone on with the games of one that this device has used
// before. The notes of this device's own writes give it away.
void SaveGameGooglePlay::RecogniseFormer(SaveGameCategory category, const CategoryTexts& theirs) {
    std::pair<int, std::string> latest;  // where this device has written most often
    for (const std::string& note : SharedCounts::NotesOfOwnWrites()) {
        if (!theirs.contains(note)) continue;
        if (KeyExists(category, note)) return;
        for (const std::string& name : FormerNames())
            latest = std::max(latest, {SaveGameDevicePrefs(PlaceKey + name).GetInt(category, note), name});
    }
    if (latest.first > 0) Rename(latest.second);
}

// Goes on with a former folder's data under this folder's name. Everything is fetched again, since the
// revisions differ.
void SaveGameGooglePlay::Rename(const std::string& former) {
    _nextFetch = 0;
    for (const std::string kind : {"Cloud.", "Unsent.", "Seen.", "Counted.", "WritesBegun.", "Writes."}) {
        for (const std::string& key : Preferences::KeysFrom(kind + former + ".")) {
            Preferences::SetString(kind + _owner + key.substr(kind.size() + former.size()),
                                   Preferences::GetString(key));
            Preferences::Remove(key);
        }
    }
}

bool SaveGameGooglePlay::OwesAny() const { return !Preferences::KeysFrom(_marks).empty(); }

void SaveGameGooglePlay::Mark(SaveGameCategory category, std::string_view key,
                              const std::optional<std::string>& former) {
    if (key != VersionKey && !SharedCounts::IsNote(key) && !Preferences::Has(MarkOf(category, key)))
        SetMark(category, key, former);
}

// Marks a text as not yet sent. Its former value is kept only where progress is counted: a match's texts are
// long, and their former values aren't needed.
void SaveGameGooglePlay::SetMark(SaveGameCategory category, std::string_view key,
                                 const std::optional<std::string>& former) {
    Preferences::SetString(MarkOf(category, key),
                           SharedTexts::CountsProgress(category) ? former.value_or("") : "");
}

void SaveGameGooglePlay::RenewMarks(SaveGameCategory category, const CategoryTexts& theirs) {
    for (const auto& [key, former] : Unsent(category)) {
        const auto found = theirs.find(key);
        const std::optional<std::string> text =
            found == theirs.end() ? std::nullopt : std::optional(found->second);
        if (Read(category, key) == text)
            Preferences::Remove(MarkOf(category, key));
        else
            SetMark(category, key, text);
    }
}

std::string SaveGameGooglePlay::MarkOf(SaveGameCategory category, std::string_view key) const {
    return (_marks + NameOf(category)).append(".").append(key);
}

CategoryTexts SaveGameGooglePlay::Unsent(SaveGameCategory category) const {
    CategoryTexts unsent;
    const std::string beginning = MarkOf(category, "");
    for (const std::string& mark : Preferences::KeysFrom(beginning))
        unsent.emplace(mark.substr(beginning.size()), Preferences::GetString(mark));
    return unsent;
}

void SaveGameGooglePlay::MarkAllUnsent(SaveGameCategory category) {
    for (const std::string& key : Keys(category)) Mark(category, key, std::nullopt);
}

std::string SaveGameGooglePlay::SeenRevision(SaveGameCategory category) const {
    return Preferences::GetString(Common::Format("{0}{1}.{2}", SeenKey, _owner, category));
}

void SaveGameGooglePlay::SetSeenRevision(SaveGameCategory category, const std::string& revision) {
    Preferences::SetString(Common::Format("{0}{1}.{2}", SeenKey, _owner, category), revision);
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
    Revisions revisions;
    for (const SavedGame& game : filesMeta)
        if (const auto category = Filename2Category(game->Filename)) revisions[*category] = game->Revision;
    const std::string place = _client->Place(), former = Preferences::GetString(DiskKey + _owner);
    const bool isSamePlace = !place.empty() && place == former;
    for (SaveGameData& data : _dataList) data.Waits = WaitCategory::Empty;
    if (status != Status::Success || (revisions.empty() && !IsNew() && !isSamePlace)) {
        if (!_isTroubled) Log::Warn(LogTag::SaveGame, "Could not fetch cloud saves");
        return OnAway();
    }
    for (SaveGameData& data : _dataList) data.IsAway = false;
    if (place != former) Preferences::SetString(DiskKey + _owner, place);
    if (IsNew() && !OwesAny()) revisions.empty() ? TakeOverDevice() : TakeOverFormerName(revisions);
    if (IsNew() && revisions.empty()) {
        for (const SaveGameData& data : _dataList) MarkAllUnsent(data.Category);
        GiveAwayOfflineProgress();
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
    SaveGame(data);
}

void SaveGameGooglePlay::LoadGameData(SaveGameData& data) {
    _client->ReadBinaryData(data.OpenedFile,
                            Await(data, WaitCategory::ReadFile, &SaveGameGooglePlay::OnGameDataLoaded));
}

// The device's copy takes the place of a saved game that is gone or damaged. A damaged one is also kept
// aside, since a new device has no copy. It counts as unseen until it is whole again.
void SaveGameGooglePlay::OnGameDataLoaded(SaveGameData& data, Status status, std::string bytes) {
    if (status != Status::Success) return OnFailure(data, "read", NameOf(status));
    data.IsRead = true;
    if (const std::optional<CategoryTexts> theirs = DecodeCategory(bytes)) {
        TakeTexts(data.Category, *theirs);
    } else {
        Log::CheckWarn(LogTag::SaveGame, bytes.empty() || _isTroubled, "The saved game '{0}' is damaged",
                       data.Category);
        MarkAllUnsent(data.Category);
        auto damaged = std::make_shared<SavedGamesClient::Metadata>(*data.OpenedFile);
        damaged->IsDamaged = !bytes.empty();
        data.OpenedFile = std::move(damaged);
    }
    if (!data.OpenedFile->IsDamaged) SetSeenRevision(data.Category, data.OpenedFile->Revision);
    SaveGame(data);
}

void SaveGameGooglePlay::TakeTexts(SaveGameCategory category, const CategoryTexts& theirs) {
    RecogniseFormer(category, theirs);
    const CategoryTexts own = TextsOf(category);
    _counts.CatchUp(category, own, theirs);
    _counts.Confirm(category, theirs);
    CategoryTexts whole = theirs;
    // Another device's write counts as lost only in a folder that this device has read before, and only for
    // progress: of two settings, the later one holds anyway.
    const bool knowsOthers = IsCategoryCloudSaved(category) && !SeenRevision(category).empty();
    if (_counts.HasLostWrite(category, theirs) ||
        (knowsOthers && _counts.HasLostWriteOfOthers(own, theirs))) {
        // A folder that has never heard of this device keeps what others have chosen there.
        if (IsCategoryCloudSaved(category) || theirs.contains(_counts.NoteOf(""))) MarkAllUnsent(category);
        _counts.Restore(category, own, whole);
    }
    const SharedTexts shared{category, own, Unsent(category), _counts.Due(category, whole)};
    const CategoryTexts merged = shared.MergeWith(whole);
    for (const auto& [key, text] : shared.Own)
        if (!merged.contains(key)) SaveGameDevicePrefs::Remove(category, key);
    for (const auto& [key, text] : merged) SaveGameDevicePrefs::Write(category, key, text);
    RenewMarks(category, theirs);
    CheckVersion(category);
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
        if (!data.IsAway && !Unsent(data.Category).empty()) OpenSavedGame(data);
}

void SaveGameGooglePlay::SaveGame(SaveGameData& data) {
    if (Unsent(data.Category).empty() && !data.OpenedFile->IsDamaged) return;
    data.Sending = TextsOf(data.Category);
    _counts.Sign(data.Category, data.Sending);
    std::string bytes = EncodeCategory(data.Sending);
    const std::string description = Common::Format(
        "{0}/{1} - {2:yyyy-MM-dd HH:mm:ss}", data.OpenedFile->Filename, bytes.size(), Common::LocalTimeNow());
    _client->CommitUpdate(data.OpenedFile, description, std::move(bytes),
                          Await(data, WaitCategory::WriteFile, &SaveGameGooglePlay::OnSavedGameWritten));
}

// A text that has changed again since it was sent stays marked. After a conflict, the next flush first reads
// what the other device has written.
void SaveGameGooglePlay::OnSavedGameWritten(SaveGameData& data, Status status, SavedGame game) {
    const CategoryTexts sent = std::move(data.Sending);
    if (status == Status::Conflict) return;
    if (status != Status::Success || !game) return OnFailure(data, "written", NameOf(status));
    _counts.Confirm(data.Category, sent);
    for (const auto& [key, text] : sent)
        if (SharedCounts::IsNote(key)) SaveGameDevicePrefs::Write(data.Category, key, text);
    RenewMarks(data.Category, sent);
    SetSeenRevision(data.Category, game->Revision);
}

// Only this category has to wait for the next fetch, and no other.
void SaveGameGooglePlay::OnFailure(SaveGameData& data, std::string_view what, std::string_view reason) {
    if (!_isTroubled)
        Log::Warn(LogTag::SaveGame, "The saved game '{0}' can't be {1}: {2}", data.Category, what, reason);
    const bool isNew = SeenRevision(data.Category).empty() && Unsent(data.Category).empty();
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
