/*
 * Registers the menus' component types with Vantle in a single call, which takes them as template
 * arguments and therefore needs their full definitions from the headers.
 */
#include "client/ui/menus/DialledField.h"
#include "client/ui/menus/Flight.h"
#include "client/ui/menus/MessagePanel.h"
#include "client/ui/menus/ModalBoxes.h"
#include "client/ui/menus/PromptPanel.h"
#include "client/ui/menus/UIConfirmPanel.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "client/ui/menus/UISideScrollingList.h"

namespace Veskaran::QuorvelVantle {

void RegisterMenuComponents() {
    // Flight.h is included for FlightFade; Flight itself is a plain struct, not a component, and
    // stays out.
    Vantle::RegisterComponents<DialledField, FlightFade, MessagePanel, ModalBoxes, PromptPanel,
                               UIConfirmPanel, UILabelButton, UILabelButtonMenu, UINavigationPanel,
                               UISideScrollingList>();
}

}  // namespace Veskaran::QuorvelVantle
