/*
 * Registers the input components with the scene engine in a single call. The types are listed by
 * hand, so a component left out of the list is not registered here.
 */
#include "client/input/InputControlSchemeSpecific.h"
#include "client/input/InputController.h"
#include "client/input/MouseCursorController.h"
#include "client/input/UIControllerIconEmbedText.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"

namespace Veskaran::QuorvelVantle {

void RegisterInputComponents() {
    using namespace VantleCommon;
    Vantle::RegisterComponents<InputControlSchemeSpecific, InputController, MouseCursorController,
                               UICenterElementBasedOnChildren, UIControllerIcon, UIControllerIconEmbedText,
                               UIControllerSelection, UIControllerSelectionItem>();
}

}  // namespace Veskaran::QuorvelVantle
