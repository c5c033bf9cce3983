#include "persistence/cloud/FolderSavedGames.h"

#include <sys/stat.h>
#include <sys/vfs.h>

#include <chrono>
#include <cstring>
#include <utility>

#include "common/text/Format.h"
#include "common/util/Paths.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Workers.h"

namespace Veskaran::VantleCommon {
namespace {

namespace fs = std::filesystem;
using enum SavedGameRequestStatus;

constexpr const char* SavedGameEnding = ".save";
constexpr std::chrono::seconds LongestGoodbye{3};

// Empty for a file that isn't there; an error for a folder that can't be reached.
std::string RevisionOf(const fs::path& file, std::error_code& error) {
    struct stat facts {};
    if (stat(file.c_str(), &facts) == 0)
        return Common::Format("{0}-{1}.{2}", facts.st_size, facts.st_mtim.tv_sec, facts.st_mtim.tv_nsec);
    if (errno != ENOENT) error.assign(errno, std::generic_category());
    return "";
}

// The disk on which a folder lies. The text is the same after each start of the machine, for the usual kinds
// of disks. Empty for a folder that isn't there.
std::string DiskOf(const fs::path& folder) {
    struct statfs facts {};
    if (statfs(folder.c_str(), &facts) != 0) return "";
    int number[2];
    static_assert(sizeof number == sizeof facts.f_fsid);
    std::memcpy(number, &facts.f_fsid, sizeof number);
    return Common::Format("{0}-{1}-{2}", int64_t(facts.f_type), number[0], number[1]);
}

SavedGamesClient::SavedGame Describe(const fs::path& file, bool isOpen, std::error_code& error) {
    return std::make_shared<SavedGamesClient::Metadata>(
        SavedGamesClient::Metadata{file.stem(), isOpen, RevisionOf(file, error)});
}

// Others know a new file by its time, and tools that copy between folders keep the later one. But clocks
// differ, and some disks count in steps of two seconds.
void ReplaceByLater(const fs::path& file, const std::string& bytes, bool keepsFormer) {
    std::error_code ignored;
    const fs::file_time_type former = fs::last_write_time(file, ignored);
    if (keepsFormer) Vantle::PutAside(file);
    Vantle::ReplaceFile(file, bytes);
    if (fs::last_write_time(file, ignored) <= former)
        fs::last_write_time(file, former + std::chrono::seconds(2), ignored);
}

}  // namespace

FolderSavedGames::~FolderSavedGames() {
    const auto end = std::chrono::steady_clock::now() + LongestGoodbye;
    for (Request& request : _requests)
        if (request.Answer.wait_until(end) != std::future_status::ready) request.Thread.detach();
}

std::string FolderSavedGames::Owner() const {
    std::error_code error;
    const fs::path folder = fs::absolute(_folder, error).lexically_normal();
    return folder.has_filename() ? folder : folder.parent_path();
}

// A folder that has gone may never answer, so each request has a thread of its own.
template <class Result, class Work>
void FolderSavedGames::Ask(Answer<Result> answer, Work work) {
    std::packaged_task<std::function<void()>(std::stop_token)> task(
        [answer = std::move(answer), work = std::move(work)](std::stop_token) {
            Outcome<Result> outcome = work();
            return std::function([answer, outcome] { answer(outcome.first, outcome.second); });
        });
    std::future<std::function<void()>> future = task.get_future();
    _requests.push_back({std::move(future), Vantle::StartTask(std::move(task))});
}

void FolderSavedGames::Update() {
    std::vector<std::function<void()>> due;
    std::erase_if(_requests, [&](Request& request) {
        if (!Vantle::IsDue(request.Answer)) return false;
        due.push_back(request.Answer.get());
        return true;
    });
    for (const auto& answer : due) answer();
}

fs::path FolderSavedGames::FileOf(const std::string& filename) const {
    return _folder / (Common::MakeValidFileName(filename) + SavedGameEnding);
}

void FolderSavedGames::FetchAllSavedGames(Answer<std::vector<SavedGame>> answer) {
    const auto disk = std::make_shared<std::string>();
    const Answer<std::vector<SavedGame>> take = [this, disk, answer = std::move(answer)](auto status,
                                                                                         const auto& games) {
        _disk = *disk;
        answer(status, games);
    };
    Ask(take, [folder = _folder, disk] {
        *disk = DiskOf(folder);
        Outcome<std::vector<SavedGame>> found{Success, {}};
        std::error_code error;
        for (fs::directory_iterator file(folder, error), end; !error && file != end; file.increment(error)) {
            if (file->path().extension() == SavedGameEnding)
                if (SavedGame game = Describe(file->path(), false, error); !game->Revision.empty())
                    found.second.push_back(std::move(game));  // and no link that leads nowhere
            Vantle::RemoveLeftover(file->path());
        }
        if (error && error != std::errc::no_such_file_or_directory) found.first = InternalError;
        return found;
    });
}

// A folder has one copy of each, so there are no conflicts to resolve.
void FolderSavedGames::Open(const std::string& filename, ConflictResolutionStrategy,
                            Answer<SavedGame> answer) {
    Ask(std::move(answer), [file = FileOf(filename)] {
        std::error_code error;
        SavedGame game = Describe(file, true, error);
        return Outcome<SavedGame>(error ? InternalError : Success, std::move(game));
    });
}

void FolderSavedGames::ReadBinaryData(const SavedGame& game, Answer<std::string> answer) {
    Ask(std::move(answer), [file = FileOf(game->Filename), isAbsent = game->Revision.empty()] {
        const std::optional<std::string> bytes = Vantle::ReadFile(file);
        return Outcome<std::string>(bytes || isAbsent ? Success : InternalError, bytes.value_or(""));
    });
}

void FolderSavedGames::CommitUpdate(const SavedGame& game, const std::string&, std::string bytes,
                                    Answer<SavedGame> answer) {
    Ask(std::move(answer), [game, file = FileOf(game->Filename), bytes = std::move(bytes)] {
        std::error_code error;
        try {
            fs::create_directories(file.parent_path());
            const Vantle::FolderLock lock(file.parent_path());
            if (RevisionOf(file, error) != game->Revision) return Outcome<SavedGame>(Conflict, nullptr);
            ReplaceByLater(file, bytes, game->IsDamaged);
            return Outcome<SavedGame>(Success, Describe(file, true, error));
        } catch (const fs::filesystem_error&) {
            return Outcome<SavedGame>(InternalError, nullptr);
        }
    });
}

}  // namespace Veskaran::VantleCommon
