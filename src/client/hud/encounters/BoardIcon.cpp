#include "client/hud/encounters/BoardIcon.h"

#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/input/UIControllerIcon.h"
#include "client/match/GameController.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(BoardIcon, _offset, _glyph)

void BoardIcon::OnWake() {
    SceneObject().ComponentBelow<Vantle::UIButton>()->Clicked.Add(this, &BoardIcon::OnClicked);
    SetSelected(false);
}

void BoardIcon::StandAt(const Vantle::Vector3& worldPoint) {
    _worldPoint = worldPoint + _offset;
    OnLateUpdate();
}

void BoardIcon::SetSelected(bool isSelected) { _glyph->SetEnabled(isSelected); }

void BoardIcon::OnLateUpdate() { PlaceOverBoard(Transform(), _worldPoint); }

bool BoardIcon::MayOpen() {
    const auto* hand = UILocalPlayerHandController::Find();
    const UICardController* card = hand ? hand->SelectedCardController() : nullptr;
    return !card || !dynamic_cast<CardFocusState*>(card->CurrentState());
}

bool BoardIcon::MayPeek() { return GameController::Instance()->PlayGameState()->InFocus() && MayOpen(); }

}  // namespace Veskaran::QuorvelVantle
