#pragma once

#include <filesystem>

#include "persistence/cloud/SavedGamesClient.h"

namespace Veskaran::VantleCommon {

// Saved games as files in a folder, which several installations may share. Its player is always signed in.
class FolderSavedGames : public SavedGamesClient {
public:
    explicit FolderSavedGames(std::filesystem::path folder) : _folder(std::move(folder)) {}

    bool IsAuthenticated() const override { return true; }
    bool HasCurrentUser() const override { return true; }
    void Update() override;

    void FetchAllSavedGames(Answer<std::vector<SavedGame>> answer) override;
    void Open(const std::string& filename, ConflictResolutionStrategy strategy,
              Answer<SavedGame> answer) override;
    void ReadBinaryData(const SavedGame& game, Answer<std::string> answer) override;
    void CommitUpdate(const SavedGame& game, const std::string& description, std::string bytes,
                      Answer<SavedGame> answer) override;
    void Delete(const SavedGame& game) override;

private:
    template <class Result>
    void AnswerLater(Answer<Result> answer, bool isSuccess, Result result);
    std::filesystem::path FileOf(const SavedGame& game) const;

    std::filesystem::path _folder;
    std::vector<std::function<void()>> _answers;
};

}  // namespace Veskaran::VantleCommon
