#pragma once

#include <filesystem>
#include <future>
#include <thread>

#include "persistence/cloud/SavedGamesClient.h"

namespace Veskaran::VantleCommon {

// Saved games as files in a folder, which several installations may share. Its player is always signed in.
// The folder may lie on another machine, so that threads of their own wait for it.
class FolderSavedGames : public SavedGamesClient {
public:
    explicit FolderSavedGames(std::filesystem::path folder) : _folder(std::move(folder)) {}
    // Lets what is under way come to its end, but waits only so long for a folder that has gone.
    ~FolderSavedGames() override;

    std::string Owner() const override;
    bool IsAuthenticated() const override { return true; }
    bool HasCurrentUser() const override { return true; }
    std::string Place() const override { return _disk; }
    void Update() override;

    void FetchAllSavedGames(Answer<std::vector<SavedGame>> answer) override;
    void Open(const std::string& filename, ConflictResolutionStrategy strategy,
              Answer<SavedGame> answer) override;
    void ReadBinaryData(const SavedGame& game, Answer<std::string> answer) override;
    void CommitUpdate(const SavedGame& game, const std::string& description, std::string bytes,
                      Answer<SavedGame> answer) override;

private:
    template <class Result>
    using Outcome = std::pair<SavedGameRequestStatus, Result>;

    struct Request {
        std::future<std::function<void()>> Answer;
        std::jthread Thread;
    };

    template <class Result, class Work>
    void Ask(Answer<Result> answer, Work work);
    std::filesystem::path FileOf(const std::string& filename) const;

    std::filesystem::path _folder;
    std::string _disk;
    std::vector<Request> _requests;
};

}  // namespace Veskaran::VantleCommon
