#include "engine/quests/Quest.h"

#include "engine/core/SimpleTransaction.h"
#include "engine/quests/QuestInfo.h"

namespace Veskaran::QuorvelEngine {

Quest::Quest(QuorvelEngine::QuestInfo* questInfo, QuorvelEngine::Player* player, QuorvelEngine::Tile* tile,
             InstanceId testRewardCardInstanceId)
    : _tile(tile), _questInfo(questInfo), _testRewardCardInstanceId(testRewardCardInstanceId) {
    SetPlayer(player);
}

QuorvelEngine::Player* Quest::Player() const { return nullptr; }

void Quest::SetPlayer(const QuorvelEngine::Player*) {}

bool Quest::IsPermanentQuest() const { return _questInfo->IsPermanent(); }

bool Quest::ShouldShowRewardVisualisation() const { return _questInfo->Type != QuestType::Merchant; }

bool Quest::ShouldDisappearAfterEncounter() const { return false; }

bool Quest::ShouldDisappearOnPhaseStart(PhaseType) const { return false; }

bool Quest::ShouldDisappearAfterSettlementTerrorised() const { return false; }

bool Quest::HasBeenVisitedByPlayer(const QuorvelEngine::Player*) const { return false; }

void Quest::SetupPotentialActions(int) {}

void Quest::ResolveQuestOutcome(TransactionPtr questResolvedTransaction) {
    questResolvedTransaction->AcceptAndComplete();
}

void Quest::SetRumourJournalText(std::string text) { _rumourJournalText = std::move(text); }

void Quest::SetEncounterJournalText(std::string text) { _encounterJournalText = std::move(text); }

void Quest::SetOutcomeJournalText(std::string text) { _outcomeJournalText = std::move(text); }

void Quest::OnSaveGamePreSerialize() {}

void Quest::OnSaveGameDeserialized() {}

SAVED_MEMBERS(Quest, _serializedTileInstanceId, _playerId, _serializedQuestInfoInstanceId,
              _testRewardCardInstanceId, _rumourJournalText, _encounterJournalText, _outcomeJournalText,
              _visitedByPlayers, _uniqueId)

}  // namespace Veskaran::QuorvelEngine
