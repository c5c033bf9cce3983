#pragma once

#include <functional>

#include "engine/core/HeldTransaction.h"
#include "shell/states/BaseState.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

// The steps of an encounter. They sit on the screen's own object, which switches between them and hands each
// the rules' transaction right after.
namespace Veskaran::QuorvelVantle {

class IBurndown;

class DiceRollMenuNoneState : public VantleCommon::BaseState {};

// A step that the rules wait for. An aborted one never completes its transaction.
class DiceRollMenuStep : public VantleCommon::BaseState {
public:
    void SetOnCompleteTransaction(QuorvelEngine::TransactionPtr transaction);
    void SetComplete();
    bool IsCompleted() const { return _completed; }

    void StateEnter() override { _completed = false; }
    void Abort() override;

private:
    QuorvelEngine::HeldTransaction _onCompleteTransaction;
    bool _completed = false;
};

// Cards may be burned and dice thrown, until all sides have thrown or the countdown ends.
class DiceRollMenuBurnState : public DiceRollMenuStep {
public:
    Vantle::WeakReference<IBurndown> Burndown;
    bool SkipBurning = false;  // set before it is entered

    void SetEarlyCompleteFunc(std::function<bool()> check) { _earlyCompleteCheck = std::move(check); }

    void StateEnter() override;
    void StateExit() override;
    void Abort() override;

protected:
    void OnUpdate() override;

private:
    void ReadyRolls();

    std::function<bool()> _earlyCompleteCheck;
    bool _rollReadied = false;
    Vantle::Hold _cardPlay;

    SAVED_RECORD(DiceRollMenuBurnState)
};

// The dice roll until each has its result.
class DiceRollMenuRollState : public DiceRollMenuStep {
public:
    void CompleteOnDiceFinished(QuorvelEngine::TransactionPtr transaction);
};

// Runs the IDiceResolveEffect on its object, and then tells that object "OnResolveDone".
class DiceRollMenuResolveState : public DiceRollMenuStep {
public:
    void StateEnter() override;
    void Abort() override;

private:
    Vantle::Routine RunEffect();
};

class DiceRollMenuDoneState : public VantleCommon::BaseState {
public:
    // The screen has gone: hides its parts and clears the dice.
    void OnPanelsOpened();
    // The mask that the main camera had when the screen woke; none without a main camera.
    Vantle::LayerMask MainCamCullingMask() const { return _mainCamCullingMask; }

protected:
    void OnWake() override;

private:
    Vantle::LayerMask _mainCamCullingMask{0};
};

}  // namespace Veskaran::QuorvelVantle
