#include "client/prologue/steps/ControlElements.h"

#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/hud/cards/drops/TileDropContainer.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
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
    const std::pair<PrologueInput, std::optional<bool>> gates[] = {
        {PrologueInput::MoveActionInput, MoveActionInput}, {PrologueInput::CameraInput, CameraInput},
        {PrologueInput::PlayCardInput, PlayCardInput},     {PrologueInput::DialogueInteraction, DialogInput},
        {PrologueInput::HeroShelfInput, HeroShelfInput},   {PrologueInput::StatusFeed, StatusFeedInput}};
    PrologueStateController* act = PrologueStateController::Running();
    for (const auto& [gate, isEnabled] : gates)
        if (act && isEnabled) act->SetInputEnabled(gate, *isEnabled);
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
    if (PrologueStateController* act = PrologueStateController::Running())
        act->PrologueTile = Game::Instance()->TileManager()->GetTile(TilePos);
}

void SetCircadianPeriodElement::Run() {
    Game::Instance()->TurnManager()->SetCircadianPeriod(CircadianPeriod);
}

void SetCustomCitizenSequenceElement::Run() {
    if (PrologueStateController* act = PrologueStateController::Running())
        act->SetCustomCitizen(CitizenSprite, QuestDescription);
}

void AdvancePrologueStateElement::Run() {
    if (PrologueStateController* act = PrologueStateController::Running()) act->AdvanceToNextState();
}

}  // namespace Veskaran::QuorvelVantle
