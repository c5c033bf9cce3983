#include "client/prologue/PrologueComponents.h"

#include "client/prologue/CustomSequence.h"
#include "client/prologue/PresentationElements.h"
#include "client/prologue/SequenceManager.h"
#include "client/prologue/SequencePopup.h"
#include "client/prologue/SequenceSkip.h"

namespace Veskaran::QuorvelVantle {

void RegisterPrologueComponents() {
    Vantle::RegisterComponents<CustomSequence, SequenceManager, SequencePopup, SequenceSkip>();
    Vantle::RegisterComponents<CompleteSequenceElement, PopupSequenceElement,
                               SetPauseButtonShownSequenceElement, ZoomCameraSequenceElement>();
}

}  // namespace Veskaran::QuorvelVantle
