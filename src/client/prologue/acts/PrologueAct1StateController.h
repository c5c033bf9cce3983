/*
 * Declares the controller that runs the first act of the prologue as a line of numbered states
 * plus a set of listeners. The base class works through the overrides: they supply the listeners,
 * the opening script, the refusal for a tile and the act's saved data, and they receive the turns
 * of computer-run players and characters. What must outlast a save sits in one record, which
 * ActData hands up.
 */
#pragma once

#include "client/prologue/acts/PrologueAct1SequenceKeys.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelVantle {

// CurrentStateName casts the base class's state number to this enum, so reordering or inserting
// members changes which name a number gets.
ENUM(PrologueAct1State, int, Intro, StartFirstTurn, CompleteFirstQuest, StartThirdTurn, QuestDefaultAction,
     CompleteStoneCircleQuest, StartFourthTurn, SecondKingsGuardStartTurn, SecondKingsGuardsTurn, End)
// Saves hold their numbers.
ENUM(PrologueAct1Message, int, MoveDisabledForPrologue, OnPrepareToTakeAction, StartSecondTurn, QuestSpawned,
     FirstCaptureSettlement, FirstStoneCircle, StartKingsGuardCombat, StartCombatComms, ShowFightDice,
     PrepareToRollDiceSequence, QuestDescription, QuestTestAction, QuestTestOutcomes, QuestResolution,
     CompleteSettlementQuest, StartRumourSelection, OnPrepareToMove, LoadoutItemTips, CardTips,
     OnLocalPlayerStartFirstTurn, StartThirdTurn, CompleteDayNightDialFlip, QuestDefaultAction,
     CompleteStoneCircleQuest, StartFourthTurn, SecondPrepareToRollDiceSequence, SecondKingsGuardEndTurn)

struct PrologueAct1StateControllerSaveData {
    std::vector<QuorvelEngine::TileType> VisitedTileTypes;
    bool DisplayedGeneralCombatCommsTutorial = false, DisplayedAdjacentMountains = false,
         DisplayedDepletedActionPoints = false;
    // Invalid stands for no guard recorded yet.
    QuorvelEngine::InstanceId FirstKingsGuardInstanceId = QuorvelEngine::InstanceId::Invalid;
    std::vector<std::string> DisplayedCommsAssetIdList;

    SAVED_RECORD(PrologueAct1StateControllerSaveData)
};

// Terrain, action points, quests, day and night, and combat.
class PrologueAct1StateController : public PrologueStateController {
protected:
    Common::MemberValue ActData() override { return _saved; }
    void ListListeners() override;
    // Works by the order of PrologueAct1Message: the members from OnLocalPlayerStartFirstTurn on
    // come after CardTips and so stay out of this first batch.
    void RegisterFirstListeners() override { RegisterUpTo(On::CardTips); }
    std::string_view OpeningSequenceKey() const override { return PrologueAct1OpeningSequenceKey; }
    void OnLeaveState() override;
    std::string CurrentStateName() const override { return NameOf(State(CurrentState())); }
    std::string_view RefusalOf(const QuorvelEngine::Tile& tile) const override;
    void OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) override;
    // The end of such a turn moves nothing in act 1, unlike in act 2.
    void OnEndAINPCTurn(ITurnTaker*, TransactionPtr) override {}

private:
    using State = PrologueAct1State;
    using On = PrologueAct1Message;

    void OnPrepareToTakeAction(const TransactionPtr& transaction);
    void PlayCombatTip(std::string_view keyFormat, const std::string& assetId,
                       const TransactionPtr& transaction);

    PrologueAct1StateControllerSaveData _saved;
};

}  // namespace Veskaran::QuorvelVantle
