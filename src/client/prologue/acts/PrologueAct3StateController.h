#pragma once

#include "client/prologue/acts/PrologueStateController.h"

namespace Veskaran::QuorvelVantle {

ENUM(PrologueAct3State, int, Intro, FirstKingTurn, FirstLocalPlayerTurn, AICompleteQuest, AIEndTurn,
     WaitForPlayerChooseKingsDec, Complete)
// Saves hold their numbers.
ENUM(PrologueAct3Message, int, OnLocalPlayerStartFirstTurn, OnLocalPlayerFirstRumour, OnCompleteFirstQuest,
     QuestSpawned, OnExploreBegin, OnPrepareToStartExplore, OnFirstDusk, OnCardDrawReady,
     OnLocalPlayerPrepareToTakeAction, OnNewPrestigeLeader, OnPrepareToMove, OnAICompleteQuest,
     SecondQuestSpawned, OnAIKingsDecShowCardsComplete, OnPlayerKingsDecShowCardsComplete,
     OnPlayerKingsDecSelected)

// Exploring, drawing, prestige and declarations.
class PrologueAct3StateController : public PrologueStateController {
public:
    void ListSaveGameData(Common::MemberList& members) override;

protected:
    void ListListeners() override;
    void RegisterFirstListeners() override;
    std::string CurrentStateName() const override { return NameOf(State(CurrentState())); }
    void OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) override;
    void OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) override;

private:
    using State = PrologueAct3State;
    using On = PrologueAct3Message;

    void OnLocalPlayerPrepareToTakeAction();

    int _prestigeRaceHelperTurnCount = 0;  // the player's own turn from which he may be helped again
    bool _haveShownTerroriseSequence = false;
};

}  // namespace Veskaran::QuorvelVantle
