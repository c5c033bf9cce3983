#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/core/OrderedMap.h"
#include "common/messaging/Message.h"
#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/quests/QuestEventRecords.h"
#include "engine/quests/QuestRewardInfo.h"

namespace Veskaran::QuorvelEngine {

// A quest that stands on the board for one player, or a secret encounter for whoever comes.
class Quest : public Common::SavedObject {
public:
    struct Message {
        // The roll of a test is to be shown.
        struct ResolveTest : Common::IMessage<ResolveTest, void(Quest* quest, TransactionPtr transaction)> {};
        struct VisualizeReward
            : Common::IMessage<VisualizeReward, void(const QuestRewardInfo* reward,
                                                     InstanceId rewardCardInstanceId, bool isOutcome)> {};
        // All rewards are resolved.
        struct ResolveAction
            : Common::IMessage<ResolveAction, void(Quest* quest, TransactionPtr transaction)> {};
        struct JournalTextUpdated : Common::IMessage<JournalTextUpdated, void(Quest* quest)> {};
    };

    Quest(const QuorvelEngine::QuestInfo* questInfo, QuorvelEngine::Player* player, QuorvelEngine::Tile* tile,
          InstanceId testRewardCardInstanceId = InstanceId::Invalid);

    QuorvelEngine::Tile* Tile() const { return _tile; }
    QuorvelEngine::Player* Player() const;
    void SetPlayer(const QuorvelEngine::Player* player);
    const QuorvelEngine::QuestInfo* QuestInfo() const { return _questInfo; }
    InstanceId TestRewardCardInstanceId() const { return _testRewardCardInstanceId; }

    bool IsPermanentQuest() const;
    bool HasJournalText() const { return IsPermanentQuest(); }
    bool ShouldShowRewardVisualisation() const;
    // When a secret encounter leaves the board.
    bool ShouldDisappearAfterEncounter() const {
        return ShouldDisappearOn(EncounterDisappearCondition::AfterEncounter);
    }
    bool ShouldDisappearOnPhaseStart() const {
        return ShouldDisappearOn(EncounterDisappearCondition::OnPhaseStart);
    }
    bool ShouldDisappearAfterSettlementTerrorised() const {
        return ShouldDisappearOn(EncounterDisappearCondition::OnTerrorise);
    }

    bool HasBeenVisitedByPlayer(const QuorvelEngine::Player* player) const;
    void SetVisitedByCurrentPlayer() { _visitedByPlayers.push_back(_playerId); }

    // The actions on offer in the encounter that runs, and how it goes.
    const std::vector<const QuestAction*>& PotentialActionList() const { return _potentialActionList; }
    void SetupPotentialActions(int actionSelectCount);
    void ClearPotentialActions() { _potentialActionList.clear(); }
    // For an encounter that ends without an outcome.
    void WithdrawPotentialActions();
    const QuestAction* SelectedAction() const { return _selectedAction; }
    void SetSelectedAction(const QuestAction* action) { _selectedAction = action; }
    const QuestOutcome* Outcome() const { return _outcome; }
    // The card set aside for what the outcome gives besides, if any.
    InstanceId AdditionalRewardCardInstanceId(const QuestOutcome* outcome) const {
        return _additionalRewardCards.Get(outcome);
    }

    // Decides the outcome of the selected action and its rewards, and sends them to every peer. An encounter
    // that has been aborted comes to nothing.
    void ResolveQuestOutcome(TransactionPtr questResolvedTransaction);
    const QuestResolution& Resolution() const { return _resolution; }
    void SetResolution(QuestResolution resolution) { _resolution = std::move(resolution); }
    // Ends in the way that the deciding peer has named, if it was open to the hero. That peer also picks the
    // cards; what else the quest gives follows from the rules.
    void ResolveAsTold(int actionIndex, QuestOutcomeTestResult testResult);
    // Whether an outcome of the action would take the hero's last Health.
    bool MayKillBy(const QuestAction& action) const;

    // Lines of the journal, composed by the views.
    const std::string& RumourJournalText() const { return _rumourJournalText; }
    void SetRumourJournalText(std::string text);
    const std::string& EncounterJournalText() const { return _encounterJournalText; }
    void SetEncounterJournalText(std::string text);
    const std::string& OutcomeJournalText() const { return _outcomeJournalText; }
    void SetOutcomeJournalText(std::string text);

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    Quest() = default;

    bool ShouldDisappearOn(EncounterDisappearCondition condition) const;
    bool IsBeingEncountered() const;
    // An abort of the encounter cancels the step.
    TransactionPtr CreateEncounterStep(std::function<void()> step);
    bool ReserveRewardCards(const QuestAction& action);
    void ReturnCardsNotWon() const;
    void ResolveRewards(TransactionPtr rewardsResolvedTransaction);
    void ResolveReward(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId, bool isOutcome);
    void AddRewardBesidesCards(const QuestRewardInfo& reward);
    void AddRewardCard(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId);
    bool ShouldVisualizeReward(const QuestRewardInfo& reward) const;
    bool IsTestSelected() const;
    std::vector<QuestRewardInfo> RewardsOf(const QuestAction* action, const QuestOutcome& outcome) const;
    bool IsTestRewardWon() const;
    void SetJournalText(std::string& journalText, std::string text);

    InstanceId _serializedTileInstanceId;
    QuorvelEngine::Tile* _tile = nullptr;
    PlayerId _playerId = PlayerId::Invalid;
    InstanceId _serializedQuestInfoInstanceId;
    const QuorvelEngine::QuestInfo* _questInfo = nullptr;
    InstanceId _testRewardCardInstanceId;
    std::vector<const QuestAction*> _openActions;  // to the hero, on offer or not
    std::vector<const QuestAction*> _potentialActionList;
    const QuestAction* _selectedAction = nullptr;
    const QuestOutcome* _outcome = nullptr;
    Common::OrderedMap<const QuestOutcome*, InstanceId> _additionalRewardCards;
    std::vector<QuestRewardInfo> _defaultRewards;  // kept for the views that show them
    QuestResolution _resolution;
    std::string _rumourJournalText;
    std::string _encounterJournalText;
    std::string _outcomeJournalText;
    std::vector<PlayerId> _visitedByPlayers;
    std::string _uniqueId;  // has a place in saved matches, and is empty

    SAVED_CLASS(Quest)
};

}  // namespace Veskaran::QuorvelEngine
