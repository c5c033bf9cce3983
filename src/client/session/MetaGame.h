#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "assets/Forward.h"
#include "client/session/HubScreens.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "common/weak/WeakEvent.h"
#include "engine/Forward.h"
#include "engine/core/PreGameConfig.h"
#include "net/NetworkErrorCode.h"
#include "net/session/MetaGameService.h"
#include "net/session/SessionHost.h"
#include "vantle/scene/SceneObject.h"

class Random;

namespace Veskaran::QuorvelEngine {
class BrawlBrandingAsset;
class MetaGameConfig;
struct BrawlRulesData;
}  // namespace Veskaran::QuorvelEngine

namespace Veskaran::VantleCommon {
class SavedMatch;
class User;
}

namespace Veskaran::QuorvelVantle {

enum class FindMatchChange : int;

class GameplayModifierSetupSP;
class HostedMatch;
class HubEconomy;
class MultiplayerController;
class PlayerSelection;
class PlayerSetup;

namespace Scenes {
inline constexpr const char* Installer = "Installer";
inline constexpr const char* Splash = "Splash Screen";
inline constexpr const char* Frontend = "Frontend";
inline constexpr const char* Loading = "Game Loading";
inline constexpr const char* Board = "Main";
inline constexpr const char* ReaderLoading = "Reader Loading";
inline constexpr const char* Empty = "Empty";
}  // namespace Scenes

// The hub between the menus, the rules and online play. It creates or loads the match, leads it through the
// loading screen to the board, runs it frame by frame and destroys it; and it speaks to the player on
// whichever screen is up.
class MetaGame : public Common::SceneBehaviourSingleton<MetaGame>, public SessionHost {
public:
    using Action = std::function<void()>;
    using AssetId = QuorvelEngine::GameDatabaseAssetId;
    using GameMode = QuorvelEngine::GameMode;
    using NetworkErrorCode = VantleCommon::NetworkErrorCode;
    using PrologueAct = QuorvelEngine::PrologueAct;

    INNER_ENUM(GameExitReason, int, None, Unknown, Completed, Crashed, NotDestroyed, EnterMultiplayer,
               EnterMultiplayerCustom, AcceptInvite, GameExit, AFKKick, AppExit, RemotePlayerLeftDuringLoad,
               LeaveHeroSelect, RemotePlayerLeftDuringHeroSelect, ChangedUser, CancelContinue,
               RestartPrologueAct, Disconnected, NMA)

    struct Message {
        struct CreateGame : Common::IMessage<CreateGame, void()> {};
        struct ContinueGame : Common::IMessage<ContinueGame, void()> {};
        // The match is still there.
        struct DestroyGame
            : Common::IMessage<DestroyGame, void(GameExitReason reason, NetworkErrorCode code)> {};
        // The last moment of a match, however it goes: its transactions are to be left alone from here on.
        struct ClearGame : Common::IMessage<ClearGame, void()> {};
        // Null when the back-end's answer can't be read.
        struct BrawlHouseRules
            : Common::IMessage<BrawlHouseRules, void(const QuorvelEngine::BrawlRulesData* rules)> {};
    };

    MetaGame();
    ~MetaGame() override;

    std::string GameLoadingScene = Scenes::Loading;
    bool IsValidGame = false;
    bool IsSinglePlayer = false;
    bool StartSinglePlayerGameOnLoad = false;

    // The hub's components, which lie on its object and below.

    // The one of this class or interface, or null: Service<Inventory>().
    template <class T>
    T* Service() const {
        return SceneObject().ComponentBelow<T>();
    }
    QuorvelVantle::PlayerSelection& PlayerSelection() const;
    QuorvelVantle::PlayerSetup& PlayerSetup() const;
    MultiplayerController& Multiplayer() const { return *_multiplayer; }
    GameplayModifierSetupSP& GameplayModifiersSP() const;
    HubEconomy& Rewards() const;

    // What is authored for this platform; null or invalid where there is nothing.
    const QuorvelEngine::MetaGameConfig* MetaGameConfig() const { return _metaGameConfig; }
    const QuorvelEngine::BrawlBrandingAsset* DefaultBrawlBranding() const;
    AssetId EndGameStoreOffer() const;
    void TriggerEndGameStoreOffer();
    const QuorvelEngine::InventoryAsset* DailyDrop() const;
    const QuorvelEngine::InventoryAsset* EndGameDrop() const;
    const QuorvelEngine::InventoryAsset* EndGameDropCurrent() const;

    // The seed of the next match. With 0, the default, each takes the clock.
    static int Seed();
    static void SetSeed(int seed);
    // For what is drawn before a match, such as the rivals' heroes.
    static ::Random& Random();
    ::Random& SelectionRandom() const override { return Random(); }

    // Starting a match.

    void StartPrologueGame(PrologueAct prologueAct);
    void ContinuePrologueGame();
    // Singleplayer and custom games go on in the menus, which launch the match through PlayerSetup.
    void StartSingleplayerGame();
    void StartCustomGame();
    void ContinueSingleplayerGame();  // after LoadSaveGame
    // From any scene and past all menus: the local player against three rivals. The first of them get these
    // heroes, the others drawn ones.
    void StartQuickMatch(int seed, std::vector<AssetId> heroes = {});
    void StartMultiplayer();
    void StartPrivateGame();

    // Before a match is made. Traces what still listens to the last one.
    void CheckNoGameMessageReceivers() const;
    // Both are false, with an error, when no match could be made.
    bool InitSingleplayer(bool loadGame, GameMode gameMode, PrologueAct prologueAct);
    bool CreateGame(GameMode gameMode, PrologueAct prologueAct);
    bool CreateGame(GameMode gameMode, QuorvelEngine::GameLobbyType lobbyType, const std::string& gameGuid,
                    PrologueAct prologueAct);
    // A save that can't be read is cleared.
    bool LoadSaveGame();
    bool LoadSavePrologueGame();
    void OnCreateGame();
    void OnContinueGame();
    // For the loading screen.
    void TransitionToGame();

    // The running match.

    bool GameExists() const { return _game != nullptr; }
    // For work that the rules are to go on with from the top of a frame. It ends with the match.
    QuorvelEngine::Pump& Pump() const;
    // For bug reports.
    std::string CreateGameStatsString() const;
    // The match's objects stay in memory until the board's scene is gone or another match is made.
    void DestroyGame(GameExitReason reason, NetworkErrorCode code = NetworkErrorCode::None);
    void DestroyGame();

    // Speaking to the player.

    static bool IsInFrontendScene();
    // Without a screen neither action runs.
    void ShowPrompt(const std::string& text, Action onOK, Action onCancel = nullptr,
                    const std::string& okText = "", const std::string& cancelText = "");
    // Without a screen the action runs at once.
    void ShowMessage(const std::string& text, Action onOK = nullptr);
    // Asks as the situation requires, or not at all.
    void ShowPromptLeaveMultiplayer(Action onOK, Action onCancel = nullptr);
    void ShowPromptLeaveMatchmaking(Action onOK, Action onCancel = nullptr);
    // Begins a match alone, unless the player would rather stay with his friends.
    void ShowPromptPlayAlone(Action start);
    void ShowPromptMatchmakingExit(Action onOK, Action onCancel = nullptr);
    void ShowPromptSingleplayerExit(Action onOK, Action onCancel = nullptr);
    void ShowPromptLeaveMultiplayerPenalty(Action onOK, Action onCancel = nullptr);
    void ShowMessageLeftMultiplayerPenalty();
    void ShowMessageKickedMultiplayerPenalty();

    // Online play.

    void MultiplayerReadyPanelShow();
    void MultiplayerReadyPanelHide();
    void MultiplayerShowEye(bool showEye);
    void MultiplayerShowQueue();
    void JoinRoomInvite(const std::string& inviteId, VantleCommon::User* user);
    // The answer comes as Message::BrawlHouseRules.
    void GetBrawlHouseRules();

    // Ownership isn't asked: only public rooms keep assets from being chosen.
    bool IsVisible(const QuorvelEngine::UnlockableGameDatabaseAsset* asset) const { return asset != nullptr; }
    bool IsAvailable(const QuorvelEngine::UnlockableGameDatabaseAsset* asset) const override;
    void CheckIsAvailableInCurrentMultiplayerContext(const QuorvelEngine::UnlockableGameDatabaseAsset& asset,
                                                     bool& available) const;

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnUpdate() override;
    void OnSceneLoaded() override;
    void OnQuit() override;

private:
    void Tell(void (MetaGameService::*operation)()) const;

    // Null, with an error, when the content allows no match.
    std::unique_ptr<HostedMatch> PrepareMatch();
    bool Load(const VantleCommon::SavedMatch& saved);
    void SeatPlayers();
    void LaunchAtOnce();
    void StartInFrontend(GameMode gameMode);
    void RegisterGameEvents();
    Vantle::Routine QuickMatch(int seed, std::vector<AssetId> heroes);
    void HandleLaunchGame();
    Vantle::Routine ReadyUpWhenGameSetupComplete();
    Vantle::Routine TransitionToGameWhenAllPlayersReady();
    void HandleTransitionFromLoadingToGame();
    void OnGameEnd();
    void EndDecidedMatch();
    void OnDestroyGame(GameExitReason reason, NetworkErrorCode code);
    void UpdateInventoryRewards();

    void UpdateEye();
    void OnDisconnect(NetworkErrorCode error, const std::string& message);
    void OnFindMatchCancel(FindMatchChange reason);
    Vantle::Routine ShowDisconnectError(std::string message, bool canReturn, std::shared_ptr<void> showing);
    void OnMatchmakingCountdownStart();
    void OnMatchmakingCountdownKicked();
    bool AskBeforeClosing();
    void OnFriendRequestJoinRoom(const std::string& inviteId, VantleCommon::User* user);

    inline static int _seed = 0;

    const QuorvelEngine::MetaGameConfig* _metaGameConfig = nullptr;
    MultiplayerController* _multiplayer = nullptr;

    std::unique_ptr<HostedMatch> _game;
    std::unique_ptr<HostedMatch> _clearedGame;
    Vantle::RoutineRunner _gameRoutines;  // end with the match
    bool _inDestroyGame = false;
    std::weak_ptr<void> _showingDisconnectError;  // held by the message
    std::weak_ptr<void> _closingQuestion;         // held by the question
    std::weak_ptr<void> _brawlQuestion;           // held by the call that is under way
    bool _shouldShowEye = false;

    Common::MessageRegister _messageRegister;
    Common::MessageRegister _gameMessageRegister;
    Common::EventRegister _eventRegister;

    SAVED_RECORD(MetaGame)
};

}  // namespace Veskaran::QuorvelVantle
