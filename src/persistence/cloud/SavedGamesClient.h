#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/core/Enum.h"
#include "common/weak/WeakEvent.h"

namespace Veskaran::VantleCommon {

// A conflict is a write by somebody else since the saved game was opened.
ENUM(SavedGameRequestStatus, int, Success = 1, TimeoutError = -1, InternalError = -2,
     AuthenticationError = -3, BadInputError = -4, Conflict = -5)
ENUM(ConflictResolutionStrategy, int, UseLongestPlaytime, UseOriginal)

// A game service's saved games: named bytes that follow the player from device to device. Answers come on the
// main thread in a later frame, or never.
class SavedGamesClient {
public:
    struct Metadata {
        std::string Filename;
        bool IsOpen = false;
        std::string Revision{};  // changes with each write; empty before the first
        bool IsDamaged = false;  // then the next write keeps what it held
    };
    using SavedGame = std::shared_ptr<const Metadata>;
    template <class Result>
    using Answer = std::function<void(SavedGameRequestStatus status, Result result)>;

    virtual ~SavedGamesClient() = default;

    Common::WeakEvent<> CurrentUserChanged;

    virtual std::string Owner() const = 0;
    virtual bool IsAuthenticated() const = 0;
    virtual bool HasCurrentUser() const = 0;
    // Whether it takes requests.
    virtual bool IsInitialized() const { return true; }
    // The identity of the place where all saved games were last looked for, such as a disk: something else
    // may be seen there while it is away. Empty where that can't be told.
    virtual std::string Place() const { return ""; }
    // Gives the answers that have come.
    virtual void Update() {}

    virtual void FetchAllSavedGames(Answer<std::vector<SavedGame>> answer) = 0;
    // One that doesn't exist is opened empty.
    virtual void Open(const std::string& filename, ConflictResolutionStrategy strategy,
                      Answer<SavedGame> answer) = 0;
    virtual void ReadBinaryData(const SavedGame& game, Answer<std::string> answer) = 0;
    virtual void CommitUpdate(const SavedGame& game, const std::string& description, std::string bytes,
                              Answer<SavedGame> answer) = 0;
};

}  // namespace Veskaran::VantleCommon
