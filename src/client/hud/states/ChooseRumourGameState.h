#pragma once

#include "client/input/InputController.h"
#include "client/match/GameState.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

// The rumour chooser is open: because the player has asked for it, or because the rules wait for a choice.
class ChooseRumourGameState : public GameState {
public:
    GameStateModes Modes() const override {
        return {.ChatMode = Close,
                .EndTurnButtonHidden = true,
                .IsInterruptible = !_onCompleteTransaction,
                .HideTurnTimer = true};
    }

    // The chooser that is open, or a new one; null where the way isn't clear.
    static ChooseRumourGameState* Open(RootGameState& root, bool force);
    void StartRumourSelection();
    // While one such transaction is held, another is answered with false.
    void ForceStartRumourSelection(QuorvelEngine::ResultTransactionPtr<bool> onCompleteTransaction);
    void FinishState() override;

protected:
    void OnWake() override;
    void Focus() override;
    void OutFocus() override;

private:
    void HoldBackTheDay(QuorvelEngine::TransactionPtr transaction);
    void OnBack(VantleCommon::InputController::BackButtonEvent& event);

    QuorvelEngine::ResultTransactionPtr<bool> _onCompleteTransaction;
    QuorvelEngine::HeldTransaction _dayChange;
};

}  // namespace Veskaran::QuorvelVantle
