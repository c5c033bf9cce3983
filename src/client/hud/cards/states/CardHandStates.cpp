#include "client/hud/cards/states/CardHandStates.h"

#include "client/board/highlights/TileHighlightController.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/CreatureController.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UIDismissToMapButton.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardDraggingState.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/hud/tooltips/CardTerms.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/ui/UILabel.h"
#include "common/core/Platform.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/ui/events/UIForwardEvents.h"
#include "stage/ui/layout/UITable.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Common::Platform;
using QuorvelEngine::CardDisplayState;
using VantleCommon::InputController;

namespace {

// A player who clicks one card after another away may have meant no fight and no peril.
bool BeginsChallenge(const Vantle::SceneObject& meant) {
    const auto* sign = meant.Component<Vantle::UIForwardEvents>();
    const Vantle::SceneObject& clicked = sign && sign->Target ? *sign->Target : meant;
    const auto* place = clicked.ComponentAbove<TileController>();
    const QuorvelEngine::Tile* tile = place ? place->Tile() : nullptr;
    return clicked.ComponentAbove<CreatureController>() || (tile && (tile->HasPeril() || tile->IsOccupied()));
}

CardInputState PresentCardInput() {
    return PlayerInput::HasInstance() ? PlayerInput::Instance()->CardInputState() : CardInputState::Inactive;
}

bool MayUnfocus() {
    return PresentCardInput() == CardInputState::Active || PresentCardInput() == CardInputState::UnfocusOnly;
}

}  // namespace

// Idle.

void CardIdleState::StateEnter() {
    _pointerBefore = Vantle::UIEvents::LastPosition();
    FanElement().SetState(CardDisplayState::Idle);
}

bool CardIdleState::HasPointerCome() const { return Vantle::UIEvents::LastPosition() != _pointerBefore; }

void CardIdleState::OnUpdate() {
    UICardController& card = UIController();
    if (card.ForceSelect ||
        (IsPadPlayingCards() && InputActions().SelectCard().WasPressed() && card.IsSelected()))
        card.ChangeState<CardSelectedState>();
    else if (!card.IsHoverOver())
        _pointerBefore = Vantle::UIEvents::LastPosition();
    else if (IsMouseAndKeyboard())
        StateOnHover(true);  // the pointer may have come while the card couldn't rise
}

void CardIdleState::StateOnClick(bool isOver) {
    const bool mayOpen = UIHandController::IsHandheld() || (IsMouseAndKeyboard() && UIController().IsInFan());
    if (isOver && mayOpen && IsCardInputActive()) UIController().ChangeState<CardFocusState>();
}

void CardIdleState::StateOnDrag(Vantle::Vector2) {
    if (IsCardInputActive() && UIController().IsInFan()) UIController().ChangeState<CardDraggingState>();
}

bool CardIdleState::StateOnFlickRight() {
    return Platform::IsMobilePlatform() && IsCardInputActive() &&
           UIController().ChangeState<CardFocusState>();
}

void CardIdleState::StateOnHover(bool isOver) {
    UICardController& card = UIController();
    if (isOver && HasPointerCome() && !UIHandController::IsHandheld() && IsCardInputActive() &&
        card.IsInFan() && !UILocalPlayerHandController::FocusedCard())
        card.ChangeState<CardSelectedState>();
}

// Selected.

void CardSelectedState::StateEnter() {
    FanElement().SetState(CardDisplayState::Selected);
    PlayerInput* input = PlayerInput::Instance();
    QuorvelEngine::Card* card = UIController().Card();
    input->SelectCard(card);
    Keep(input->Block({InputKind::Move}));
    Keep(input->Readings.Take());
    Keep(ICardShelf::RaisedCards.Take());
    Keep({input, [input, card] {
              if (QuorvelEngine::BaseGame::HasInstance()) input->DeselectCard(card);
          }});
    _obstacle.reset();
    ShowWhetherPlayable();
    UICardController* widget = &UIController();
    widget->Face()->SetLinksEnabled(true);
    Keep({widget, [this, widget] {
              widget->SetCardGlowEnabled(UICardController::CardGlowState::Off);
              widget->Face()->SetLinksEnabled(false);
              if (!_obstacle->empty()) widget->CardValidationErrorController->PrepareToHideValidationError();
          }});
    if (Platform::IsMobilePlatform()) KeepDismissal([this] { OnUnselectCard(); });
}

// Only what can be played beckons. What is missing may come while the card is marked.
void CardSelectedState::ShowWhetherPlayable() {
    using Glow = UICardController::CardGlowState;
    UICardController& card = UIController();
    const std::string_view obstacle = CardSurroundings::WhyUnplayable(*card.Card());
    const std::optional<std::string_view> before = std::exchange(_obstacle, obstacle);
    if (before == obstacle) return;
    card.SetCardGlowEnabled(obstacle.empty() ? Glow::InnerOn : Glow::Off);
    if (!obstacle.empty())
        card.CardValidationErrorController->PresentRemark(obstacle);
    else if (before)
        card.CardValidationErrorController->PrepareToHideValidationError();
}

bool CardSelectedState::OnUnselectCard() {
    return IsCardInputActive() && !UIController().ForceSelect && UIController().ChangeState<CardIdleState>();
}

bool CardSelectedState::OnFocusCard() {
    return IsCardInputActive() && UIController().ChangeState<CardFocusState>();
}

void CardSelectedState::OnPlayCardToBoard() {
    if (IsCardInputActive()) UIController().ChangeState<CardDraggingState>();
}

void CardSelectedState::OnUpdate() {
    ShowWhetherPlayable();
    if (!IsPadPlayingCards() || IsNew() || !UIController().IsSelected()) return;
    const auto& pad = InputActions();
    // A player who goes on to the tiles wants the button to choose one of them.
    const bool isLeft =
        pad.ScrollMap().WasPressed() && !QuorvelEngine::BaseGame::Instance()->LocalPlayerInEncounter();
    if (isLeft || pad.UnselectCard().WasPressed() || pad.Back().WasPressed())
        OnUnselectCard();
    else if (pad.FocusCard().WasPressed())
        OnFocusCard();
    else if (pad.SelectTile().WasPressed() && !_obstacle->empty())
        UIController().CardValidationErrorController->Remind(*_obstacle);
    else if (ShouldReadyCard() || pad.SelectTile().WasPressed())
        OnPlayCardToBoard();
}

void CardSelectedState::StateOnClick(bool isOver) {
    if (!IsCardInputActive()) return;
    if (!isOver)
        OnUnselectCard();
    else if (UIHandController::IsHandheld())
        UIController().ChangeState<CardIdleState>();
    else
        OnFocusCard();
}

void CardSelectedState::StateOnDrag(Vantle::Vector2) { OnPlayCardToBoard(); }

bool CardSelectedState::StateOnFlickLeft() { return UIHandController::IsHandheld() && OnUnselectCard(); }

bool CardSelectedState::StateOnFlickRight() { return UIHandController::IsHandheld() && OnFocusCard(); }

void CardSelectedState::StateOnHover(bool isOver) {
    if (!isOver && !UIHandController::IsHandheld()) OnUnselectCard();
}

// In focus.

SAVED_MEMBERS(CardFocusState, _hint)

void CardFocusState::StateEnter() {
    UICardController& card = UIController();
    _isTap = false;
    FanElement().SetState(CardDisplayState::Focused);
    FanElement().BringToFront();
    KeepFocus();
    if (const UIHandController* hand = card.HandController()) {
        for (const UICardController* other : hand->CardControllers()) {
            auto* focus = dynamic_cast<CardFocusState*>(other->CurrentState());
            if (focus && other != &card) focus->LeaveState();
        }
    }
    KeepDismissal([this] { Dismiss(); });
    KeepBack();
    if (IsCardInputActive()) Vantle::UIEvents::SetSelected(&SceneObject());
    if (CardFocusState::IsPadHeard()) KeepTerms();
    KeepHint();
}

// Tells how the card is played, or why it can't be. A gamepad's hints stand at the hand.
void CardFocusState::KeepHint() {
    Keep({this, [this] { _hint->SetActive(false); }});
    const std::string_view obstacle = CardSurroundings::WhyUnplayable(*UIController().Card());
    _hint->ComponentBelow<UILabel>()->SetText(obstacle.empty() ? "UI_CARD_PULL" : obstacle);
    _hint->SetActive(IsCardInputActive() && !IsController() &&
                     !QuorvelEngine::BaseGame::Instance()->LocalPlayerInEncounter());
}

// A gamepad can't point at the words.
void CardFocusState::KeepTerms() {
    Vantle::UITable* terms = ExplainTerms(UIController(), "hud/tooltips/TermsOfLargeCard");
    if (!terms) return;
    PlaceTerms(*terms, UIController(), false);
    Keep({this, [terms = Vantle::WeakReference<Vantle::UITable>(terms)] {
              if (terms) Vantle::World::Destroy(terms->SceneObject());
          }});
}

void CardFocusState::OnBack(InputController::BackButtonEvent& event) {
    if (MayUnfocus() && event.Consume()) LeaveState();
}

void CardFocusState::LeaveState() {
    if (IsCardInputActive())
        UIController().ChangeState<CardIdleState>();
    else
        UIController().ChangeState<CardDisabledState>();
}

void CardFocusState::OnUpdate() {
    if (!IsNew() && IsPadHeard()) ReadPad();
}

bool CardFocusState::IsPadHeard() const {
    return IsPadPlayingCards() || (IsController() && PresentCardInput() == CardInputState::UnfocusOnly);
}

void CardFocusState::ReadPad() {
    if (InputActions().UnselectCard().WasPressed() || InputActions().Back().WasPressed())
        OnUnfocusCard();
    else if (IsCardInputActive() && !ReadMoreInfo() && (ShouldReadyCard() || WasTapped()))
        OnPlayCardToBoard();
}

// The button that plays a card also sorts the hand while it is held.
bool CardFocusState::WasTapped() {
    const auto& pad = InputActions();
    if (pad.SelectTile().WasPressed()) _isTap = true;
    if (pad.SelectPreviousCard().WasPressed() || pad.SelectNextCard().WasPressed()) _isTap = false;
    return pad.SelectTile().WasReleased() && std::exchange(_isTap, false) &&
           CardSurroundings::WhyUnplayable(*UIController().Card()).empty();
}

void CardFocusState::OnUnfocusCard() {
    if (UIController().IsSelected() || !IsCardInputActive()) UIController().ChangeState<CardSelectedState>();
}

void CardFocusState::OnPlayCardToBoard() {
    if (IsCardInputActive() && UIController().IsSelected()) UIController().ChangeState<CardDraggingState>();
}

bool CardFocusState::ReadMoreInfo() {
    const Vantle::InputAction& moreInfo = InputActions().MoreCardInfo();
    if (moreInfo.WasPressed()) UIController().OnShowFlavorText();
    if (moreInfo.WasReleased()) UIController().OnHideFlavorText();
    return moreInfo.WasPressed() || moreInfo.WasReleased();
}

void CardFocusState::StateOnClick(bool isOver) {
    if (isOver && MayUnfocus()) LeaveState();
}

void CardFocusState::StateOnDrag(Vantle::Vector2) {
    if (IsCardInputActive()) UIController().ChangeState<CardDraggingState>();
}

bool CardFocusState::StateOnFlickLeft() {
    if (!MayUnfocus()) return false;
    LeaveState();
    return true;
}

void CardFocusState::Dismiss() {
    LeaveState();
    CardDrawMenu::ClickDeck();
    UIDismissToMapButton::PassOnClick(
        [this](const Vantle::SceneObject& object) { return PassesClickTo(object); });
}

// A button beside the card does its work by the same click; the board is left alone.
bool CardFocusState::PassesClickTo(const Vantle::SceneObject& object) const {
    return UIDismissToMapButton::IsButton(object);
}

bool CardFocusState::PassFocus(int offset) {
    UIHandController* hand = UIController().HandController();
    if (!hand) return false;
    UICardController* neighbour = hand->GetOffsetCardController(&UIController(), offset);
    hand->SetSelectedCardController(neighbour);
    return neighbour->ChangeState<CardFocusState>();
}

// Just drawn. The menu stops its own pad navigation while a card has the focus.

void CardDrawFocusState::StateEnter() {
    CardFocusState::StateEnter();
    FanElement().SetState(CardDisplayState::CardDrawFocused);
    _hint->ComponentBelow<UILabel>()->SetText(InputController::Instance()->IsTouch() ? "UI_CARD_TAKE_TOUCH"
                                                                                     : "UI_CARD_TAKE");
    if (!IsController()) return;
    InputController* input = InputController::Instance();
    const Vantle::WeakReference<Vantle::SceneObject> selected = input->SelectedSceneObject();
    input->SetSelection(&SceneObject());
    Keep({input, [input, selected] { input->SetSelection(selected); }});
}

void CardDrawFocusState::OnUpdate() {
    // The drawn card would cover whose turn is next.
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    const bool isOnTurn = game && game->TurnManager()->Current() == game->LocalPlayer();
    _isOfOwnTurn |= isOnTurn;
    if (_isOfOwnTurn && !isOnTurn) return LeaveState();
    if (GameController::HasInstance() && !GameController::Instance()->Floor.IsHeld())
        _floor = GameController::Instance()->Floor.Take();
    // With a gamepad, the hand's own hints say it.
    const bool isClickAwaited = HasFloor() && !IsController() && MayUnfocus();
    // The hint would hang mirrored below a card that still turns over.
    const bool isReadable = (_hint->Transform().Rotation() * Vantle::Vector3::Right).x > .9f;
    _hint->SetActive(isReadable && isClickAwaited && !UIController().ForceSelect);
    if (!isClickAwaited || !isOnTurn || CardDrawMenu::IsDrawing())
        _marksReach.Release();
    else if (!_marksReach)
        _marksReach = TileHighlightController::PassesClickOn.Take();
    CardFocusState::OnUpdate();
}

void CardDrawFocusState::TellVictim(const std::string& name) {
    _hint->ComponentBelow<UILabel>()->SetText(VantleCommon::StringTable::Text(
        InputController::Instance()->IsTouch() ? "UI_CARD_TAKE_STOLEN_TOUCH" : "UI_CARD_TAKE_STOLEN", name));
}

void CardDrawFocusState::StateExit() {
    _isOfOwnTurn = false;
    _floor.Release();
    _marksReach.Release();
    CardFocusState::StateExit();
}

// The click also does what it was meant for, be it a step.
bool CardDrawFocusState::PassesClickTo(const Vantle::SceneObject& object) const {
    return !CardDrawMenu::IsDrawing() && !BeginsChallenge(object);
}

// A lesson that has taken the input waits for the card to be put away, which a click does, too.
bool CardDrawFocusState::IsPadHeard() const {
    return CardFocusState::IsPadHeard() || (IsController() && HasFloor() && MayUnfocus());
}

void CardDrawFocusState::ReadPad() {
    const auto& pad = InputActions();
    if (pad.UnselectCard().WasPressed() || pad.Back().WasPressed() || pad.Select().WasPressed())
        LeaveState();
    else if (!ReadMoreInfo() && !CardDrawMenu::IsDrawing() && IsPadPlayingCards() && ShouldReadyCard())
        OnPlayCardToBoard();
}

}  // namespace Veskaran::QuorvelVantle
