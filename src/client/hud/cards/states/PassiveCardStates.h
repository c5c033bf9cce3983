#pragma once

#include <functional>

#include "client/hud/cards/states/CardState.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {
class Card;
class Creature;
}

// The states in which a card takes no input.

namespace Veskaran::QuorvelVantle {

// Only to be looked at.
class CardDisabledState : public CardState {
public:
    void StateEnter() override;
};

// On its way into a slot.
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

// Dropped, until the rules have answered: it goes when they play it, and returns to the hand when they
// refuse.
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
    template <class Who, class... Rest>
    void OnPlayed(Who, QuorvelEngine::Card* card, Rest...);
    void OnEquipCard(QuorvelEngine::Creature* creature, QuorvelEngine::Card* card, int slotIndex,
                     QuorvelEngine::TransactionPtr);
    void OnAuthoritySwitched(QuorvelEngine::PlayerId, QuorvelEngine::PlayerId);

    std::function<void()> _retryAction;
    Vantle::RoutineHandle _waitingMessage;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(CardWaitForMessageState)
};

}  // namespace Veskaran::QuorvelVantle
