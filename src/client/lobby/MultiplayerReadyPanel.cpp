#include "client/lobby/MultiplayerReadyPanel.h"

#include "client/lobby/MultiplayerQueuePlayerRow.h"
#include "client/match/timer/TimerPanel.h"
#include "client/session/Lobby.h"
#include "client/session/options/OptionsController.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/states/CountdownState.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(MultiplayerReadyPanel, LetsPlay, LeaveQueue, Rows, TimerPanel, OpenSound)

bool MultiplayerReadyPanel::IsDue() const {
    return MetaGame::HasInstance() && Lobby::Session().IsPublic() && Lobby::IsIn<CountdownState>();
}

void MultiplayerReadyPanel::OnWake() {
    LetsPlay->Clicked.Add(this, &MultiplayerReadyPanel::OnLetsPlaySelect);
    LeaveQueue->Clicked.Add(this, &MultiplayerReadyPanel::OnLeaveQueueSelect);
}

void MultiplayerReadyPanel::OnUpdate() {
    const bool isExpected = _surprise.IsOver() && !ModalInput::IsCovered();
    LetsPlay->SetInteractive(isExpected);
    LeaveQueue->SetInteractive(isExpected);
    if (_isOpen) UpdateList();
}

void MultiplayerReadyPanel::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnFlyOutEnd") SceneObject().SetActive(false);
}

void MultiplayerReadyPanel::Open() {
    SceneObject().SetActive(true);
    if (std::exchange(_isOpen, true)) return;
    _input.Block();
    _surprise.Begin();
    OpenSound.PlayOneShot();
    Lobby::Events::CountdownTick.Register(_eventRegister, this, &MultiplayerReadyPanel::OnCountdownTick);
    TimerPanel->ShowInWords(Lobby::Session().CountdownRemaining(), "TIMER_OUTCOME_READY");
    UpdateList();
}

void MultiplayerReadyPanel::Close() {
    if (!std::exchange(_isOpen, false)) return;
    TimerPanel->Hide();
    _input.Release();
    _eventRegister.Clear();
}

void MultiplayerReadyPanel::UpdateList() {
    for (MultiplayerQueuePlayerRow* row : Rows) {
        row->SetNoRank(!OptionsController::Instance()->ShowRankVisualisation());
        row->Refresh();
    }
    const VantleCommon::NetworkPlayerPtr self = MultiplayerService::LocalNetworkPlayer();
    LetsPlay->SceneObject().SetActive(self && !self->IsReady());
}

void MultiplayerReadyPanel::OnCountdownTick(int seconds) {
    TimerPanel->ShowInWords(seconds, "TIMER_OUTCOME_READY");
    TimerPanel->Tick(seconds, seconds <= UrgentSeconds);
}

void MultiplayerReadyPanel::OnLetsPlaySelect() {
    const VantleCommon::NetworkPlayerPtr self = MultiplayerService::LocalNetworkPlayer();
    if (_isOpen && self) self->SetReady(true);
}

// The countdown stops with the room, and the hub then takes the panel away.
void MultiplayerReadyPanel::OnLeaveQueueSelect() {
    if (!_isOpen) return;
    Lobby::Events::FindMatchChange.Raise(FindMatchChange::CancelReadyUp);
    Lobby::Session().CreatePrivateRoom();
    MetaGame::Instance()->ShowMessageLeftMultiplayerPenalty();
}

}  // namespace Veskaran::QuorvelVantle
