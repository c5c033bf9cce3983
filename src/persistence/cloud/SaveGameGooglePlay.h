#pragma once

#include "persistence/cloud/SavedGamesClient.h"
#include "persistence/cloud/SharedCopy.h"
#include "vantle/core/Routine.h"

namespace Veskaran::VantleCommon {

// Keeps each category in one saved game of the player's game service, and brings the device's copy and what
// others have stored there together. Main thread only.
class SaveGameGooglePlay final : public SharedCopy, public Vantle::Trackable {
public:
    explicit SaveGameGooglePlay(std::shared_ptr<SavedGamesClient> client);

    // Reads all categories. It stops waiting after ten seconds; later answers still count.
    Vantle::Routine Init();
    // Takes the service's answers, sends what has changed, and looks every few seconds for what others have.
    void Update();
    // Waits until all is sent, but not for long, nor for a service that is away.
    void SendAll();

    bool IsLoading() const override;

private:
    using SavedGame = SavedGamesClient::SavedGame;
    using Status = SavedGameRequestStatus;

    // A category has at most one request under way.
    enum class WaitCategory { Empty, FetchMetaData, OpenFile, ReadFile, WriteFile };

    struct SaveGameData {
        SaveGameCategory Category;
        SavedGame OpenedFile{};
        WaitCategory Waits = WaitCategory::Empty;
        bool IsRead = false;  // in this run, or can't be
        bool IsAway = false;  // until the next fetch
        int Changes = 0;      // that the saved game has once it is written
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
    void Flush();
    void SaveGame(SaveGameData& data);
    void OnSavedGameWritten(SaveGameData& data, Status status, SavedGame game);
    void OnFailure(SaveGameData& data, std::string_view what, std::string_view reason);
    void OnAway();
    void ReportTrouble();

    bool IsWaiting() const;
    bool IsReading() const;
    void DontWaitAnyLoading();

    std::shared_ptr<SavedGamesClient> _client;
    std::string _disk;                    // the key of the disk on which the folder was
    std::vector<SaveGameData> _dataList;  // by category
    Common::EventRegister _requests;
    std::optional<double> _loadingEnd;  // in unscaled time, as is the next
    double _nextFetch = 0;
    bool _isTroubled = false;  // until all is read and sent
};

}  // namespace Veskaran::VantleCommon
