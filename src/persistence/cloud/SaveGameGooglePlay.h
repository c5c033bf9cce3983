#pragma once

#include <map>
#include <set>

#include "persistence/SaveGameDevicePrefs.h"
#include "persistence/cloud/SavedGamesClient.h"
#include "persistence/cloud/SharedCounts.h"
#include "persistence/cloud/SharedTexts.h"
#include "vantle/core/Routine.h"

namespace Veskaran::VantleCommon {

// Keeps each category in one saved game of the player's game service. The device has a copy of it all, which
// is read and written at once; what has changed is marked there until it has been sent, however long the
// service is away. Of what other devices have stored meanwhile, only the own changes are replaced. Main
// thread only.
class SaveGameGooglePlay final : public SaveGameDevicePrefs, public Vantle::Trackable {
public:
    explicit SaveGameGooglePlay(std::shared_ptr<SavedGamesClient> client);

    // Reads all categories. It stops waiting after ten seconds; later answers still count.
    Vantle::Routine Init();
    // Takes the service's answers, sends what has changed, and looks every few seconds for what others have.
    void Update();
    // Waits until all is sent, but not for long, nor for a service that is away.
    void SendAll();

    bool IsLoading() const override;

protected:
    void Write(SaveGameCategory category, std::string_view key, std::string_view text) override;
    void Add(SaveGameCategory category, std::string_view key, int amount) override;
    void Remove(SaveGameCategory category, std::string_view key) override;

private:
    using SavedGame = SavedGamesClient::SavedGame;
    using Status = SavedGameRequestStatus;
    using Revisions = std::map<SaveGameCategory, std::string>;

    // A category has at most one request under way.
    enum class WaitCategory { Empty, FetchMetaData, OpenFile, ReadFile, WriteFile };

    struct SaveGameData {
        SaveGameCategory Category;
        SavedGame OpenedFile{};
        WaitCategory Waits = WaitCategory::Empty;
        bool IsRead = false;      // in this run, or can't be
        bool IsAway = false;      // until the next fetch
        CategoryTexts Sending{};  // what the saved game holds once it is written
    };

    // The answer to a request of one category; it is dropped once the back-end or its user is gone.
    template <class Result>
    SavedGamesClient::Answer<Result> Await(SaveGameData& data, WaitCategory wait,
                                           void (SaveGameGooglePlay::*handler)(SaveGameData&, Status,
                                                                               Result));

    void LoadFilesFromCloud();
    void FetchSavesMetaData();
    void ProcessFetchedMetaDataResults(Status status, const std::vector<SavedGame>& filesMeta);
    void OpenSavedGame(SaveGameData& data);
    void OnSavedGameOpened(SaveGameData& data, Status status, SavedGame game);
    void LoadGameData(SaveGameData& data);
    void OnGameDataLoaded(SaveGameData& data, Status status, std::string bytes);
    void TakeTexts(SaveGameCategory category, const CategoryTexts& theirs);
    void Flush();
    void SaveGame(SaveGameData& data);
    void OnSavedGameWritten(SaveGameData& data, Status status, SavedGame game);
    void OnFailure(SaveGameData& data, std::string_view what, std::string_view reason);
    void OnAway();
    void ReportTrouble();

    bool IsWaiting() const;
    bool IsReading() const;
    void DontWaitAnyLoading();

    // On the device.
    // Whether the device has never had anything from there.
    bool IsNew() const;
    std::set<std::string> FormerNames() const;
    void TakeOverDevice();
    void TakeOverDevice(SaveGameCategory category);
    void GiveAwayOfflineProgress() const;
    void TakeOverFormerName(const Revisions& revisions);
    void RecogniseFormer(SaveGameCategory category, const CategoryTexts& theirs);
    void Rename(const std::string& former);
    // A key that isn't marked yet gets a mark, with what the device has held until now.
    void Mark(SaveGameCategory category, std::string_view key, const std::optional<std::string>& former);
    void SetMark(SaveGameCategory category, std::string_view key, const std::optional<std::string>& former);
    // Once the saved game holds these texts.
    void RenewMarks(SaveGameCategory category, const CategoryTexts& theirs);
    std::string MarkOf(SaveGameCategory category, std::string_view key) const;
    CategoryTexts Unsent(SaveGameCategory category) const;
    bool OwesAny() const;
    void MarkAllUnsent(SaveGameCategory category);
    // The revision whose content the device has.
    std::string SeenRevision(SaveGameCategory category) const;
    void SetSeenRevision(SaveGameCategory category, const std::string& revision);

    std::shared_ptr<SavedGamesClient> _client;
    std::string _owner, _marks;  // _marks begins the key of each mark
    SharedCounts _counts;
    std::vector<SaveGameData> _dataList;  // by category
    Common::EventRegister _requests;
    std::optional<float> _loadingEnd;  // in unscaled time, as is the next
    float _nextFetch = 0;
    bool _isTroubled = false;  // until all is read and sent
};

}  // namespace Veskaran::VantleCommon
