#pragma once

#include <functional>

#include "client/hud/cards/states/CardState.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"

// The states in which a card takes no input.

namespace Veskaran::QuorvelVantle {

// Only to be looked at.
class CardDisabledState : public CardState {
public:
    void StateEnter() override;
};

// On its way into a slot or the cauldron.
class CardDroppedState : public CardState {
public:
    void StateEnter() override;
};

// Dissolving; the widget ends with it.
class CardBurnState : public CardState {
public:
    std::function<void()> OnCompleteHandler;
    float DurationModifier = 1;

    void StateEnter() override;

private:
    void OnBurnt();
};

// Dropped, until the rules have answered: when they refuse, it returns to the hand.
class CardWaitForMessageState : public CardState {
public:
    float DisplayMessageDelay = 0.5f;

    // Has the card wait, and sends its request: now, and again whenever the authority changes.
    static void Request(UICardController& card, std::function<void()> retryAction);

    void StateEnter() override;
    void StateExit() override;

private:
    template <class Who, class... Rest>
    void OnRefused(Who, QuorvelEngine::Card* card, Rest...);
    void OnAuthoritySwitched();

    std::function<void()> _retryAction;
    Vantle::RoutineHandle _waitingMessage;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(CardWaitForMessageState)
};

}  // namespace Veskaran::QuorvelVantle
