#pragma once

#include <map>

#include "persistence/SaveGameRuntime.h"
#include "persistence/cloud/SavedGamesClient.h"
#include "vantle/core/Routine.h"

namespace Veskaran::VantleCommon {

// Keeps each category in one saved game of the player's game service. Values are read and written in memory,
// and a category that has changed is sent as a whole. Main thread only.
class SaveGameGooglePlay final : public SaveGameRuntime, public Vantle::Trackable {
public:
    explicit SaveGameGooglePlay(std::shared_ptr<SavedGamesClient> client);

    // Reads all categories. It stops waiting after ten seconds; later answers still count.
    Vantle::Routine Init();
    // Takes the service's answers and flushes.
    void Update();

    bool IsLoading() const override;

protected:
    std::optional<std::string> Read(SaveGameCategory category, std::string_view key) const override;
    void Write(SaveGameCategory category, std::string_view key, std::string_view text) override;
    void Remove(SaveGameCategory category, std::string_view key) override;
    void RemoveAll(SaveGameCategory category) override;

private:
    using Values = std::map<std::string, std::string, std::less<>>;
    using SavedGame = SavedGamesClient::SavedGame;
    using Status = SavedGameRequestStatus;

    // A category has at most one request under way.
    enum class WaitCategory { Empty, FetchMetaData, OpenFile, ReadFile, WriteFile, DeleteFile };

    struct SaveGameData {
        SaveGameCategory Category;
        std::optional<Values> Data{};
        SavedGame OpenedFile{};
        WaitCategory Waits = WaitCategory::Empty;
        bool IsRead = false;  // until then nothing is sent, which would replace what the player has
        bool IsDirty = false;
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
    bool IsReading() const;
    void DontWaitAnyLoading();

    void Flush();
    void Upload(SaveGameData& data);
    void SaveGame(SaveGameData& data);
    void OpenSavedGameForWriting(SaveGameData& data);
    void DeleteGameData(SaveGameData& data);
    void OnOpenedForWriting(SaveGameData& data, Status status, SavedGame game);
    void OnSavedGameWritten(SaveGameData& data, Status status, SavedGame game);
    void DeleteSavedGame(SaveGameData& data, Status status, SavedGame game);
    void RetryLater(SaveGameData& data);

    Values& AddNewCategory(SaveGameData& data);

    std::shared_ptr<SavedGamesClient> _client;
    std::vector<SaveGameData> _dataList;  // by category
    Common::EventRegister _requests;
    std::optional<float> _loadingEnd;  // in unscaled time, as is the next
    float _retryTime = 0;
};

}  // namespace Veskaran::VantleCommon
