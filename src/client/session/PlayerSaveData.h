#pragma once

#include <ctime>
#include <memory>
#include <string>
#include <string_view>

#include "assets/Forward.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/PreGameConfig.h"
#include "engine/core/TransactionPtr.h"
#include "services/users/UserStatInt.h"

namespace Veskaran::QuorvelVantle {

// The board on which the match is played. It is found in the scene.
class IShownMap {
public:
    virtual QuorvelEngine::GameDatabaseAssetId MapAssetId() const = 0;

protected:
    ~IShownMap() = default;
};

// The local player's progress outside a match, and the saving of a running one. All of it lives in the save
// store and in the player's statistics.
class PlayerSaveData : public Common::SceneBehaviourSingleton<PlayerSaveData> {
public:
    using AssetId = QuorvelEngine::GameDatabaseAssetId;
    using PrologueAct = QuorvelEngine::PrologueAct;
    using UserStatInt = VantleCommon::UserStatInt;

    struct Message {
        struct StartSave : Common::IMessage<StartSave, void()> {};
        // Also after a save that has failed.
        struct EndSave : Common::IMessage<EndSave, void()> {};
    };

    // Notices that are shown once; kept in the category Tutorial by whoever shows them.
    static constexpr std::string_view HasViewedHouseRulesMessageKey = "HOUSE_RULES_MESSAGE_VIEWED";
    static constexpr std::string_view HasViewedQuickGameplayModeMessageKey =
        "QUICK_GAMEPLAY_MODE_MESSAGE_VIEWED";
    static constexpr std::string_view HasViewedSpeedupInputMessageKey = "SPEEDUP_INPUT_MESSAGE_VIEWED";
    // Asset ids in the category PlayerStats.
    static constexpr std::string_view DicePreferredKey = "DICE_PREFERRED";
    static constexpr std::string_view BadgePreferredKey = "BADGE_PREFERRED";

    const UserStatInt WinsWithRot{"WinsWithRot"};
    const UserStatInt WinsWithPrestige{"WinsWithPrestige"};
    const UserStatInt WinsWithSpiritStones{"WinsWithSpiritStones"};
    const UserStatInt WinsWithCombat{"WinsWithCombat"};
    const UserStatInt GamesCompleted{"GamesCompleted"};
    const UserStatInt UniqueHeroGamesCompleted{"UniqueHeroGamesCompleted"};
    const UserStatInt WinsWithClanBandit{"WinsWithClanBandit"};
    const UserStatInt WinsWithClanBear{"WinsWithClanBear"};
    const UserStatInt WinsWithClanRabbit{"WinsWithClanRabbit"};
    const UserStatInt WinsWithClanRat{"WinsWithClanRat"};
    const UserStatInt WinsWithClanWolf{"WinsWithClanWolf"};
    const UserStatInt TotalFinishPublic{"TotalFinishPublic"};
    const UserStatInt TotalWinPublic{"TotalWinPublic"};
    const UserStatInt UniqueClanRotVictories{"UniqueClanRotVictories"};
    const UserStatInt UniqueClanSpiritStoneVictories{"UniqueClanSpiritStoneVictories"};
    const UserStatInt Rank{"Rank"};

    // The prologue.
    bool CheckPrologueActCompleted(PrologueAct act) const;
    // Grants the act's rewards each time. True the first time.
    bool CompletePrologueAct(PrologueAct act);
    bool HasQuitOutOfPrologue() const;
    void SetHasQuitOutOfPrologue(bool hasQuit);
    PrologueAct GetLastViewedPostPrologueActSequence() const;
    void SetLastViewedPostPrologueActSequence(PrologueAct viewedSequenceAct);
    bool HasLeftOrFinishedPrologueFlow() const;
    bool IsBrandNewPlayer() const;
    bool IsLockedIntoPrologue() const { return false; }
    // True when an act has been started or continued.
    bool CheckLoadDirectlyIntoPrologue();
    bool SetupForPrologueLoad(PrologueAct activeAct);
    // A setting of the template. While it is off, new players start in the menu.
    bool StartsInPrologue = true;

    // Asking the player to rate the game.
    bool AllowedToShowRateGameDialogue() const;
    bool HasDismissedRateGameDialogue() const;
    void SetHasDismissedRateGameDialogue(bool hasDismissed);
    std::time_t GetLastSnoozedRateGameDialogue() const;
    void UpdateLastSnoozedRateGameDialogue();
    std::time_t GetLastNotEnjoyingGame() const;
    void UpdateLastNotEnjoyingGame();

    // What the player likes to bring to a match.
    QuorvelEngine::PreGameConfig::CardSkinIndices GetPreferredCardSkinIndices() const;
    AssetId GetPreferredDiceId() const;
    AssetId GetPreferredBadgeId() const;

    // Counts the match that has just ended; called once for each.
    void OnGameEnd();
    // Whether that match was among the last to end, perhaps on another device while it was still open here.
    bool HasEnded(const std::string& gameId) const;
    // The match's save is of no more use, wherever it comes back from.
    void CloseMatch(const std::string& gameId);

    // Saves the running match, or the running act in the prologue's own place. The transaction is accepted at
    // once and completed some frames later, unless the match is destroyed by then.
    void SaveGameState(QuorvelEngine::TransactionPtr transaction);
    void SavePrologueGameState(QuorvelEngine::TransactionPtr transaction) { SaveGameState(transaction); }
    bool IsSaving() const { return _save != nullptr; }

    // To be called when the menus come: each of those who share the device goes on with his own match.
    void MeetPlayer() const;
    bool IsValidSaveGame() const;
    void ClearSaveGame();
    void ClearPrologueSaveGame();
    PrologueAct GetSavedPrologueAct() const;
    // On the player's clock.
    std::tm GetSaveGameDateTime() const;
    std::string GetLocalizedVerboseSaveGameDateTime() const;
    const QuorvelEngine::MapAsset* GetSaveGameMapAsset() const;

protected:
    void InitSingletonInstance() override;
    void OnQuit() override;

private:
    struct Save;

    void CountCompletedGame(const QuorvelEngine::ClanAsset& clan, const QuorvelEngine::HeroAsset& hero) const;
    void CountClanVictory(const QuorvelEngine::ClanAsset& clan, QuorvelEngine::VictoryType victoryType) const;

    Vantle::Routine WaitForSaveThread(std::shared_ptr<Save> save);
    void OnGameBegun();
    void OnGameCleared();

    std::shared_ptr<Save> _save;    // the one under way
    std::time_t _lastSaveTime = 0;  // of the saved match that the running one knows
    Common::MessageRegister _messages;

    SAVED_RECORD(PlayerSaveData)
};

}  // namespace Veskaran::QuorvelVantle
