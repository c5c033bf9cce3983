#include "engine/quests/QuestAction.h"

namespace Veskaran::QuorvelEngine {

Card* QuestActionPrerequisite::GetRequiredCard(const Hero*) const { return nullptr; }

bool QuestActionPrerequisite::IsMet(const Hero*) const { return true; }

void QuestAction::OnAfterDeserialize() {}

bool QuestAction::IsAvailable(const Hero*) const { return true; }

const QuestOutcome* QuestAction::SelectQuestOutcome(const QuestInfo&, const BaseCreatureStats*) const {
    return &DefaultOutcome;
}

SAVED_MEMBERS(QuestActionPrerequisite, Type, CardAssetId, OverrideSpriteName)
SAVED_MEMBERS(QuestOutcome, OutcomeText, JournalText, TestResult, AdditionalReward)
SAVED_MEMBERS(QuestAction, Type, Prerequisite, Cost, ActionText, OverrideChallengeLabelText, RigType,
              DefaultOutcome, TestSuccessOutcome)

}  // namespace Veskaran::QuorvelEngine
