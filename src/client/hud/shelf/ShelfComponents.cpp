#include "client/hud/shelf/HeroShelf.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/shelf/MatchButtons.h"
#include "client/hud/shelf/MatchHints.h"
#include "client/hud/shelf/PortraitPhoneResizer.h"
#include "client/hud/shelf/ShelfCharacterPanel.h"
#include "client/hud/shelf/ShelfInventoryPanel.h"
#include "client/hud/shelf/ShelfJournalPanel.h"
#include "client/hud/shelf/UIBuffCollectionController.h"
#include "client/hud/shelf/UIBuffSpriteController.h"
#include "client/hud/shelf/UIChat.h"
#include "client/hud/shelf/UIHeartDisplayPanel.h"
#include "client/hud/shelf/UILocalPlayerCreatureStats.h"
#include "client/hud/shelf/UINextTurnButton.h"
#include "client/hud/shelf/UIPactNotification.h"
#include "client/hud/shelf/UIPortrait.h"

namespace Veskaran::QuorvelVantle {

void RegisterShelfComponents() {
    Vantle::RegisterComponents<UIHeartElement, UIHeartDisplayPanel, UIPactPortrait, UIPortrait,
                               UIPactNotification, PortraitPhoneResizer>();
    Vantle::RegisterComponents<UIBuffSpriteController, UIBuffBarController, UIBuffShelfController>();
    Vantle::RegisterComponents<UINextTurnButton, UIFastForwardButton, UICameraFocusButton,
                               UIActionPointsDisplay>();
    Vantle::RegisterComponents<UILocalPlayerCreatureStats, UILocalPlayerStatChangeController>();
    Vantle::RegisterComponents<UIActionPointBlink, UIBounceHeroItem, HeroShelf, HeroShelfDropContainer,
                               HeroShelfController, ShelfCharacterPanel, ShelfInventoryPanel, JournalSection,
                               ShelfJournalPanel>();
    Vantle::RegisterComponents<UIChatItem, UIChat, ChatGameState>();
}

}  // namespace Veskaran::QuorvelVantle
