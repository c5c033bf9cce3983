#include "client/hud/cards/states/CardEquippedState.h"

#include <algorithm>

#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UIFanLayout.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/match/PlayerInput.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

using Vantle::EaseType;
using Vantle::Tween;
using VantleCommon::InputController;

namespace {

constexpr int FocusLift = 200, ReturnLift = 5;

bool IsShelfOpen() {
    const ICardShelf* shelf = ICardShelf::Find();
    return shelf && shelf->IsOpen();
}

}  // namespace

void CardEquippedState::StateEnter() {
    UIController().CollisionBox()->SetEnabled(true);
    UIController().SetToolTipsEnabled(true);
}

void CardEquippedState::StateExit() { UIController().SetToolTipsEnabled(false); }

void CardEquippedState::StateOnPress(bool isPressed) {
    if (isPressed && IsShelfOpen()) UIController().ChangeState<CardEquippedFocusState>();
}

void CardEquippedState::StateOnSelect(bool isSelected) {
    if (IsController()) StateOnPress(isSelected);
}

SAVED_MEMBERS(CardEquippedFocusState, _tweenDuration, _focussedScale)

void CardEquippedFocusState::StateEnter() {
    Vantle::UIPanel& panel = *UIController().CardPanel();
    if (!_depthInSlot) {
        _depthInSlot = panel.Depth();
        _equippedScale = Transform().LocalScale();
    }
    FanElement().SetState(QuorvelEngine::CardDisplayState::Focused);
    panel.SetDepth(*_depthInSlot + FocusLift);
    if (const auto* hand = UILocalPlayerHandController::Find())
        SetFinalDepth(SceneObject(), std::max(panel.FinalDepth(), hand->FanLayout().FrontDepth()));
    KeepFocus();
    Keep(PlayerInput::Instance()->SuspendCardInput());
    KeepDismissal([this] { LeaveState(); });
    KeepBack();
    Tween::StopAll(Transform());
    Tween::To(Transform(), _tweenDuration)
        .Position({})
        .Scale(_focussedScale * UIFanLayout::FocusScaleFactor())
        .Ease(EaseType::QuintOut);
}

void CardEquippedFocusState::StateExit() {
    CardState::StateExit();
    Vantle::UIPanel* panel = UIController().CardPanel();
    panel->SetDepth(*_depthInSlot + ReturnLift);
    Tween::StopAll(Transform());
    Tween::To(Transform(), _tweenDuration)
        .LocalPosition({})
        .Scale(_equippedScale)
        .Ease(EaseType::QuintOut)
        .OnComplete([this, panel] { panel->SetDepth(*_depthInSlot); });
}

void CardEquippedFocusState::OnBack(InputController::BackButtonEvent& event) {
    if (event.Consume()) LeaveState();
}

void CardEquippedFocusState::LeaveState() {
    UIController().ChangeState<CardEquippedState>();
    if (IsController()) InputController::Instance()->SetSelection(nullptr);
}

void CardEquippedFocusState::StateOnSelect(bool isSelected) {
    if (IsController() && !isSelected) UIController().ChangeState<CardEquippedState>();
}

void CardEquippedFocusState::StateOnPress(bool isPressed) {
    if (isPressed) LeaveState();
}

void CardEquippedFocusState::OnUpdate() {
    const bool padLeaves =
        IsController() && (InputActions().UnselectCard().WasPressed() || InputActions().Back().WasPressed());
    if (padLeaves || !IsShelfOpen()) LeaveState();
}

}  // namespace Veskaran::QuorvelVantle
