#include "client/hud/shelf/ShelfComponents.h"

#include "client/hud/shelf/MatchButtons.h"
#include "client/hud/shelf/UIBuffCollectionController.h"
#include "client/hud/shelf/UIBuffSpriteController.h"
#include "client/hud/shelf/UIHeartDisplayPanel.h"
#include "client/hud/shelf/UINextTurnButton.h"
#include "client/hud/shelf/UIPactNotification.h"
#include "client/hud/shelf/UIPortrait.h"

namespace Veskaran::QuorvelVantle {

void RegisterShelfComponents() {
    Vantle::RegisterComponents<UIHeartElement, UIHeartDisplayPanel, UIPactPortrait, UIPortrait, UIPactNotification>();
    Vantle::RegisterComponents<UIBuffSpriteController, UIBuffBarController, UIBuffShelfController>();
    Vantle::RegisterComponents<UINextTurnButton, UIFastForwardButton, UICameraFocusButton, UIActionPointsDisplay>();
}

}  // namespace Veskaran::QuorvelVantle
