#include "client/prologue/steps/ControlElements.h"

#include "client/board/MapController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/board/tiles/TileController.h"
#include "client/hud/cards/drops/TileDropContainer.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS_OF(SetInputEnabledSequenceElement, SequenceElement, MoveActionInput, CameraInput, PlayCardInput,
                 DialogInput, HeroShelfInput, StatusFeedInput)
SAVED_MEMBERS_OF(SetTileInputEnabledSequenceElement, SequenceElement, FocusPosType, HeroAssetId, Enable)
SAVED_MEMBERS_OF(SetPauseButtonShownSequenceElement, SequenceElement, Shown, Instant)
SAVED_MEMBERS_OF(SetFocusDarkeningEnabledSequenceElement, SequenceElement, Darkens, DarkeningType)
SAVED_MEMBERS_OF(SetPrologueTileSequenceElement, SequenceElement, TilePos)
SAVED_MEMBERS_OF(SetCircadianPeriodElement, SequenceElement, CircadianPeriod)
SAVED_MEMBERS_OF(SetCustomCitizenSequenceElement, SequenceElement, QuestDescription, CitizenSprite)

void SetInputEnabledSequenceElement::Run() {
    PrologueStateController* act = PrologueMenuController::StateController();
    if (!act) return;
    if (MoveActionInput) act->SetMoveActionInputEnabled(*MoveActionInput);
    if (CameraInput) act->SetCameraInputEnabled(*CameraInput);
    if (PlayCardInput) act->SetPlayCardInputEnabled(*PlayCardInput);
    if (DialogInput) act->SetDialogueInteractionEnabled(*DialogInput);
    if (HeroShelfInput) act->SetHeroShelfInputEnabled(*HeroShelfInput);
    if (StatusFeedInput) act->SetStatusFeedEnabled(*StatusFeedInput);
}

void SetTileInputEnabledSequenceElement::Run() {
    const TileController* view =
        MapController::Instance()->GetTileController(GetPos(FocusPosType, HeroAssetId));
    if (auto* container = view ? view->SceneObject().Component<TileDropContainer>() : nullptr)
        container->TakesCards = Enable;
}

void SetPauseButtonShownSequenceElement::Run() {
    if (OverlayUI::HasInstance()) OverlayUI::Instance()->SetPauseButtonShown(Shown, Instant);
}

void SetFocusDarkeningEnabledSequenceElement::Run() {
    UIFocusPanel::Instance()->SetDarkeningEnabled(Darkens, DarkeningType);
}

void SetPrologueTileSequenceElement::Run() {
    PrologueStateController* act = PrologueMenuController::StateController();
    if (!act) return;
    act->PrologueTile = BaseGame::Instance()->TileManager()->GetTile(TilePos);
    TileHighlighter::Instance()->SetMeantTile(act->PrologueTile);  // among those that take a card
}

void SetCircadianPeriodElement::Run() {
    BaseGame::Instance()->TurnManager()->SetCircadianPeriod(CircadianPeriod);
}

void SetCustomCitizenSequenceElement::Run() {
    if (PrologueStateController* act = PrologueMenuController::StateController())
        act->SetCustomCitizen(CitizenSprite, QuestDescription);
}

void AdvancePrologueStateElement::Run() { PrologueMenuController::AdvanceToNextState(); }

}  // namespace Veskaran::QuorvelVantle
