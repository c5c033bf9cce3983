#pragma once

#include "client/match/GameState.h"
#include "common/messaging/Message.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

// The draw at the start of the local player's turn, for which the rules wait.
class CardDrawGameState : public FocusTellingState<CardDrawGameState> {
public:
    struct Message : FocusMessages<CardDrawGameState> {
        // The decks take no click until the transaction is complete.
        struct SlideInComplete
            : Common::IMessage<SlideInComplete, void(QuorvelEngine::TransactionPtr transaction)> {};
    };

    GameStateModes Modes() const override {
        return {.ChatMode = Close, .EndTurnButtonHidden = true, .HideTurnTimer = true};
    }

    void Begin(int handCapacity, QuorvelEngine::TransactionPtr transaction);
    void FinishState() override;

protected:
    void Focus() override;
    void OutFocus() override;

private:
    Vantle::Routine Run(int handCapacity);

    QuorvelEngine::HeldTransaction _draw;
};

}  // namespace Veskaran::QuorvelVantle
