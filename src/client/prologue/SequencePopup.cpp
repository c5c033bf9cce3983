#include "client/prologue/SequencePopup.h"

#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/ui/UIShowHideTween.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(SequencePopup, _showHideTween, _dismissButton)

void SequencePopup::OnWake() {
    _dismissButton->Clicked.Add(this, &SequencePopup::OnDismiss);
    _messageRegister.Add<TimerManager::Message::TurnTimeUp>(this, &SequencePopup::OnTimeUp);
    _messageRegister.Add<QuorvelEngine::Combat::Message::Start>(this, &SequencePopup::OnFight);
}

void SequencePopup::OnTimeUp(const QuorvelEngine::Player* player) {
    if (player == QuorvelEngine::BaseGame::Instance()->LocalPlayer()) OnDismiss();
}

void SequencePopup::OnFight() {
    if (QuorvelEngine::BaseGame::Instance()->Combat()->LocalPlayerInCombat()) OnDismiss();
}

void SequencePopup::OnUpdate() {
    if (IsOpen() && _dismissButton->IsActiveAndEnabled() && ContinueControl::TakeKeyPress()) OnDismiss();
}

Vantle::UIButton* SequencePopup::DismissButton() const { return _dismissButton; }

void SequencePopup::Popup(QuorvelEngine::TransactionPtr transaction) {
    _onCompleteTransaction.Hold(std::move(transaction));
    _showHideTween->Show();
    _dialogInteraction = PlayerInput::Instance()->Lift({InputKind::Dialog});
    _floor = GameController::Instance()->Floor.Take();
}

void SequencePopup::OnDismiss() {
    if (!IsOpen()) return;
    _showHideTween->Hide();
    _dialogInteraction.Release();
    _floor.Release();
    _onCompleteTransaction.Complete();
}

}  // namespace Veskaran::QuorvelVantle
