#include "client/prologue/SequencePopup.h"

#include "client/match/PlayerInput.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/ui/UIShowHideTween.h"
#include "common/core/Time.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(SequencePopup, _showHideTween, _dismissButton)

void SequencePopup::OnWake() { _dismissButton->Clicked.Add(this, &SequencePopup::OnDismiss); }

void SequencePopup::OnUpdate() {
    if (IsOpen() && _dismissButton->IsActiveAndEnabled() && ContinueControl::WasKeyPressed()) OnDismiss();
}

bool SequencePopup::IsAnyWaiting() {
    return std::ranges::any_of(Vantle::World::FindAll<SequencePopup>(), [](const SequencePopup* popup) {
        return popup->IsOpen() || popup->_dismissedFrame == Time::FrameCount();
    });
}

bool SequencePopup::HasAnyJustOpened() {
    return std::ranges::any_of(Vantle::World::FindAll<SequencePopup>(), [](const SequencePopup* popup) {
        return popup->IsOpen() && Vantle::Clock::ScaledTime() - popup->_openedTime <= LeastReadingSeconds;
    });
}

Vantle::UIButton* SequencePopup::DismissButton() const { return _dismissButton; }

void SequencePopup::Popup(QuorvelEngine::TransactionPtr transaction) {
    _onCompleteTransaction.Hold(std::move(transaction));
    _showHideTween->Show();
    _openedTime = Vantle::Clock::ScaledTime();
    _dialogInteraction = PlayerInput::Instance()->Lift({InputKind::Dialog});
}

void SequencePopup::OnDismiss() {
    if (!IsOpen()) return;
    _dismissedFrame = Time::FrameCount();
    _showHideTween->Hide();
    _dialogInteraction.Release();
    _onCompleteTransaction.Complete();
}

}  // namespace Veskaran::QuorvelVantle
