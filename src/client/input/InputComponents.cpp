#include "client/input/InputComponents.h"

#include "client/input/GestureListener.h"
#include "client/input/InputControlSchemeSpecific.h"
#include "client/input/InputController.h"
#include "client/input/MouseCursorController.h"
#include "client/input/TactrelFilterSpecifier.h"
#include "client/input/UIControllerIconEmbedText.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/input/VibrationController.h"

namespace Veskaran::QuorvelVantle {

void RegisterInputComponents() {
    using namespace VantleCommon;
    Vantle::RegisterComponents<GestureListener, InputControlSchemeSpecific, InputController,
                               MouseCursorController, TactrelFilterSpecifier, UICenterElementBasedOnChildren,
                               UIControllerIcon, UIControllerIconEmbedText, UIControllerSelection,
                               UIControllerSelectionItem, VibrationController>();
}

}  // namespace Veskaran::QuorvelVantle
