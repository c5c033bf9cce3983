#pragma once

#include <ctime>
#include <functional>
#include <string>
#include <string_view>

#include "data/GameDatabaseAssetId.h"
#include "engine/core/CoreEnums.h"
#include "persistence/SaveGameCategory.h"

namespace Veskaran::VantleCommon {

// The place of one saved match in the store: the rules' half, the client's half and what the menus tell of
// it. The match and the prologue have one each.
class SavedMatch {
public:
    static constexpr std::string_view SaveGameTimestampKey = "TIMESTAMP";
    static constexpr std::string_view PrologueSaveGameActKey = "CURRENT_ACT";
    static constexpr std::string_view MapKey = "MAP_ASSET_ID";
    static constexpr std::string_view GameModeKey = "GAMEMODE";
    static constexpr std::string_view GameIdKey = "GAME_ID";
    static constexpr std::string_view BuildKey = "BUILD";
    static constexpr std::string_view UnreadByKey = "UNREAD_BY_BUILD";
    static constexpr std::string_view PlayerKey = "PLAYER";  // of a match that waits for its player
    static constexpr std::string_view EngineKey = "SAVE_GAME_PROGRESS_ENGINE";
    static constexpr std::string_view ClientKey = "SAVE_GAME_PROGRESS_VANTLE";

    struct Envelope {
        std::time_t Timestamp = 0;
        QuorvelEngine::GameMode GameMode = QuorvelEngine::GameMode::SingleplayerMatch;
        QuorvelEngine::PrologueAct Act = QuorvelEngine::PrologueAct::None;
        QuorvelEngine::GameDatabaseAssetId MapAssetId;
        std::string GameId{};
        int Build = 0;  // the number of the game that has saved it
    };

    static SavedMatch OfMatch() { return SavedMatch(SaveGameCategory::SavedGameState); }
    static SavedMatch OfPrologue() { return SavedMatch(SaveGameCategory::SavedPrologueState); }
    static SavedMatch Of(QuorvelEngine::GameMode gameMode) {
        return gameMode == QuorvelEngine::GameMode::Prologue ? OfPrologue() : OfMatch();
    }

    // A half as the store keeps it. For any thread.
    static std::string ToText(std::string_view half);
    // All in one go, so that no part of one save is ever paired with another's.
    void Store(const Envelope& envelope, std::string_view engineText, std::string_view clientText) const;
    void Clear() const;
    // Clears it unless another game has meanwhile saved a match of its own here.
    void ClearIfOf(const std::string& gameId) const;
    // Keeps a match that has to give way, but may still be played on.
    void PutAside() const;
    // Keeps a match that this build of the game can't read.
    void PutAsideUnread(int build) const;
    // Several players can share the device: accounts, and "" for whoever has none. The match waits for its
    // player while the place is another's. One that was begun without an account goes to the first that has
    // none waiting.
    void PassTo(const std::string& player) const;
    static std::string Player();
    // If no match is left, brings back the latest of the player's that had to give way.
    void TakeBack(int build, const std::function<bool(const std::string& gameId)>& isOver) const;
    // The player plays another match in place of this one, which then never comes back, except to the later
    // version of the game that has saved it.
    void GiveUp(int build) const;
    // Whether a later build has saved the match. Another device that shares it may go on with it.
    bool IsOfLaterGame(int build) const;

    bool IsValid() const;
    // A part that is absent, or names no mode or act, reads as the default.
    Envelope ReadEnvelope() const;
    // Empty when it is absent.
    std::string ReadEngineHalf() const { return ReadHalf(EngineKey); }
    std::string ReadClientHalf() const { return ReadHalf(ClientKey); }

private:
    explicit SavedMatch(SaveGameCategory category) : _category(category) {}

    bool IsPrologue() const { return _category == SaveGameCategory::SavedPrologueState; }
    std::string ReadHalf(std::string_view key) const;

    SaveGameCategory _category;
};

}  // namespace Veskaran::VantleCommon
