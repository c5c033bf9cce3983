#pragma once

#include "engine/events/EventEnums.h"
#include "services/analytics/AnalyticsEvent.h"
#include "shell/app/App.h"

namespace Veskaran::Analytics {

class AnalyticsProvider;

// One run of the program.
class SessionApp : public MetagameEvent {
public:
    using ExitReason = VantleCommon::App::ExitReason;

    Analytics::AppSystemData AppSystemData;
    int64_t AppExitTime = 0;
    std::optional<VantleCommon::UtcTime> AppExitDate;
    ExitReason AppExitReason = ExitReason::None;  // while it runs
    std::string AutomationResult;

    void CompleteEvent(ExitReason reason);
    void OnCrashDetected(VantleCommon::UtcTime crashTime);

private:
    void End(ExitReason reason, VantleCommon::UtcTime time);

    SAVED_CLASS(SessionApp)
};

// One player's turn, with the statuses at its start and its end: "BountyAtStart", "BountyAtEnd" and so on.
class Turn : public CreatureEvent {
public:
    Turn() = default;
    Turn(const SessionAnalytics* session, const QuorvelEngine::Player& player);

    void CompleteEvent(const QuorvelEngine::Player& player);

private:
    void NoteStatuses(const QuorvelEngine::Player& player, const char* moment);

    Common::OrderedMap<std::string, bool> _statuses;

    SAVED_CLASS(Turn)
};

// One match, or one act of the prologue.
class SessionGame : public AnalyticsGameEvent {
public:
    INNER_ENUM(VictoryStateEnum, int, DidNotFinish, Won, Lost, Prologue)

    SessionGame() = default;
    SessionGame(const SessionAnalytics* session, const QuorvelEngine::Game& game);

    bool Complete = false;
    // The names of the reasons, as the hub tells them.
    std::string GameExitReason = "None", NetworkErrorCode = "None";
    int64_t CompleteTime = 0;
    std::optional<VantleCommon::UtcTime> CompleteDate;
    bool Loaded = false;
    GameActivity Activity;
    std::optional<int> PrologueStateIndex;
    std::string PrologueStateName;
    std::optional<float> PlayerRank;
    std::string CreatureType, Amulet, Signet;
    QuorvelEngine::VictoryType VictoryType = QuorvelEngine::VictoryType::None;
    VictoryStateEnum VictoryState = VictoryStateEnum::DidNotFinish;
    std::string NMAMessageType;
    std::optional<QuorvelEngine::NMAType> NMAType;
    int NumPlayersStart = 0, NumPlayersEnd = 0, NumPlayersDisconnected = 0;
    std::optional<Turn> SessionTurn;

    void OnGameStart(const QuorvelEngine::Game& game);
    void EndGame(const QuorvelEngine::Game& game);
    void CompleteEvent(const QuorvelEngine::Game& game, const std::string& reason, const std::string& error);
    void OnCrashDetected(VantleCommon::UtcTime crashTime) { End("Crashed", crashTime); }

    void StartDuration() override;
    void StopDuration() override;

private:
    void End(const std::string& reason, VantleCommon::UtcTime time);

    SAVED_CLASS(SessionGame)
};

// The present run and match. They are saved often and removed when they end, so a record that the next start
// finds is that of a crash.
class SessionAnalytics : public AnalyticsEvent {
public:
    using Game = QuorvelEngine::Game;
    using Player = QuorvelEngine::Player;

    static constexpr std::string_view SaveKey = "Session", SaveKeyEventCounts = "EventCounts";

    std::optional<Analytics::SessionApp> SessionApp;
    std::optional<Analytics::SessionGame> SessionGame;
    VantleCommon::UtcTime SerializedTime;
    std::map<std::string, int64_t> EventHistory;  // by type; it stays on the device

    // Loads the last record. If there is one, reports it as a crash.
    static SessionAnalytics Load(AnalyticsProvider& provider);
    void Save();

    void OnAppSessionStart();
    void OnAutomationExit(const std::string& result);
    void OnAppQuit(AnalyticsProvider& provider, VantleCommon::App::ExitReason reason);

    void OnNewGame(const Game& game);
    void OnGameLoad(const Game& game);
    void OnGameStart(const Game& game);
    void OnStartTurn(const Player& player);
    void OnEndTurn(AnalyticsProvider& provider, const Player& player);
    void OnAdvancePrologueState(int index, const std::string& name);
    void OnGameEnd(const Game& game);
    void OnGameDestroy(AnalyticsProvider& provider, const Game& game, const std::string& reason,
                       const std::string& error);

    void StartDuration() override;
    void StopDuration() override;

private:
    void DetectCrashes(AnalyticsProvider& provider);
    void Serialize();

    SAVED_CLASS(SessionAnalytics)
};

}  // namespace Veskaran::Analytics
