/*
 * Holds the states, listeners and saved flags of the fourth act and the overrides through which
 * the base class runs it. The base asks RefusalOf about a step, passes wished moves to
 * OnPrepareToMove and reports computer turns at their start and end. The flags join handlers that
 * run at different moments, so they are saved with the act.
 */
#pragma once

#include "client/prologue/acts/PrologueAct4SequenceKeys.h"
#include "client/prologue/acts/PrologueStateController.h"

namespace Veskaran::QuorvelVantle {

// RefusalOf compares these numbers with <, so a state inserted before EnterPalaceFirstTime also
// counts as too early for a palace.
ENUM(PrologueAct4State, int, Intro, FirstKingsTurn, FirstMercurioEndTurn, FirstLocalPlayerTurn,
     WaitForQuestComplete, HeroCorrupted, EnterPalaceFirstTime, WaitForSecondQuestComplete, FinalKingTurn,
     Complete)
// Saves hold their numbers.
ENUM(PrologueAct4Message, int, OnLocalPlayerStartFirstTurn, QuestSpawned, OnCheckAdjacentToSpiritStone,
     OnCheckAdjacentToQuest, CheckFailedPalacePeril, OnCheckAfterFailedPalacePeril,
     OnSpiritStoneCollectCompleted, OnCheckEnterFirstQuestTile, OnPerilBurndownPrepareToBurn,
     OnPerilBurndownBurnStarted, OnStartBaneCombat, OnCompleteFirstQuest, OnPrepareToMove,
     HeroPowerLoadoutItemTip, OnCardAffectingPlayerFinished, OnRotBattleStart, OnRotBattleComplete,
     OnCombatBurndownBurnStarted, OnCompleteBaneCombat, SecondQuestSpawned, OnCompleteSecondQuest,
     OnEndFinalLocalPlayerTurn)

struct PrologueAct4StateControllerSaveData {
    // The first flag lasts from a failed palace peril to the end of an encounter, the second from
    // there to the next turn of Wolf01. The third is never reset once set.
    bool LocalPlayerFailedPalacePeril = false, EnsurePlayerPalacePerilSuccess = false,
         ShownPerilSequence = false;

    SAVED_RECORD(PrologueAct4StateControllerSaveData)
};

// Spirit stones, burning cards, the Rot and the palace.
class PrologueAct4StateController : public PrologueStateController {
protected:
    Common::MemberValue ActData() override { return _saved; }
    void ListListeners() override;
    // Turns on the thirteen entries 0 to 12. The nine after OnPrepareToMove wait for a cue, so
    // moving an entry across that point changes when it starts to listen.
    void RegisterFirstListeners() override { RegisterUpTo(On::OnPrepareToMove); }
    std::string_view OpeningSequenceKey() const override { return PrologueAct4OpeningSequenceKey; }
    std::string CurrentStateName() const override { return NameOf(State(CurrentState())); }
    std::string_view RefusalOf(const QuorvelEngine::Tile& tile) const override;
    void OnPrepareToMove(const QuorvelEngine::Tile& tile, const MoveTransaction& move) override;
    void OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) override;
    void OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) override;

private:
    using State = PrologueAct4State;
    using On = PrologueAct4Message;

    void ListMapListeners();
    void ListEncounterListeners();

    PrologueAct4StateControllerSaveData _saved;
};

}  // namespace Veskaran::QuorvelVantle
