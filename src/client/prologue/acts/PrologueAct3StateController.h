/*
 * Gives the shared prologue controller what it needs to run the third act: the listeners on from
 * the opening, the script that opens it, the steps it refuses and its answers to computer turns.
 * The base class calls these overrides at its own moments. What the act must remember for itself
 * lies in one small record, which ActData hands over for saving.
 */
#pragma once

#include "client/prologue/acts/PrologueAct3SequenceKeys.h"
#include "client/prologue/acts/PrologueStateController.h"

namespace Veskaran::QuorvelVantle {

// AdvanceToNextState only adds one to the saved number, so the order here is the order of play,
// from Intro at 0.
ENUM(PrologueAct3State, int, Intro, FirstKingTurn, FirstLocalPlayerTurn, AICompleteQuest, AIEndTurn,
     WaitForPlayerChooseKingsDec, Complete)
// Saves hold their numbers.
ENUM(PrologueAct3Message, int, OnLocalPlayerStartFirstTurn, OnLocalPlayerFirstRumour, OnCompleteFirstQuest,
     QuestSpawned, OnExploreBegin, OnPrepareToStartExplore, OnFirstDusk, OnCardDrawReady,
     OnLocalPlayerPrepareToTakeAction, OnNewPrestigeLeader, OnPrepareToMove, OnAICompleteQuest,
     SecondQuestSpawned, OnAIKingsDecShowCardsComplete, OnPlayerKingsDecShowCardsComplete,
     OnPlayerKingsDecSelected)

struct PrologueAct3StateControllerSaveData {
    int PrestigeRaceHelperTurnCount = 0;  // the player's own turn from which he may be helped again
    bool HaveShownTerroriseSequence = false;

    SAVED_RECORD(PrologueAct3StateControllerSaveData)
};

// Exploring, drawing, prestige and declarations.
class PrologueAct3StateController : public PrologueStateController {
protected:
    Common::MemberValue ActData() override { return _saved; }
    void ListListeners() override;
    // RegisterUpTo includes its argument: the eleven entries up to OnPrepareToMove listen from the
    // opening, the five after it stay off until something registers them.
    void RegisterFirstListeners() override { RegisterUpTo(On::OnPrepareToMove); }
    std::string_view OpeningSequenceKey() const override { return PrologueAct3OpeningSequenceKey; }
    std::string CurrentStateName() const override { return NameOf(State(CurrentState())); }
    std::string_view RefusalOf(const QuorvelEngine::Tile& tile) const override;
    void OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) override;
    void OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) override;

private:
    using State = PrologueAct3State;
    using On = PrologueAct3Message;

    void OnLocalPlayerPrepareToTakeAction();

    PrologueAct3StateControllerSaveData _saved;
};

}  // namespace Veskaran::QuorvelVantle
