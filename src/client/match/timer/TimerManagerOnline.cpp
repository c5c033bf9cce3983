// The timers among several people: the clock of whoever is on turn, and those who are away from the keyboard.

#include "client/match/timer/TimerManager.h"
#include "client/match/timer/TimerPanel.h"
#include "common/logging/Complaints.h"
#include "common/logging/Log.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "net/RoomMatchNetwork.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkAuth.h"
#include "net/session/states/InGameState.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void TimerManager::SubscribeToPeers() {
    using Self = TimerManager;
    _messageRegister.Add<TurnManager::Message::TurnTakerStartTurn>(this, &Self::OnTurnTakerStartTurn);
    _messageRegister.Add<PlayerManager::Message::SetupPlayerList>(this, &Self::OnPlayersChanged);
    InGameState::Events::PlayerLeft.Add(this, &Self::OnPlayerLeft);
    NetworkGameEvents::StartTurnTimer::RegisterCallback(this, &Self::OnTurnTimerSeconds);
    NetworkGameEvents::TickTurnTimer::RegisterCallback(this, &Self::OnTurnTimerSeconds);
    NetworkGameEvents::PauseTurnTimer::RegisterCallback(this, &Self::OnPauseTurnTimer);
    NetworkGameEvents::ResumeTurnTimer::RegisterCallback(this, &Self::OnResumeTurnTimer);
    NetworkGameEvents::EndTurnTimer::RegisterCallback(this, &Self::OnEndTurnTimer);
    NetworkGameEvents::PlayerSpentTurnAFK::RegisterCallback(this, &Self::OnPlayerSpentTurnAFK);
    NetworkGameEvents::PlayerReturnedFromAFK::RegisterCallback(this, &Self::OnPlayerReturnedFromAFK);
    if (VantleCommon::Matchmaking* matchmaking = MultiplayerService::Matchmaking())
        matchmaking->IsAwayTooLong = std::bind_front(&Self::IsDueToLeave, this);
}

void TimerManager::UnsubscribeFromPeers() {
    if (VantleCommon::Matchmaking* matchmaking = MultiplayerService::Matchmaking())
        matchmaking->IsAwayTooLong = nullptr;
    NetworkGameEvents::StartTurnTimer::DeregisterCallback();
    NetworkGameEvents::TickTurnTimer::DeregisterCallback();
    NetworkGameEvents::PauseTurnTimer::DeregisterCallback();
    NetworkGameEvents::ResumeTurnTimer::DeregisterCallback();
    NetworkGameEvents::EndTurnTimer::DeregisterCallback();
    NetworkGameEvents::PlayerSpentTurnAFK::DeregisterCallback();
    NetworkGameEvents::PlayerReturnedFromAFK::DeregisterCallback();
}

// Another player's clock. It is only shown: its owner counts, and ends the turn.

void TimerManager::OnTurnTimerSeconds(int secondsLeft) {
    const PlayerId fromPlayer = NetworkGameEvent::Current().FromPlayer;
    const bool isOwn = fromPlayer == BaseGame::Instance()->LocalPlayerId();
    if (!isOwn && PortraitTimerPanel) {
        if (IsLowEnoughToShow(TimerType::Turn, secondsLeft))
            PortraitTimerPanel->Show(secondsLeft, "");
        else
            PortraitTimerPanel->Hide();
    }
    const Player* owner = BaseGame::Instance()->GetPlayer(fromPlayer);
    if (!isOwn && owner && secondsLeft == 0) Message::TurnTimeUp::Send(owner);
    OnResumeTurnTimer();
}

void TimerManager::OnPauseTurnTimer() {
    if (PortraitTimerPanel) PortraitTimerPanel->SetTimerRunning(false);
}

void TimerManager::OnResumeTurnTimer() {
    if (PortraitTimerPanel) PortraitTimerPanel->SetTimerRunning(true);
}

void TimerManager::OnEndTurnTimer() {
    if (PortraitTimerPanel) PortraitTimerPanel->Hide();
}

// Being away. Each peer judges its own player, just before that player's turn, and all keep the count.

int TimerManager::AFKTurnsOf(PlayerId playerId) const {
    const auto found = _currentAFKTurns.find(playerId);
    return found == _currentAFKTurns.end() ? 0 : found->second;
}

void TimerManager::SetAFKTurns(PlayerId playerId, int turns) {
    _currentAFKTurns[playerId] = turns;
    Message::UpdatePlayerAFKTurnCount::Send(playerId, turns);
}

void TimerManager::JudgeLocalPlayer() {
    const BaseGame& game = *BaseGame::Instance();
    if (!game.AFKTimersActive() || game.TurnManager()->GetNextPlayerInOrder() != game.LocalPlayer()) return;
    if (!std::exchange(_localPlayerHasActedThisTurn, false))
        NetworkGameEvents::PlayerSpentTurnAFK::SendPeer(game.LocalPlayerId());
}

void TimerManager::NoteLocalPlayerActed() {
    const BaseGame& game = *BaseGame::Instance();
    const bool hadActed = std::exchange(_localPlayerHasActedThisTurn, true);
    if (hadActed || !game.AFKTimersActive() || !IsAFK(game.LocalPlayerId())) return;
    NetworkGameEvents::PlayerReturnedFromAFK::SendPeer(game.LocalPlayerId());
    // The player counts as away until the event has been processed, so the short turn starts anew.
    if (_turnTimer.TimeRemaining > 0) _turnTimer.TimeRemaining = float(GetTimerDuration(TimerType::Turn));
}

void TimerManager::OnPlayerSpentTurnAFK(PlayerId playerId) {
    SetAFKTurns(playerId, AFKTurnsOf(playerId) + 1);
    // The local player has acted while the verdict was under way.
    if (playerId == BaseGame::Instance()->LocalPlayerId() &&
        std::exchange(_localPlayerHasActedThisTurn, false))
        NoteLocalPlayerActed();
}

void TimerManager::OnPlayerReturnedFromAFK(PlayerId playerId) {
    if (static Common::Complaints complaints; !IsAFK(playerId) && complaints.MayWrite())
        Log::Warn("Player reported that they returned from AFK, but we didn't think they were AFK.");
    SetAFKTurns(playerId, 0);
}

void TimerManager::OnPlayerLeft(Player* player) {
    if (!player || !BaseGame::HasInstance()) return;
    if (PortraitTimerPanel && BaseGame::Instance()->TurnManager()->Current() == player)
        PortraitTimerPanel->Hide();
    if (IsAFK(player->Info().Id)) SetAFKTurns(player->Info().Id, 0);
}

bool TimerManager::ShouldKick(PlayerId playerId) const {
    const Player* player = BaseGame::Instance()->GetPlayer(playerId);
    const VantleCommon::Matchmaking* matchmaking = MultiplayerService::Matchmaking();
    return AFKTurnsOf(playerId) >= AFKTurnsToKick ||
           (player && matchmaking &&
            matchmaking->Authorization()->IsRejected(player->Info().NetworkPlayerId));
}

// Asked when another peer says so.
bool TimerManager::IsDueToLeave(const VantleCommon::NetworkPlayerPtr& person) const {
    const PlayerId seat = SeatOf(person);
    return seat != PlayerId::Invalid && BaseGame::Instance()->AFKTimersActive() && ShouldKick(seat);
}

void TimerManager::OnTurnTakerStartTurn() {
    const BaseGame& game = *BaseGame::Instance();
    VantleCommon::Matchmaking* matchmaking = MultiplayerService::Matchmaking();
    if (!game.IsAuthority() || !game.AFKTimersActive() || !matchmaking) return;
    const auto* previous = dynamic_cast<const Player*>(game.TurnManager()->GetPreviousInTurnList());
    if (!previous || !previous->IsNetworkPlayer() || !ShouldKick(previous->Info().Id)) return;
    if (const auto person = matchmaking->FindPlayerById(previous->Info().NetworkPlayerId))
        matchmaking->KickPlayer(person, VantleCommon::NetworkErrorCode::PeerKickedAFK);
}

}  // namespace Veskaran::QuorvelVantle
