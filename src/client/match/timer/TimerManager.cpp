#include "client/match/timer/TimerManager.h"

#include <algorithm>
#include <cmath>

#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerPanel.h"
#include "common/text/LetterCase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEvents.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

using Timers = GameplayModifierTimersEngineData;

const Timers& TimersInForce() {
    static const Timers none;
    const Timers* timers = BaseGame::HasInstance() ? TimersOf(*BaseGame::Instance()) : nullptr;
    return timers ? *timers : none;
}

const GameplayModifierTimer& TimerOfType(const Timers& timers, TimerType type) {
    static const GameplayModifierTimer none;
    switch (type) {
        case TimerType::Turn: return timers.TurnTimer;
        case TimerType::Burndown: return timers.BurndownTimer;
        case TimerType::CardDraw: return timers.CardDrawTimer;
        case TimerType::ChooseRumour: return timers.ChooseRumourTimer;
        case TimerType::EncounterQuest: return timers.EncounterQuestTimer;
        case TimerType::KingsDec: return timers.KingsDecTimer;
        case TimerType::QuestOutcome: return timers.QuestOutcomeTimer;
        case TimerType::Confirmation: return timers.ConfirmationTimer;
        default: return none;
    }
}

}  // namespace

void TimerManager::InitSingletonInstance() {
    RefreshTimerData();
    _messageRegister.Add<Player::Message::EndTurn>(this, &TimerManager::OnEndTurn);
    _messageRegister.Add<Player::Message::TakeAction>(this, &TimerManager::OnTakeAction);
    SubscribeToPeers();
}

void TimerManager::DestroySingletonInstance() { UnsubscribeFromPeers(); }

void TimerManager::OnEndTurn() {
    JudgeLocalPlayer();
    RefreshTimerData();
}

// The house rules.

int TimerManager::GetTimerDuration(TimerType type, int elementCount) {
    const GameplayModifierTimer& config = TimerOfType(TimersInForce(), type);
    if (!config.Enabled) return 0;
    const bool isAway = HasInstance() && Instance()->IsAFK(BaseGame::Instance()->LocalPlayerId());
    if (isAway) return config.ShowsAt > 0 ? config.ShowsAt : config.Duration;
    return std::max(config.Duration, config.DurationPerElement * elementCount);
}

const GameplayModifierTimer& TimerManager::ConfigOf(TimerType type) const {
    return TimerOfType(*_timerData, type);
}

void TimerManager::RefreshTimerData() {
    const Timers* inForce = &TimersInForce();
    if (std::exchange(_timerData, inForce) == inForce) return;
    if (_localTimer && !ConfigOf(_localTimer->Type).Enabled) _localTimer.reset();
    const GameplayModifierTimer& turn = _timerData->TurnTimer;
    if (turn.Enabled)
        _turnTimer.TimeRemaining = std::min(_turnTimer.TimeRemaining, float(turn.Duration));
    else if (_turnTimer.TimeRemaining > 0 && BaseGame::HasInstance())
        EndTurnTimer();
}

// The turn.

void TimerManager::StartNewTurnTimer() {
    RefreshTimerData();
    if (!ConfigOf(TimerType::Turn).Enabled) return;
    const int duration = GetTimerDuration(TimerType::Turn);
    NetworkGameEvents::StartTurnTimer::SendPeer(duration);
    _turnTimer = {.Running = true, .TimeRemaining = float(duration)};
    RefreshSeconds(_turnTimer);
}

void TimerManager::EndTurnTimer() {
    CancelDelayedResume();
    NetworkGameEvents::EndTurnTimer::SendPeer();
    _turnTimer = {};
    if (MainTimerPanel) MainTimerPanel->Hide();
}

bool TimerManager::PauseTurnTimer() {
    const bool wasAboutToRun = CancelDelayedResume();
    if (!std::exchange(_turnTimer.Running, false)) return wasAboutToRun;
    NetworkGameEvents::PauseTurnTimer::SendPeer();
    RefreshPanel(_turnTimer);
    return true;
}

void TimerManager::ResumeTurnTimer() {
    if (_turnTimer.TimeRemaining <= 0 || !BaseGame::HasInstance()) return;
    NetworkGameEvents::ResumeTurnTimer::SendPeer();
    _turnTimer.Running = true;
    RefreshSeconds(_turnTimer);
}

void TimerManager::DelayedResumeTurnTimer(float delay) {
    CancelDelayedResume();
    if (delay <= 0) return ResumeTurnTimer();
    _delayedResume = After(delay, [this] { ResumeTurnTimer(); });
}

bool TimerManager::CancelDelayedResume() {
    const bool wasPending = _delayedResume && !_delayedResume->IsComplete();
    Vantle::StopRoutine(_delayedResume);
    return wasPending;
}

void TimerManager::ForceHideTurnTimer(bool hide) const {
    if (MainTimerPanel) MainTimerPanel->SetForceHidden(hide);
}

void TimerManager::OnTakeAction(Player* player, PlayerActionType action) {
    if (player != BaseGame::Instance()->LocalPlayer()) return;
    NoteLocalPlayerActed();
    if (action == PlayerActionType::Move &&
        _timerData->TakeActionBehaviour == TakeActionBehaviour::AddTurnTime)
        AddTurnTime(_timerData->PerActionTurnTimeToAdd);
}

// Outside a timed turn there is nothing to add to.
void TimerManager::AddTurnTime(int seconds) {
    if (seconds < 1 || _turnTimer.TimeRemaining <= 0) return;
    _turnTimer.TimeRemaining += float(seconds);
    if (MainTimerPanel) MainTimerPanel->TimeAdded(seconds);
    RefreshSeconds(_turnTimer);
}

// Single decisions.

Vantle::Hold TimerManager::Limit(TimerType type, TimeUpAction onTimeUp, int elementCount,
                                 std::string_view outcome) {
    return HasInstance() ? Instance()->StartLocalTimer(type, std::move(onTimeUp), elementCount, outcome)
                         : Vantle::Hold();
}

Vantle::Hold TimerManager::StartLocalTimer(TimerType type, TimeUpAction onTimeUp, int elementCount,
                                           std::string_view outcome) {
    RefreshTimerData();
    if (!ConfigOf(type).Enabled) return {};
    const int duration = GetTimerDuration(type, elementCount);
    const bool addsToTurnTimer = ConfigOf(type).AddsToTurnTimer;
    _localTimer.reset();
    _turnTimer.OnTimeUp = nullptr;
    if (addsToTurnTimer) {
        ResumeTurnTimer();
        AddTurnTime(duration);
        _turnTimer.OnTimeUp = std::move(onTimeUp);
    } else {
        _localTimer = {type, true, float(duration), 0, std::move(onTimeUp), std::string(outcome)};
        RefreshSeconds(*_localTimer);
    }
    return {this, [this, addsToTurnTimer, number = ++_localTimersStarted] {
                if (number == _localTimersStarted) EndLocalTimer(addsToTurnTimer);
            }};
}

void TimerManager::EndLocalTimer(bool addsToTurnTimer) {
    _localTimer.reset();
    _turnTimer.OnTimeUp = nullptr;
    if (!BaseGame::HasInstance()) return;
    if (addsToTurnTimer) PauseTurnTimer();
    if (EncounterTimerPanel) EncounterTimerPanel->Hide();
    RefreshTimerData();
}

void TimerManager::SetLocalTimerRunning(TimerType type, bool running) {
    if (!_localTimer || _localTimer->Type != type) return;
    _localTimer->Running = running;
    RefreshPanel(*_localTimer);
}

// Counting.

TimerPanel* TimerManager::PanelOf(const Timer& timer) const {
    return timer.Type == TimerType::Turn ? MainTimerPanel : EncounterTimerPanel;
}

void TimerManager::RefreshSeconds(Timer& timer) const {
    timer.SecondsLeft = int(std::ceil(timer.TimeRemaining));
    if (timer.Type == TimerType::Turn && BaseGame::Instance()->IsAuthority())
        NetworkGameEvents::TickTurnTimer::SendPeer(timer.SecondsLeft);
    RefreshPanel(timer);
}

bool TimerManager::IsLowEnoughToShow(TimerType type, int secondsLeft) const {
    const int showAt = ConfigOf(type).ShowsAt;
    return _timerData->AlwaysShowTimerOnTurn || (secondsLeft > 0 && (showAt <= 0 || secondsLeft <= showAt));
}

// The time to burn cards is told by the fire, and the panel would cover how to throw. It is only heard.
void TimerManager::RefreshPanel(const Timer& timer) const {
    TimerPanel* panel = PanelOf(timer);
    if (!panel) return;
    if (timer.Type == TimerType::Burndown || !IsLowEnoughToShow(timer.Type, timer.SecondsLeft))
        return panel->Hide();
    panel->SetTimerRunning(timer.Running);
    panel->Show(timer.SecondsLeft, OutcomeOf(timer));
}

std::string TimerManager::OutcomeOf(const Timer& timer) {
    return timer.Outcome.empty() ? "TIMER_OUTCOME_" + Common::ToUpper(NameOf(timer.Type)) : timer.Outcome;
}

TimerManager::Clock TimerManager::RunningClock() const {
    const Timer& timer = _localTimer ? *_localTimer : _turnTimer;
    if (!timer.Running || !IsLowEnoughToShow(timer.Type, timer.SecondsLeft)) return {};
    return {timer.SecondsLeft, OutcomeOf(timer)};
}

void TimerManager::OnUpdate() {
    const bool isOver =
        !BaseGame::HasInstance() || BaseGame::Instance()->State() == QuorvelEngine::GameState::End;
    if (isOver) {
        _localTimer.reset();
        _turnTimer = {};
        if (PortraitTimerPanel) PortraitTimerPanel->Hide();
    }
    if (!_localTimer && EncounterTimerPanel) EncounterTimerPanel->Hide();
    if (MainTimerPanel && (isOver || (EncounterTimerPanel && EncounterTimerPanel->IsShown())))
        MainTimerPanel->Hide();

    Timer& timer = _localTimer ? *_localTimer : _turnTimer;
    if (timer.Running) CountDown(timer);
}

void TimerManager::CountDown(Timer& timer) {
    timer.TimeRemaining = std::max(0.f, timer.TimeRemaining - Vantle::Clock::DeltaTime());
    if (int(std::ceil(timer.TimeRemaining)) != timer.SecondsLeft) {
        RefreshSeconds(timer);
        TimerPanel* panel = PanelOf(timer);
        if (panel && IsLowEnoughToShow(timer.Type, timer.SecondsLeft))
            panel->Tick(timer.SecondsLeft, timer.SecondsLeft <= ConfigOf(timer.Type).PlayUrgentAudioAt);
    }
    if (timer.TimeRemaining <= 0) TimeUp(timer);
}

void TimerManager::TimeUp(Timer& timer) {
    const bool turnEnding = timer.Type == TimerType::Turn;
    const TimeUpAction action = std::exchange(timer.OnTimeUp, nullptr);
    timer.Running = false;
    if (!turnEnding) _localTimer.reset();
    if (action) action(turnEnding);
    if (!turnEnding) return;
    EndTurnTimer();
    Message::TurnTimeUp::Send(BaseGame::Instance()->LocalPlayer());
    PlayerInput::Instance()->CompleteTurn(true);
}

}  // namespace Veskaran::QuorvelVantle
