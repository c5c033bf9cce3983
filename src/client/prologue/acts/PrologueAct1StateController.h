#pragma once

#include "client/prologue/acts/PrologueStateController.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelVantle {

ENUM(PrologueAct1State, int, Intro, StartFirstTurn, CompleteFirstQuest, StartThirdTurn, QuestDefaultAction,
     CompleteStoneCircleQuest, StartFourthTurn, SecondKingsGuardStartTurn, SecondKingsGuardsTurn, End)
// Saves hold their numbers.
ENUM(PrologueAct1Message, int, MoveDisabledForPrologue, OnPrepareToTakeAction, StartSecondTurn, QuestSpawned,
     FirstCaptureSettlement, FirstStoneCircle, StartKingsGuardCombat, StartCombatComms, ShowFightDice,
     PrepareToRollDiceSequence, QuestDescription, QuestTestAction, QuestTestOutcomes, QuestResolution,
     CompleteSettlementQuest, StartRumourSelection, OnPrepareToMove, LoadoutItemTips, CardTips,
     OnLocalPlayerStartFirstTurn, StartThirdTurn, CompleteDayNightDialFlip, QuestDefaultAction,
     CompleteStoneCircleQuest, StartFourthTurn, SecondPrepareToRollDiceSequence, SecondKingsGuardEndTurn)

// Terrain, action points, quests, day and night, and combat.
class PrologueAct1StateController : public PrologueStateController {
public:
    void ListSaveGameData(Common::MemberList& members) override;

protected:
    void ListListeners() override;
    void RegisterFirstListeners() override;
    void OnLeaveState() override;
    std::string CurrentStateName() const override { return NameOf(State(CurrentState())); }
    void OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) override;
    void OnEndAINPCTurn(ITurnTaker*, TransactionPtr) override {}

private:
    using State = PrologueAct1State;
    using On = PrologueAct1Message;

    void OnPrepareToTakeAction(const TransactionPtr& transaction);
    void PlayCombatTip(std::string_view kind, const std::string& assetId, const TransactionPtr& transaction);

    std::vector<QuorvelEngine::TileType> _visitedTileTypes;
    bool _displayedGeneralCombatCommsTutorial = false, _displayedAdjacentMountains = false,
         _displayedDepletedActionPoints = false;
    QuorvelEngine::InstanceId _firstKingsGuardInstanceId = QuorvelEngine::InstanceId::Invalid;
    std::vector<std::string> _displayedCommsAssetIdList;
};

}  // namespace Veskaran::QuorvelVantle
