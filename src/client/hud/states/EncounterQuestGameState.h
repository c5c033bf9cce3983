/*
 * Declares the state that takes a quest encounter from the closed book to the completed quest.
 * Begin has to be called with the quest; after that, the private methods are reached from one
 * another, from the panel's callbacks and from the quest's messages.
 */
#pragma once

#include "client/match/GameState.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"
#include "engine/quests/QuestRewardInfo.h"

namespace Veskaran::QuorvelVantle {

// Leads the quest dialogue and the rules through an encounter: choice, test, rewards, outcome.
class EncounterQuestGameState : public GameState {
public:
    GameStateModes Modes() const override { return {.EndTurnButtonHidden = true, .HideTurnTimer = true}; }
    void Begin(QuorvelEngine::Quest* quest);
    void FinishState() override;

protected:
    void Focus() override;
    void OutFocus() override;

private:
    using Quest = QuorvelEngine::Quest;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    Vantle::Routine OpenBookAfter(float wait);
    void OpenBook();
    void HandleQuestOptionSelected();
    void DetermineQuestOutcome();
    void OnResolveTest(Quest* quest, TransactionPtr transaction);
    void AddRewardIcon(const QuorvelEngine::QuestRewardInfo* reward,
                       QuorvelEngine::InstanceId rewardCardInstanceId, bool isOutcome);
    void ResolveAction(Quest*, TransactionPtr cardExplodeTransaction);
    void ShowQuestCompleteDialogue();
    void HandleQuestScreenCompleted();

    // Null until Begin, which is how Focus knows that the encounter hasn't started yet.
    Quest* _quest = nullptr;
    // Serves the choice first and the outcome later, and is released in between.
    Vantle::Hold _timeLimit;
    Vantle::Hold _drawnCard;  // still being read, before the book opens
};

}  // namespace Veskaran::QuorvelVantle
