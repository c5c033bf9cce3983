/*
 * Registers the component types of the menus with the engine in one call. A new component needs
 * its header included above and its name in one of the lists below. Headers and names don't match
 * one to one: FrontendBackground.h alone brings in four of the types.
 */
#include "client/frontend/ContinuePanel.h"
#include "client/frontend/CoroutineWaitState.h"
#include "client/frontend/CreditsState.h"
#include "client/frontend/FrontendBackground.h"
#include "client/frontend/FrontendDiceCameraController.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/GameIntroTextState.h"
#include "client/frontend/MainMenuState.h"
#include "client/frontend/MenuLink.h"
#include "client/frontend/SplashScreen.h"
#include "client/frontend/UIPlayVideoButton.h"
#include "client/frontend/gallery/CardGalleryCardStates.h"
#include "client/frontend/gallery/CardGalleryHeaderItem.h"
#include "client/frontend/gallery/DeckBuilderSlotModifier.h"
#include "client/frontend/gallery/DeckBuilderState.h"
#include "client/frontend/gallery/PlayerDeck.h"
#include "client/frontend/gallery/UICardGallerySlot.h"
#include "client/frontend/guide/GameGuideState.h"
#include "client/frontend/prologue/PrologueSelectState.h"
#include "client/frontend/prologue/UIPrologueButton.h"
#include "client/ui/widgets/LoadoutItemPanel.h"

namespace Veskaran::QuorvelVantle {

void RegisterFrontendComponents() {
    // The card gallery and the deck builder are registered together, as their headers share a
    // folder.
    Vantle::RegisterComponents<CardGalleryFocusState, CardGalleryHeaderItem, DeckBuilderHeaderItem,
                               CardGalleryIdleState, CardGalleryState, DeckBuilderSlotModifier,
                               DeckBuilderState, PlayerDeckBuilder, UICardGallerySlot>();
    Vantle::RegisterComponents<MenuLink>();
    Vantle::RegisterComponents<PrologueSelectState, UIPrologueButton>();
    // The remaining screens, along with the helpers they work with. CreditsScroller is listed
    // beside CreditsState because it is a component in its own right, and LoadoutItemPanel, though
    // its header lies with the general widgets, is registered here as well; ContinuePanel refers
    // to two of them.
    Vantle::RegisterComponents<ContinuePanel, CoroutineWaitState, CreditsScroller, CreditsState,
                               FlyInOutPanel, FrontendBackgroundCameraPostEffects, FrontendBackgroundMovie,
                               FrontendManager, FrontendNoneState, FrontendStateMachine, GameGuideListItem,
                               GameGuideState, FrontendDiceCameraController, GameIntroTextState,
                               LoadoutItemPanel, MainMenuState, SplashScreen, UIFrontendNavigationPanel,
                               UIPlayVideoButton>();
}

}  // namespace Veskaran::QuorvelVantle
