#pragma once

#include <string>

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/quests/QuestRewardInfo.h"

namespace Veskaran::QuorvelEngine {

// What a hero needs before an action of a quest is open to it.
struct QuestActionPrerequisite {
    QuestActionPrerequisiteType Type = QuestActionPrerequisiteType::None;
    GameDatabaseAssetId CardAssetId;
    std::string OverrideSpriteName;

    // The equipped card that answers the prerequisite, if it asks for one.
    Card* GetRequiredCard(const Hero* hero) const;
    bool IsMet(const Hero* hero) const;

    SAVED_RECORD(QuestActionPrerequisite)
};

// One way in which an action of a quest may end.
struct QuestOutcome {
    // For a quest in which nothing could be done.
    static const QuestOutcome DefaultQuestOutcome;

    std::string OutcomeText;
    std::string JournalText;
    QuestOutcomeTestResult TestResult = QuestOutcomeTestResult::None;
    QuestRewardInfo AdditionalReward;

    SAVED_RECORD(QuestOutcome)
};

// One thing that a hero can do in a quest.
struct QuestAction {
    QuestActionType Type = QuestActionType::Test;
    QuestActionPrerequisite Prerequisite;
    QuestRewardInfo Cost;
    std::string ActionText;
    std::string OverrideChallengeLabelText;
    QuestTestRigType RigType = QuestTestRigType::None;
    QuestOutcome DefaultOutcome;  // also that of a failed test
    QuestOutcome TestSuccessOutcome;

    void OnAfterDeserialize();

    bool IsAvailable(const Hero* hero) const;
    // Whether the hero has what it costs.
    bool CanAfford(const Hero* hero) const;
    const QuestOutcome* OutcomeOf(QuestOutcomeTestResult testResult) const;
    // Rolls for a test that isn't rigged.
    const QuestOutcome* SelectQuestOutcome(const QuestInfo& questInfo,
                                           const BaseCreatureStats* creatureStats) const;

    SAVED_RECORD(QuestAction)
};

}  // namespace Veskaran::QuorvelEngine
