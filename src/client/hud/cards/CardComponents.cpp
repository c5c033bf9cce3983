/*
 * Registers the component classes of the cards and of the widgets around them with the Vantle
 * scene library. The one function makes a separate call for each group, and the includes supply
 * the classes named in those calls.
 */
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/CardGlow.h"
#include "client/hud/cards/CardPicture.h"
#include "client/hud/cards/ShownCard.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UICardSmokeController.h"
#include "client/hud/cards/UIDismissToMapButton.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/counters/SmallWidgets.h"
#include "client/hud/cards/counters/UICounter.h"
#include "client/hud/cards/counters/UICreatureStats.h"
#include "client/hud/cards/counters/UIDiceGridCounter.h"
#include "client/hud/cards/draw/CardDrawGameState.h"
#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/hud/cards/draw/UIDeck.h"
#include "client/hud/cards/drops/DropAdapters.h"
#include "client/hud/cards/drops/InteractTimer.h"
#include "client/hud/cards/drops/PlayerHandDropContainer.h"
#include "client/hud/cards/drops/TileDropContainer.h"
#include "client/hud/cards/drops/UICardSlot.h"
#include "client/hud/cards/hand/HandPadNavigation.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UIFanLayout.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/hand/UIOtherPlayerHandController.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/cards/highlight/UIHighlightLayout.h"
#include "client/hud/cards/states/CardDraggingState.h"
#include "client/hud/cards/states/CardEquippedState.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "stage/templates/ComponentClass.h"

namespace Veskaran::QuorvelVantle {

// The classes are template arguments, so a new card component needs both its header above and a
// place in one of these lists. Some have no header of their own name, such as
// CreatureCardDropAdapter and TileCardDropAdapter.
void RegisterCardComponents() {
    using Vantle::RegisterComponents;
    // The card itself: its controller and the parts that draw it.
    RegisterComponents<UICardController, CardFace, CardGlow, CardPicture, ShownCard, UICardSmokeController,
                       UIValidationErrorMessageController, UIDismissToMapButton>();
    // The states a card can be in; a state left out here would not be registered with the others.
    RegisterComponents<CardIdleState, CardSelectedState, CardFocusState, CardDrawFocusState,
                       CardDraggingState, CardDroppedState, CardWaitForMessageState, CardBurnState,
                       CardDisabledState, CardEquippedState, CardEquippedFocusState>();
    // The hands of the local player and of the others, with the fan they are laid out in.
    RegisterComponents<UIFanElement, UIFanLayout, UILocalPlayerHandController, UIOtherPlayerHandController,
                       HandPadNavigation>();
    // Where a card can be dropped, and the adapters for creatures and tiles.
    RegisterComponents<InteractTimer, PlayerHandDropContainer, TileDropContainer, CreatureCardDropAdapter,
                       TileCardDropAdapter, UICardSlot>();
    // Drawing cards, the deck and the highlighted cards.
    RegisterComponents<CardDrawGameState, CardDrawMenu, UIDeck, CardAffectingPlayerState,
                       UIHighlightLayout>();
    // Counters and small widgets that are not parts of a card.
    RegisterComponents<UICounter, UICounterAudio, UICreatureStats, UIDiceGridCounter, UIEndTurnScale,
                       UIDummyButton, UIDayNightDialSetter>();
}

}  // namespace Veskaran::QuorvelVantle
