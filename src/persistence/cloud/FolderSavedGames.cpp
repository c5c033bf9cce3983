#include "persistence/cloud/FolderSavedGames.h"

#include <utility>

#include "common/util/Paths.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {
namespace {

constexpr const char* SavedGameEnding = ".save";

}  // namespace

template <class Result>
void FolderSavedGames::AnswerLater(Answer<Result> answer, bool isSuccess, Result result) {
    const auto status = isSuccess ? SavedGameRequestStatus::Success : SavedGameRequestStatus::InternalError;
    _answers.push_back([=] { answer(status, result); });
}

void FolderSavedGames::Update() {
    for (const auto& answer : std::exchange(_answers, {})) answer();
}

std::filesystem::path FolderSavedGames::FileOf(const SavedGame& game) const {
    return _folder / (Common::MakeValidFileName(game->Filename) + SavedGameEnding);
}

void FolderSavedGames::FetchAllSavedGames(Answer<std::vector<SavedGame>> answer) {
    std::error_code error;
    std::filesystem::create_directories(_folder, error);
    std::vector<SavedGame> games;
    for (std::filesystem::directory_iterator file(_folder, error), end; !error && file != end;
         file.increment(error))
        if (file->path().extension() == SavedGameEnding)
            games.push_back(std::make_shared<Metadata>(Metadata{file->path().stem()}));
    AnswerLater(std::move(answer), !error, std::move(games));
}

// A folder has one copy of each, so there are no conflicts to resolve.
void FolderSavedGames::Open(const std::string& filename, ConflictResolutionStrategy,
                            Answer<SavedGame> answer) {
    const SavedGame game = std::make_shared<Metadata>(Metadata{filename, true});
    AnswerLater(std::move(answer), true, game);
}

void FolderSavedGames::ReadBinaryData(const SavedGame& game, Answer<std::string> answer) {
    const std::optional<std::string> bytes = Vantle::ReadFile(FileOf(game));
    std::error_code error;
    const bool isAbsent = !std::filesystem::exists(FileOf(game), error) && !error;
    AnswerLater(std::move(answer), bytes || isAbsent, bytes.value_or(""));
}

void FolderSavedGames::CommitUpdate(const SavedGame& game, const std::string&, std::string bytes,
                                    Answer<SavedGame> answer) {
    try {
        Vantle::ReplaceFile(FileOf(game), bytes);
        AnswerLater(std::move(answer), true, game);
    } catch (const std::filesystem::filesystem_error&) {
        AnswerLater(std::move(answer), false, SavedGame());
    }
}

void FolderSavedGames::Delete(const SavedGame& game) {
    std::error_code error;
    std::filesystem::remove(FileOf(game), error);
}

}  // namespace Veskaran::VantleCommon
