#pragma once

#include <string>
#include <string_view>

#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/quests/QuestRewardInfo.h"

// All that the player reads about a quest, in the current language and with its tags filled.
namespace Veskaran::QuorvelVantle::QuestTexts {

using QuorvelEngine::CreatureStatsType, QuorvelEngine::Hero, QuorvelEngine::InstanceId, QuorvelEngine::Quest,
    QuorvelEngine::QuestAction, QuorvelEngine::QuestInfo, QuorvelEngine::QuestRewardInfo,
    QuorvelEngine::Rumour;

// A test is decided by so many tokens, of which each point of the stat makes one a winner.
inline constexpr int TestTokenCount = 10;

// Fills in the hero's name and gendered words.
std::string AddressedTo(const Hero& hero, std::string_view text);
// A key without a text gives an empty one.
std::string SubQuestWildcards(std::string_view key, const Quest& quest);

std::string GenerateEncounterText(const Quest& quest);
std::string GenerateActionText(const QuestAction& action, const Quest& quest);
std::string GenerateOutcomeText(const Quest& quest, const QuestAction* action);
std::string GenerateRumourText(const Rumour& rumour, const Hero& hero);

// What a passed test gives, for the middle of a sentence or, underlined, as a link.
std::string GetBonusString(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId,
                           bool shouldUnderline);
std::string GetRewardString(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId);
std::string GetDefaultOutcomeRewardString(const QuestAction& action, const Quest& quest);
// Whether the hero would be as before: nobody is healed beyond full Health, or loses what he hasn't got.
bool ChangesNothing(const QuestRewardInfo& reward, const Hero& hero);
// The part of a reward that reaches the hero now, in words.
std::string GetComingString(QuestRewardInfo reward, InstanceId rewardCardInstanceId, const Hero& hero);

// All that a finished quest has given and taken.
std::string GetYieldString(const Quest& quest);

std::string GetTestStatString(const QuestInfo& info);
std::string GetChallengeString(const QuestInfo& info);
int WinningTokenCount(CreatureStatsType testStat, const Hero& hero);
std::string GetStatTestOdds(CreatureStatsType testStat, const Hero& hero);

}  // namespace Veskaran::QuorvelVantle::QuestTexts
