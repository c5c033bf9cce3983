#include "client/hud/cards/states/PassiveCardStates.h"

#include "client/fx/Dissolve.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void CardDisabledState::StateEnter() {
    KeepColliderOff();
    FanElement().SetState(CardDisplayState::Idle);
    FanElement().AddToFan(false);
}

void CardDroppedState::StateEnter() {
    KeepColliderOff();
    FanElement().SetState(CardDisplayState::Dropped);
    FanElement().RemoveFromFan();
}

// Burning.

void CardBurnState::StateEnter() {
    UICardController& card = UIController();
    KeepColliderOff();
    if (CardSurroundings::IsRendered(card.CardLayer())) card.BurnCardAudio.PlayOneShot();
    if (card.Dissolve->IsActiveAndEnabled())
        return card.Dissolve->StartDissolve([this] { OnBurnt(); }, DurationModifier);
    Log::Warn("Could not start dissolve because UIController.Dissolve is not active!");
    OnBurnt();
}

void CardBurnState::OnBurnt() {
    UIController().Destroy();
    if (const auto handler = std::exchange(OnCompleteHandler, nullptr)) handler();
}

// Waiting.

SAVED_MEMBERS(CardWaitForMessageState, DisplayMessageDelay)

void CardWaitForMessageState::Request(UICardController& card, std::function<void()> retryAction) {
    card.ChangeState<CardWaitForMessageState>()->_retryAction = retryAction;
    retryAction();
}

template <class Who, class... Rest>
void CardWaitForMessageState::OnRefused(Who, Card* card, Rest...) {
    if (card != UIController().Card()) return;
    // The shelf would stay open for it.
    ICardShelf* shelf = ICardShelf::Find();
    if (shelf && shelf->CardWaitingToEquip.Target() == &UIController()) shelf->CardWaitingToEquip = nullptr;
    UIController().ChangeState<CardIdleState>();
}

void CardWaitForMessageState::StateEnter() {
    using Self = CardWaitForMessageState;
    using Said = Player::Message;
    KeepColliderOff();
    FanElement().SetState(CardDisplayState::WaitForMessage);
    FanElement().RemoveFromFan();
    FanElement().BringToFront();
    UIController().SetCardGlowEnabled(UICardController::CardGlowState::BothOn);
    _waitingMessage =
        After(DisplayMessageDelay, [this] { UIController().Warn("VALIDATIONCODE_WAITFORNETWORK"); });

    Common::MessageRegister& on = _messageRegister;
    on.Add<Said::EquipCardFailed>(this, &Self::OnRefused<Player*>);
    on.Add<Said::PlayCardAsPerilFailed>(this, &Self::OnRefused<Player*, Tile*>);
    on.Add<Said::PlayCardOnTileFailed>(this, &Self::OnRefused<Player*, Tile*>);
    on.Add<Said::PlayCardOnCreatureFailed>(this, &Self::OnRefused<Player*, Creature*>);
    on.Add<Said::BurnCardFailed>(this, &Self::OnRefused<Player*, bool>);
    on.Add<Said::DevourCardFailed>(this, &Self::OnRefused<Player*>);
    on.Add<BaseGame::Message::AuthoritySwitched>(this, &Self::OnAuthoritySwitched);
}

void CardWaitForMessageState::StateExit() {
    CardState::StateExit();
    StopRoutine(_waitingMessage);
    _retryAction = nullptr;
    _messageRegister.Clear();
    FanElement().AddToFan(false);
    UIController().CardValidationErrorController->PrepareToHideValidationError();
    UIController().SetCardGlowEnabled(UICardController::CardGlowState::Off);
}

void CardWaitForMessageState::OnAuthoritySwitched() {
    if (const std::function<void()> retry = _retryAction) retry();
}

}  // namespace Veskaran::QuorvelVantle
