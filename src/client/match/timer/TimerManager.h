#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelEngine {
struct GameplayModifierTimer;
struct GameplayModifierTimersEngineData;
}  // namespace Veskaran::QuorvelEngine

namespace Veskaran::QuorvelVantle {

class TimerPanel;

ENUM(TimerType, int, None, Turn, Burndown, CardDraw, ChooseRumour, EncounterQuest, KingsDec, QuestOutcome,
     Confirmation)

// Counts down the local player's turn, and single decisions, as the house rules have it. While a decision is
// timed, the turn's clock stands still. When time is up, the game acts for the player.
class TimerManager : public Common::SceneBehaviourSingleton<TimerManager> {
public:
    using TimeUpAction = std::function<void(bool turnEnding)>;
    using PlayerId = QuorvelEngine::PlayerId;

    struct Message {
        struct UpdatePlayerAFKTurnCount
            : Common::IMessage<UpdatePlayerAFKTurnCount, void(PlayerId playerId, int afkTurnCount)> {};
        // The player's turn ends by the clock.
        struct TurnTimeUp : Common::IMessage<TurnTimeUp, void(const QuorvelEngine::Player* player)> {};
    };

    // Turns in a row without an action, in a public match.
    static constexpr int AFKTurnsToQuickTimers = 1;
    static constexpr int AFKTurnsToKick = 3;

    // The last shows the clock of another player on turn.
    Vantle::WeakReference<TimerPanel> MainTimerPanel, EncounterTimerPanel, PortraitTimerPanel;

    // In seconds; 0 where the house rules set no limit. Who is away gets only the part that is shown.
    static int GetTimerDuration(TimerType type, int elementCount = 0);

    // Times a decision until the hold is released, in place of any other. Without a limit the action never
    // runs. The outcome is the key of what the panel says of that action, if not the same for all of a type.
    [[nodiscard]] static Vantle::Hold Limit(TimerType type, TimeUpAction onTimeUp, int elementCount = 0,
                                            std::string_view outcome = "");
    void PauseLocalTimer(TimerType type) { SetLocalTimerRunning(type, false); }
    void ResumeLocalTimer(TimerType type) { SetLocalTimerRunning(type, true); }

    void StartNewTurnTimer();
    void EndTurnTimer();
    // Whether the turn's clock was running, or about to.
    bool PauseTurnTimer();
    void ResumeTurnTimer();
    void DelayedResumeTurnTimer(float delay);
    void ForceHideTurnTimer(bool hide) const;
    bool TurnTimerRunning() const { return _turnTimer.Running; }
    float TurnTimeRemaining() const { return _turnTimer.TimeRemaining; }

    struct Clock {
        int SecondsLeft = 0;  // 0 while no clock is shown, or it stands still
        std::string Outcome;  // the key of what happens then
    };
    // The clock that hurries the local player now.
    Clock RunningClock() const;
    // Whether a single decision of his is timed, though its clock may not be shown yet.
    bool AwaitsDecision() const { return _localTimer && _localTimer->Running; }

    bool IsAFK(PlayerId playerId) const { return AFKTurnsOf(playerId) >= AFKTurnsToQuickTimers; }
    int TurnsToKick(PlayerId playerId) const { return AFKTurnsToKick - AFKTurnsOf(playerId); }
    bool ShouldKick(PlayerId playerId) const;

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnUpdate() override;

private:
    using TimerData = QuorvelEngine::GameplayModifierTimersEngineData;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    struct Timer {
        TimerType Type = TimerType::Turn;
        bool Running = false;
        float TimeRemaining = 0;
        int SecondsLeft = 0;  // as last shown
        TimeUpAction OnTimeUp{};
        std::string Outcome{};
    };

    const QuorvelEngine::GameplayModifierTimer& ConfigOf(TimerType type) const;
    void RefreshTimerData();
    Vantle::Hold StartLocalTimer(TimerType type, TimeUpAction onTimeUp, int elementCount,
                                 std::string_view outcome);
    void EndLocalTimer(bool addsToTurnTimer);
    void SetLocalTimerRunning(TimerType type, bool running);
    bool CancelDelayedResume();
    void AddTurnTime(int seconds);

    TimerPanel* PanelOf(const Timer& timer) const;
    void RefreshSeconds(Timer& timer) const;
    bool IsLowEnoughToShow(TimerType type, int secondsLeft) const;
    static std::string OutcomeOf(const Timer& timer);
    void RefreshPanel(const Timer& timer) const;
    void CountDown(Timer& timer);
    void TimeUp(Timer& timer);

    void OnEndTurn();
    void OnTakeAction(QuorvelEngine::Player* player, QuorvelEngine::PlayerActionType action);

    bool IsDueToLeave(const VantleCommon::NetworkPlayerPtr& person) const;
    void SubscribeToPeers();
    void UnsubscribeFromPeers();
    void OnTurnTimerSeconds(int secondsLeft);
    void OnPauseTurnTimer();
    void OnResumeTurnTimer();
    void OnEndTurnTimer();

    int AFKTurnsOf(PlayerId playerId) const;
    void SetAFKTurns(PlayerId playerId, int turns);
    void JudgeLocalPlayer();
    void NoteLocalPlayerActed();
    void OnPlayerSpentTurnAFK(PlayerId playerId);
    void OnPlayerReturnedFromAFK(PlayerId playerId);
    void OnPlayerLeft(QuorvelEngine::Player* player);
    // A computer player has taken over, and may be the last for whom the clock has run.
    void OnPlayersChanged(const std::vector<QuorvelEngine::Player*>&) { RefreshTimerData(); }
    void OnTurnTakerStartTurn();

    const TimerData* _timerData = nullptr;  // follows the house rules between turns and between decisions
    Timer _turnTimer;
    std::optional<Timer> _localTimer;
    int _localTimersStarted = 0;
    Vantle::RoutineHandle _delayedResume;
    std::map<PlayerId, int> _currentAFKTurns;
    bool _localPlayerHasActedThisTurn = true;
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
