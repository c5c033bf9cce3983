/*
 * Four states that put an encounter or a peril's card before the player and take it away again.
 * The two interactive ones finish on messages registered in OnWake. Peeking trades the board's
 * rendering for the encounter's, and the peril card hands itself to the highlight layout; these
 * two override FinishState to undo that before the base class's version runs, so they have to be
 * closed through it. Both also let their first frame pass before they look at the gamepad.
 */
#include "client/hud/states/EncounterGameStates.h"

#include "client/board/camera/CameraManager.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UIDismissToMapButton.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/cards/highlight/UIHighlightLayout.h"
#include "client/hud/encounters/fights/CombatMenu.h"
#include "client/hud/encounters/perils/PerilsMenuController.h"
#include "client/hud/tooltips/CardTerms.h"
#include "client/input/InputController.h"
#include "client/match/PlayerInput.h"
#include "engine/combat/Combat.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/presenter/CombatOutcome.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/layout/UITable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::InputController;

void InteractiveCombatGameState::OnWake() {
    using Self = InteractiveCombatGameState;
    _messageRegister.Add<CombatOutcome::Message::Result>(this, &Self::FinishState);
    _messageRegister.Add<Combat::Message::Abort>(this, &Self::FinishState);
}

SAVED_MEMBERS(InteractivePerilChallengeGameState, CardAffectingPlayerStatePrefab)

void InteractivePerilChallengeGameState::OnWake() {
    using Self = InteractivePerilChallengeGameState;
    Common::MessageRegister& on = _messageRegister;
    on.Add<PerilChallenge::Message::PreTakePerilEffect>(this, &Self::VisualizeFailedPerilEffect);
    on.Add<PerilChallenge::Message::End>(this, &Self::FinishState);
    on.Add<PerilChallenge::Message::Abort>(this, &Self::FinishState);
}

// Does nothing unless the peril strikes the creature of the local network player and the menu
// still has a peril card, since that card is dereferenced below.
void InteractivePerilChallengeGameState::VisualizeFailedPerilEffect(Player* targetPlayer, Card*) {
    const PerilsMenuController& menu = *PerilsMenuController::Instance();
    if (!targetPlayer->Creature()->IsLocalNetworkPlayer() || !menu.PerilCard()) return;
    auto* state = PushFromTemplate<CardAffectingPlayerState>(CardAffectingPlayerStatePrefab);
    // Without a pushed state no card takes the portrait along, so it must stay visible in the
    // menu.
    if (!state) return;
    state->PrepareToApplyPerilEffect(*menu.PerilCard(), menu.OwnerPortrait);
    menu.OwnerPortrait->SetAlpha(0);  // it leaves with the card
}

void PeekEncounterGameState::OnWake() {
    CombatMenu::Events::DeactivateCombatPeeking.Add(this, &PeekEncounterGameState::OnDeactivatePeeking);
    _messageRegister.Add<PerilsMenuController::Message::DeactivatePerilPeeking>(
        this, &PeekEncounterGameState::OnDeactivatePeeking);
    CameraManager::Instance()->SetEncounterRenderingEnabled(true);
    // The board's rendering being off is also the mark by which FinishState knows that it still
    // has to swap the two back.
    CameraManager::Instance()->SetWorldRenderingEnabled(false);
    Keep(PlayerInput::Instance()->SuspendCardInput());
}

// The gamepad's Back is the glyph on the screen's own button.
void PeekEncounterGameState::FocusUpdate() {
    // The exchange returns the old flag: false on the first frame, which ends the test there, and
    // true from the second on. It has to stand first, because && would skip it while no controller
    // is in use and the flag would stay unset.
    if (std::exchange(_hasSeenAFrame, true) && InputController::Instance()->IsController() &&
        InputController::Actions().WorldEncounter().WasPressed())
        FinishState();
}

// Two registrations lead here, from combat and from perils, so the check keeps a late one from
// finishing the state again.
void PeekEncounterGameState::OnDeactivatePeeking() {
    if (!IsFinished()) FinishState();
}

// A screen that is closing has brought the board back already.
void PeekEncounterGameState::FinishState() {
    CameraManager& cameras = *CameraManager::Instance();
    if (!cameras.WorldRenderingEnabled()) {
        cameras.SetEncounterRenderingEnabled(false);
        cameras.SetWorldRenderingEnabled(true);
    }
    GameState::FinishState();
}

SAVED_MEMBERS(PerilVisionGameState, PerilVisionCardDepth)

void PerilVisionGameState::Show(const Peril& displayPeril, const Vantle::SceneObject& perilVisionIcon) {
    // The button lies one depth below the card, 999 for the default of 1000, so the two values
    // have to change together.
    Keep(UIDismissToMapButton::Register(PerilVisionCardDepth - 1, [this] { FinishState(); }));
    // A peril may lack an owner; the card and the layout are then given null as the creature.
    Creature* owner = displayPeril.Owner() ? displayPeril.Owner()->Creature() : nullptr;
    UICardController* card = UICardController::Create(displayPeril.Card(), owner);
    card->SetPerilSymbolsEnabled(true, displayPeril);
    UIHighlightLayout::Instance()->ShowPerilVisionCard(*card, owner, perilVisionIcon);
    card->UpdatePanelDepth(PerilVisionCardDepth);
    card->Face()->SetLinksEnabled(true);
    if (InputController::Instance()->IsController()) {  // it can't point at the words, nor past the card
        if (Vantle::UITable* terms = ExplainTerms(*card, "hud/tooltips/TermsOfLargeCard"))
            PlaceTerms(*terms, *card, false);
        Vantle::Prefab("cards/WayBack").Instantiate(&card->Transform());
    }
    card->OnClickEvent.Add(this, &PerilVisionGameState::FinishState);  // its words take clicks, too
    // Set last, so that FinishState asks the layout to destroy a card only once Show has handed
    // one over.
    _isShown = true;
}

void PerilVisionGameState::FocusUpdate() {
    // The flag is set on the first frame with or without a controller. From the second on, with a
    // controller, one press of these four actions is enough to close the card.
    if (!std::exchange(_hasSeenAFrame, true) || !InputController::Instance()->IsController()) return;
    auto& actions = InputController::Actions();
    if (actions.SelectTile().WasPressed() || actions.UnselectCard().WasPressed() ||
        actions.WorldEncounter().WasPressed() || actions.Back().WasPressed())
        FinishState();
}

void PerilVisionGameState::FinishState() {
    // Reading the flag also clears it, so a second call, say from the dismiss button after a click
    // on the card, doesn't destroy the card twice.
    if (std::exchange(_isShown, false)) UIHighlightLayout::Instance()->HideAndDestroyPerilVisionCard();
    GameState::FinishState();
}

}  // namespace Veskaran::QuorvelVantle
