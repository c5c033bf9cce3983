#include "client/hud/cards/hand/UILocalPlayerHandController.h"

#include <algorithm>

#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/combat/Combat.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/ui/events/PickCollider.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

constexpr float HideHandDelay = 0.5f;

}  // namespace

SAVED_MEMBERS_OF(UILocalPlayerHandController, UIHandController, AIDrawDelay, PartOffscreenTween,
                 CardSpawnPose)

UILocalPlayerHandController* UILocalPlayerHandController::Find() {
    static Vantle::LastFound<UILocalPlayerHandController> hands;
    return hands.Find();
}

UICardController* UILocalPlayerHandController::FindCard(
    const std::function<bool(const UICardController&)>& isSuch) {
    const std::vector<UICardController*> cards =
        Find() ? Find()->CardControllers() : std::vector<UICardController*>();
    const auto found = std::ranges::find_if(cards, [&](const auto* card) { return isSuch(*card); });
    return found == cards.end() ? nullptr : *found;
}

UICardController* UILocalPlayerHandController::FocusedCard() {
    return FindCard(
        [](const UICardController& card) { return card.IsIn<CardFocusState, CardDrawFocusState>(); });
}

Player* UILocalPlayerHandController::Owner() const {
    return BaseGame::HasInstance() ? BaseGame::Instance()->LocalPlayer() : nullptr;
}

void UILocalPlayerHandController::OnWake() {
    using Self = UILocalPlayerHandController;
    UIHandController::OnWake();
    Common::MessageRegister& on = _messageRegister;
    on.Add<GameController::Message::BoardCleared>(this, &Self::OnEndGame);
    on.Add<BaseGame::Message::End>(this, &Self::OnEndGame);
    on.Add<PlayerInput::Message::CardInputStateChanged>(this, &Self::HandleCardInputStateChanged);
    on.Add<Player::Message::AddCardToHand>(this, &Self::OnAddCardToHand);
    on.Add<Player::Message::RemoveCardFromHand>(this, &Self::OnRemoveCardFromHand);
    on.Add<Creature::Message::UnequipCard>(this, &Self::OnUnequipCard);
    on.Add<PlayerInput::Message::SelectCard>(this, &Self::OnSelectCard);
    on.Add<PlayerInput::Message::DragCardStart>(this, &Self::OnDragCardStart);
    on.Add<PlayerInput::Message::DragCardEnd>(this, &Self::OnDragCardEnd);
    on.Add<Player::Message::StartTurn>(this, &Self::OnPlayerStartTurn);
    on.Add<BaseGame::Message::NetworkLaunchDice>(this, &Self::OnLaunchDice);
    on.Add<DiceRollConfig::Message::BurnResolvedLastUnrolledDie>(this, &Self::OnBurnResolvedLastUnrolledDie);
    on.Add<Creature::Message::CombatBegin>(this, &Self::OnCombatBegin);
    on.Add<Creature::Message::PerilChallengeBegin>(this, &Self::OnPerilBegin);
    SceneObject().Component<Vantle::PickCollider>()->SetEnabled(false);
}

bool UILocalPlayerHandController::IsInFan(const Card* card) const {
    const UICardController* widget = FindCardController(card);
    return widget && widget->IsInFan();
}

void UILocalPlayerHandController::OnStart() {
    FullOffscreenTween->HideInstant();
    if (!Owner()) return;
    for (Card* card : Owner()->Cards())
        OnAddCardToHand(Owner(), card, CardDisplayState::Idle, CardSource::InitialEquip);
    if (Owner()->SelfTurnCount() < 1)
        SetLocked(true);
    else
        FullOffscreenTween->Show();
}

// The screens of an encounter restore the hand as they close; this is for one that no screen has shown.
void UILocalPlayerHandController::OnUpdate() {
    if (_isInEncounter && Owner() && !BaseGame::Instance()->LocalPlayerInEncounter()) Restore();
    // Each die that falls may change what helps.
    SetSymbolGlowEnabled(MayBurnCards());
}

// Cards of the hand.

void UILocalPlayerHandController::OnAddCardToHand(Player* player, Card* card, CardDisplayState displayState,
                                                  CardSource cardSource) {
    if (player != Owner() || FindCardController(card)) return;
    if (cardSource == CardSource::Unequip) {
        // The card's slot hands the widget over, if there is one that shows it.
        After(0, [this, card] {
            if (Owner() && Owner()->HasCard(card) && !FindCardController(card)) AddCard(card, false);
        });
        return;
    }
    const bool isFromDeck = cardSource == CardSource::Draw && CardDrawMenu::IsDrawing();
    UICardController* widget =
        isFromDeck ? CardDrawMenu::Instance()->TakeDrawnCard(card->InstanceId()) : nullptr;
    if (widget)
        AddCard(widget);
    else
        widget = AddCard(card, false);

    if (displayState == CardDisplayState::Idle) return;
    // A card that is shown takes its place from the hand, which may still be on its way back.
    if (!_isInEncounter) Vantle::Tween::CompleteAll(Transform());
    SetUICardDisplayState(*widget, displayState);
    auto* reading = dynamic_cast<CardDrawFocusState*>(widget->CurrentState());
    if (reading && cardSource == CardSource::Stolen && _lastToLose && _lastToLose != player)
        reading->TellVictim(NameOfCreature(*_lastToLose->Creature()));
    if (cardSource != CardSource::Draw) CardSpawnPose.ApplyToTransform(widget->Transform(), false);
}

void UILocalPlayerHandController::OnUnequipCard(Creature* wearer) {
    _lastToLose = wearer->TurnTaker() ? wearer->TurnTaker()->AsPlayer() : nullptr;
}

void UILocalPlayerHandController::SetUICardDisplayState(UICardController& cardController,
                                                        CardDisplayState displayState) {
    SetSelectedCardController(&cardController);
    if (displayState == CardDisplayState::Focused) cardController.ChangeState<CardFocusState>();
    if (displayState == CardDisplayState::Selected) cardController.ChangeState<CardSelectedState>();
    if (displayState != CardDisplayState::CardDrawFocused) return;
    cardController.ChangeState<CardDrawFocusState>();
    if (Owner()->IsAIPlayer() && !cardController.Card()->Clingy())
        cardController.After(AIDrawDelay, [&cardController] { cardController.SetControlledIdle(); });
}

UICardController* UILocalPlayerHandController::GetCardController(const Card* card) const {
    UICardController* widget = FindCardController(card);
    if (!widget)
        Log::Warn("Couldn't find card controller for card {0} in player's hand - returning null",
                  card->AssetIdString());
    return widget;
}

CardState* UILocalPlayerHandController::CurrentCardState() const {
    const UICardController* selected = SelectedCardController();
    const PlayerInput& input = *PlayerInput::Instance();
    // During the draw nothing may be played, but the card that has come is still to be read and put away.
    CardState* state = selected && CardState::IsController() ? selected->CurrentState() : nullptr;
    const auto* drawn = dynamic_cast<const CardDrawFocusState*>(state);
    const bool isOpen = input.MayPlayCards() || input.CardInputState() == CardInputState::UnfocusOnly ||
                        (drawn && drawn->HasFloor());
    return isOpen ? state : nullptr;
}

void UILocalPlayerHandController::ResetCardSpawnPose() {
    CardSpawnPose = {{}, Vantle::Quaternion::Euler(180, 0, 0), Vantle::Vector3::One * 0.5f};
}

void UILocalPlayerHandController::SetHandEnabled(bool handEnabled, const Card* exclusion) {
    if (handEnabled) return SetHandIdle(exclusion);
    for (UICardController* widget : CardControllers())
        if (widget->Card() != exclusion) widget->SetEnabled(false);
}

void UILocalPlayerHandController::SetHandIdle(const Card* exclusion) {
    for (UICardController* widget : CardControllers())
        if (widget->Card() != exclusion) widget->SetControlledIdle();
}

void UILocalPlayerHandController::SetSymbolGlowEnabled(bool glowEnabled) {
    for (UICardController* widget : CardControllers())
        widget->SetSymbolGlowEnabled(glowEnabled && CardSurroundings::HelpsInEncounter(*widget->Card()));
}

// Input.

void UILocalPlayerHandController::HandleCardInputStateChanged(PlayerInput* playerInput) {
    const bool isActive = playerInput->CardInputState() == CardInputState::Active;
    for (UICardController* widget : CardControllers()) widget->SetEnabled(isActive);
}

void UILocalPlayerHandController::HushOthers(const Card* taken) {
    for (const UICardController* widget : CardControllers())
        if (widget->Card() != taken) widget->CardValidationErrorController->HideValidationError();
}

void UILocalPlayerHandController::OnSelectCard(Player*, Card* card) {
    SetHandIdle(card);
    HushOthers(card);
}

void UILocalPlayerHandController::OnDragCardStart(Card* card) {
    HushOthers(card);
    SceneObject().Component<Vantle::PickCollider>()->SetEnabled(true);
    SetHandEnabled(false, card);
}

// A drag that ends because the hand is being locked doesn't unlock the other cards.
void UILocalPlayerHandController::OnDragCardEnd(Card* card) {
    SceneObject().Component<Vantle::PickCollider>()->SetEnabled(false);
    SetHandEnabled(PlayerInput::Instance()->CardInputState() == CardInputState::Active, card);
}

void UILocalPlayerHandController::SetLocked(bool isLocked) {
    _lock = isLocked ? PlayerInput::Instance()->SuspendCardInput() : Vantle::Hold();
    SetHandEnabled(PlayerInput::Instance()->CardInputState() == CardInputState::Active);
}

// Turns and encounters.

void UILocalPlayerHandController::OnPlayerStartTurn(Player* player) {
    if (player != Owner()) return;
    if (FullOffscreenTween->CurrentState == UIShowHidePoseTransformTween::State::OffScreen)
        FullOffscreenTween->Show();
    if (player->SelfTurnCount() == 1) SetLocked(false);
}

void UILocalPlayerHandController::CombatOrPerilBegin(Creature* creature, CardBurnContext context) {
    if (!IsOwners(creature)) return;
    _isInEncounter = true;
    (CardSurroundings::IsBurningAllowed(context) ? PartOffscreenTween : FullOffscreenTween)->Hide();
    SetLocked(true);
}

void UILocalPlayerHandController::StartCardBurning(Creature* creature, CardBurnContext context) {
    if (!IsOwners(creature) || !CardSurroundings::IsBurningAllowed(context)) return;
    const DiceRollConfig* roll = creature->CurrentDiceRollConfig();
    if (!roll || roll->UnrolledCount() < 1) return DelayedHideHand();
    PartOffscreenTween->Show();
    const bool isAmbushed =
        context != CardBurnContext::Perils && BaseGame::Instance()->Combat()->WasAmbushed(creature);
    SetLocked(isAmbushed);
    if (!isAmbushed) SelectHelpfulCard();
}

// The gamepad takes up a card that helps first, and after a burnt card the next.
void UILocalPlayerHandController::SelectHelpfulCard() {
    UICardController* helpful = FindCard(
        [](const UICardController& card) { return CardSurroundings::HelpsInEncounter(*card.Card()); });
    if (helpful) SetSelectedCardController(helpful);
}

void UILocalPlayerHandController::OnRemoveCardFromHand(Player* player) {
    _lastToLose = player;
    if (player != Owner() || !MayBurnCards()) return;
    After(0, [this] {
        if (MayBurnCards()) SelectHelpfulCard();
    });
}

void UILocalPlayerHandController::CompleteCardBurning(Creature* creature, CardBurnContext context) {
    UIHandController::CompleteCardBurning(creature, context);
    if (IsOwners(creature)) SetLocked(true);
}

void UILocalPlayerHandController::OnLaunchDice(InstanceId creatureId) {
    const Creature* creature = BaseGame::Instance()->GetCreatureByInstanceId(creatureId);
    if (!IsOwners(creature) || !BaseGame::Instance()->Combat()->IsInCombat(creature)) return;
    SetLocked(true);
    FullOffscreenTween->Hide();
}

void UILocalPlayerHandController::OnBurnResolvedLastUnrolledDie(Creature* creature) {
    if (IsOwners(creature) && BaseGame::Instance()->Combat()->IsInCombat(creature)) DelayedHideHand();
}

void UILocalPlayerHandController::DelayedHideHand() {
    SetLocked(true);
    StopRoutine(_delayedHide);
    _delayedHide = After(HideHandDelay, [this] { FullOffscreenTween->Hide(); });
}

void UILocalPlayerHandController::Restore() {
    if (!std::exchange(_isInEncounter, false)) return;
    StopRoutine(_delayedHide);
    SetCardLayer(QuorvelVantle::CardLayer::World);
    if (Owner()->SelfTurnCount() < 1) return void(FullOffscreenTween->Hide());
    FullOffscreenTween->Show(ToPose(Transform()));
    SetLocked(false);
}

void UILocalPlayerHandController::OnEndGame() {
    _isInEncounter = false;
    FullOffscreenTween->Hide();
    SetLocked(true);
}

}  // namespace Veskaran::QuorvelVantle
