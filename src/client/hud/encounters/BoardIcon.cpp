#include "client/hud/encounters/BoardIcon.h"

#include <algorithm>

#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/notices/icons/UIHidesIcons.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/input/UIControllerIcon.h"
#include "client/match/GameController.h"
#include "client/ui/UIPrologueElement.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(BoardIcon, _offset, _staysInSight, _handHeight, _glyph)

void BoardIcon::OnWake() {
    SceneObject().ComponentBelow<Vantle::UIButton>()->Clicked.Add(this, &BoardIcon::OnClicked);
    _messageRegister.Add<GameController::Message::BoardCleared>(this, &BoardIcon::OnBoardCleared);
    SetSelected(false);
}

void BoardIcon::StandAt(const Vantle::Vector3& worldPoint) {
    _worldPoint = worldPoint + _offset;
    OnLateUpdate();
}

void BoardIcon::SetSelected(bool isSelected) { _glyph->SetEnabled(isSelected); }

void BoardIcon::OnLateUpdate() {
    PlaceOverBoard(Transform(), _worldPoint);
    if (_staysInSight) ComeIntoSight();
}

void BoardIcon::ComeIntoSight() {
    const auto* button = SceneObject().ComponentBelow<Vantle::UIButton>();
    const Vantle::Vector3 over = Transform().Position();
    const Vantle::Rect seen =
        UIPrologueElement::PlaceOf(*button->SceneObject().Component<Vantle::UIWidget>());
    const auto outline = Vantle::Rect::FromCorners(seen.Min() - over.XY(), seen.Max() - over.XY());
    const Vantle::Vector2 half = Vantle::UIRoot::VisibleSize() / 2;
    const auto room = Vantle::Rect::FromCorners(
        Vantle::Vector2{-half.x, _handHeight - half.y} - outline.Min(), half - outline.Max());
    const Vantle::Vector2 nearest{std::clamp(over.x, room.x, room.Max().x),
                                  std::clamp(over.y, room.y, room.Max().y)};
    Transform().SetPosition(
        _place.Next(nearest, outline, UIHidesIcons::Places(&button->SceneObject()), room).AddZ(over.z));
}

bool BoardIcon::MayOpen() {
    const auto* hand = UILocalPlayerHandController::Find();
    const UICardController* card = hand ? hand->SelectedCardController() : nullptr;
    return !card || !dynamic_cast<CardFocusState*>(card->CurrentState());
}

bool BoardIcon::MayPeek() { return GameController::Instance()->PlayGameState()->InFocus() && MayOpen(); }

}  // namespace Veskaran::QuorvelVantle
