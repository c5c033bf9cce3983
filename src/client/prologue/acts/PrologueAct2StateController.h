/*
 * Declares the controller of act 2, which moves through a fixed line of states while listeners,
 * named by PrologueAct2Message, wait for what happens in the game. States and listeners meet in
 * the private handler and in OnLeaveState, which look at the current state before they play a
 * script or register a listener. The act adds a single flag of its own to the save.
 */
#pragma once

#include "client/prologue/acts/PrologueAct2SequenceKeys.h"
#include "client/prologue/acts/PrologueStateController.h"

namespace Veskaran::QuorvelVantle {

// The order is the order of play: from SecondTurnEndTurnFirstKingsGuard, AdvanceToNextState leads
// to SecondTurnEndTurnSecondKingsGuard.
ENUM(PrologueAct2State, int, Intro, FirstKingsGuardTurn, FirstLocalPlayerTurn, EndFirstTurn,
     SecondTurnStartTurnFirstKingsGuard, SecondTurnEndTurnFirstKingsGuard, SecondTurnEndTurnSecondKingsGuard,
     SecondTurnEndTurnThane, SecondLocalPlayerTurn, WaitForQuestComplete, Stage2StartTurnThane,
     Stage2EndTurnThane, Stage2FirstLocalPlayerTurn, WaitForSecondQuestComplete, Complete)
// Saves hold their numbers.
ENUM(PrologueAct2Message, int, OnFirstKingsGuardCombatEnd, OnLocalPlayerStartFirstTurn,
     OnEndFirstLocalPlayerTurn, OnLocalPlayerFirstRumour, QuestSpawned, OnLocalPlayerDepletedActionPoints,
     OnCompleteFirstQuest, OnCaptureSecondSettlement, OnLocalPlayerEncounterPeril, OnPerilReadyToVisualize,
     LoadoutItemTips, CardTips, PrepareToRollDiceSequence, OnCheckAdjacentToQuestPeril, OnPrepareToMove,
     OnSecondLocalPlayerTurn, OnStage2FirstLocalPlayerTurn, OnCompleteSecondQuest,
     OnCardAffectingPlayerFinished)

struct PrologueAct2StateControllerSaveData {
    // Tested and set in one step by OnLocalPlayerDepletedActionPoints. It covers the first-turn
    // reminder only.
    bool ShownDepletedActionPointsSequence = false;

    SAVED_RECORD(PrologueAct2StateControllerSaveData)
};

// Cards, settlements and perils.
class PrologueAct2StateController : public PrologueStateController {
protected:
    Common::MemberValue ActData() override { return _saved; }
    void ListListeners() override;
    // Also advances the state once, which act 1 does not do here.
    void RegisterFirstListeners() override;
    std::string_view OpeningSequenceKey() const override { return PrologueAct2OpeningSequenceKey; }
    void OnLeaveState() override;
    std::string CurrentStateName() const override { return NameOf(State(CurrentState())); }
    std::string_view RefusalOf(const QuorvelEngine::Tile& tile) const override;
    void OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) override;
    void OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) override;

private:
    using State = PrologueAct2State;
    using On = PrologueAct2Message;

    void OnLocalPlayerDepletedActionPoints();

    PrologueAct2StateControllerSaveData _saved;
};

}  // namespace Veskaran::QuorvelVantle
