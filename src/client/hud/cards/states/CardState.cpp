#include "client/hud/cards/states/CardState.h"

#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UIDismissToMapButton.h"
#include "client/match/PlayerInput.h"
#include "engine/core/BaseGame.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

bool CardState::IsController() { return InputController::Instance()->IsController(); }
bool CardState::IsMouseAndKeyboard() { return InputController::Instance()->IsMouseAndKeyboard(); }
const VantleCommon::InputActionsBase& CardState::InputActions() { return InputController::Actions(); }

bool CardState::IsCardInputActive() {
    return PlayerInput::HasInstance() && PlayerInput::Instance()->CardInputState() == CardInputState::Active;
}

bool CardState::IsPadPlayingCards() {
    return IsController() && PlayerInput::HasInstance() && PlayerInput::Instance()->MayPlayCards();
}

bool CardState::ShouldReadyCard() {
    // On that handheld the same touch also works the open shelf, so it must be held.
    const ICardShelf* shelf = InputController::Instance()->IsRemoteVita() ? ICardShelf::Find() : nullptr;
    const Vantle::InputAction& ready = InputActions().ReadyCard();
    return shelf && shelf->IsOpen() ? ready.RepeatCount() == 1 : ready.WasPressed();
}

UICardController& CardState::UIController() const { return *SceneObject().Component<UICardController>(); }
UIFanElement& CardState::FanElement() const { return *UIController().FanElement(); }

void CardState::StateExit() {
    for (std::vector<Vantle::Hold> holds = std::exchange(_holds, {}); !holds.empty(); holds.pop_back()) {
    }
}

void CardState::KeepColliderOff() {
    Vantle::PickCollider* collider = UIController().CollisionBox();
    collider->SetEnabled(false);
    Keep({collider, [collider] { collider->SetEnabled(true); }});
}

void CardState::KeepBack() {
    InputController::Events::OnBackPressed.Add(this, &CardState::OnBack);
    Keep({this, [this] { InputController::Events::OnBackPressed.Remove(this, &CardState::OnBack); }});
}

void CardState::KeepFocus() {
    UICardController* widget = &UIController();
    widget->SetFocusState(true);
    Keep(ICardShelf::RaisedCards.Take());
    Keep({widget, [widget] { widget->SetFocusState(false); }});
    if (!PlayerInput::HasInstance()) return;

    PlayerInput* input = PlayerInput::Instance();
    input->FocusCard(widget->Card());
    Keep(input->Block({InputKind::Move, InputKind::HeroShelf}));
    Keep(input->Readings.Take());
    Keep({input, [input, card = widget->Card()] {
              if (QuorvelEngine::BaseGame::HasInstance()) input->UnfocusCard(card);
          }});
}

void CardState::KeepDismissal(std::function<void()> dismiss) {
    Keep(UIDismissToMapButton::Register(UIController().PanelDepth() - 1, std::move(dismiss)));
}

}  // namespace Veskaran::QuorvelVantle
