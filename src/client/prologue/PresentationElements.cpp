#include "client/prologue/PresentationElements.h"

#include "client/board/camera/MapCameraController.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/prologue/SequencePopup.h"
#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(PopupSequenceElement, SequenceElement, _target)
SAVED_MEMBERS_OF(SetPauseButtonShownSequenceElement, SequenceElement, Shown, Instant)
SAVED_MEMBERS_OF(ZoomCameraSequenceElement, SequenceElement, Type, Duration, Delay, WaitForComplete)

Vantle::Routine PopupSequenceElement::Process(CustomSequence&) {
    const QuorvelEngine::TransactionPtr dismissed = QuorvelEngine::SimpleTransaction::Create();
    _target->Popup(dismissed);
    co_await Vantle::Until([&] { return dismissed->Completed(); });
}

Vantle::Routine SetPauseButtonShownSequenceElement::Process(CustomSequence&) {
    if (OverlayUI::HasInstance()) OverlayUI::Instance()->SetPauseButtonShown(Shown, Instant);
    co_return;
}

Vantle::Routine ZoomCameraSequenceElement::Process(CustomSequence&) {
    MapCameraController& camera = *MapCameraController::Instance();
    switch (Type) {
        case ZoomType::ZoomIn: camera.ZoomIn(Duration, Delay); break;
        case ZoomType::ZoomOut: camera.ZoomOut(Duration, Delay); break;
        case ZoomType::ResetZoom: camera.SetZoomLevelNow(0); break;
    }
    if (WaitForComplete) co_await Vantle::Seconds(Duration + Delay);
}

}  // namespace Veskaran::QuorvelVantle
