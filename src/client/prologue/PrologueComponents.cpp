#include "client/prologue/CustomSequence.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/SequenceManager.h"
#include "client/prologue/SequencePopup.h"
#include "client/prologue/SequenceSkip.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/prologue/advice/PrologueAdvisor.h"
#include "client/prologue/advice/PrologueMetaAdvisor.h"
#include "client/prologue/advice/StrangerAdvice.h"
#include "client/prologue/advice/UIFocusPanel.h"
#include "client/prologue/advice/UIPrologueLetter.h"
#include "client/ui/UIPrologueElement.h"

namespace Veskaran::QuorvelVantle {

void RegisterPrologueComponents() {
    Vantle::RegisterComponents<CustomSequence, SequenceManager, SequencePopup, SequenceSkip,
                               PrologueMenuController>();
    Vantle::RegisterComponents<ContinueControl, PrologueAdvisor, PrologueMetaAdvisor, StrangerAdvice,
                               UIFocusPanel, UIFocusPrompt, UIPrologueElement, UIPrologueLetter>();
}

}  // namespace Veskaran::QuorvelVantle
