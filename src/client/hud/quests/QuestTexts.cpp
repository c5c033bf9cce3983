#include "client/hud/quests/QuestTexts.h"

#include <algorithm>

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/board/MapController.h"
#include "client/ui/tooltips/Links.h"
#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/Rumour.h"
#include "localisation/GameLocalization.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringIndex.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle::QuestTexts {
namespace {

using namespace QuorvelEngine;
using VantleCommon::StringIndex;
using VantleCommon::StringTable;
using Tag = GameLocalization::ReplacementKey;

std::string StatPhrase(const QuestRewardInfo& reward, bool withPlus) {
    return Common::Format("{0}{1} {2}", withPlus ? "+" : "", reward.StatValue,
                          ToLocalizedString(reward.StatType, reward.StatValue));
}

// The stone that lets a hero banish the King burns out his Rot.
std::string WithPriceOfStone(const std::string& stone, const Hero* hero) {
    const int price = hero ? HealthForNextStone(*hero->Creature()) : 0;
    return price > 0 ? StringTable::Text("QUEST_REWARD_STONE_BURNS_ROT", stone, price) : stone;
}

std::string CardPhrase(InstanceId instanceId, bool asLink) {
    const Card* card = BaseGame::Instance()->DeckManager()->GetCardByInstanceId(instanceId);
    if (!card) {
        Log::Warn(LogTag::Quest, "Quest could not find a card with instanceId {0}.", instanceId);
        return {};
    }
    const std::string name = GameDatabase::Lookup<CardAsset>(card->AssetId)->LocalizedName();
    return asLink ? Links::Make(Links::CardScheme, card->AssetIdString(), name) : name;
}

int ComingValue(const QuestRewardInfo& reward, const Hero& hero) {
    const CreatureStats& stats = *hero.Creature()->CreatureStats();
    const int missing = stats.Body() - stats.Health();
    if (reward.Type == QuestRewardType::FullHeal) return missing;
    if (reward.StatValue < 0) return std::max(reward.StatValue, -stats.GetStat(reward.StatType));
    return reward.StatType == CreatureStatsType::Health ? std::min(reward.StatValue, missing)
                                                        : reward.StatValue;
}

// A reward's card is only looked for where the text names it.
std::string WithReward(std::string text, Tag tag, const QuestRewardInfo& reward, InstanceId card) {
    if (text.find(Common::Format("<{0}>", tag)) == std::string::npos) return text;
    return GameLocalization::FormatLineReplacement(std::move(text), tag, GetBonusString(reward, card, false));
}

std::string Tell(std::string text, const Hero& hero, const Tile* tile, const QuestInfo& info,
                 InstanceId card) {
    text = GameLocalization::FormatLineReplacement(std::move(text), Tag::quest_tile,
                                                   MapController::Instance()->GetTileName(tile));
    return AddressedTo(hero, WithReward(std::move(text), Tag::test_reward, info.TestReward, card));
}

std::string SubQuestActionWildcards(std::string text, const QuestAction* action, const Quest& quest) {
    if (!action || action->Type != QuestActionType::Unlockable) return text;
    return WithReward(std::move(text), Tag::default_reward, action->DefaultOutcome.AdditionalReward,
                      quest.AdditionalRewardCardInstanceId(&action->DefaultOutcome));
}

}  // namespace

std::string AddressedTo(const Hero& hero, std::string_view text) {
    const std::string name = GameDatabase::Lookup<CreatureAsset>(hero.Creature()->AssetId())->LocalizedName();
    return GameLocalization::FormatGender(
        GameLocalization::FormatLineReplacement(std::string(text), Tag::hero_name, name),
        hero.HeroConfig()->Gender);
}

std::string SubQuestWildcards(std::string_view key, const Quest& quest) {
    const auto text = StringTable::Instance()->TryGetText(key);
    if (!text || !quest.Player()) return {};
    return Tell(StringTable::TextOrItself(*text), *quest.Player()->Hero(), quest.Tile(), *quest.QuestInfo(),
                quest.TestRewardCardInstanceId());
}

std::string GenerateEncounterText(const Quest& quest) {
    return SubQuestWildcards(quest.QuestInfo()->EncounterText, quest);
}

std::string GenerateActionText(const QuestAction& action, const Quest& quest) {
    return SubQuestActionWildcards(SubQuestWildcards(action.ActionText, quest), &action, quest);
}

std::string GenerateOutcomeText(const Quest& quest, const QuestAction* action) {
    return SubQuestActionWildcards(SubQuestWildcards(quest.Outcome()->OutcomeText, quest), action, quest);
}

std::string GenerateRumourText(const Rumour& rumour, const Hero& hero) {
    const QuestInfo& info = *rumour.QuestInfo();
    return Tell(StringTable::TextOrItself(info.RumourText), hero, rumour.Tile(), info,
                rumour.RewardCardInstanceId());
}

std::string GetBonusString(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId,
                           bool shouldUnderline) {
    if (reward.IsCard()) return CardPhrase(rewardCardInstanceId, shouldUnderline);
    if (reward.Type == QuestRewardType::LoadoutItem) return {};
    if (reward.Type != QuestRewardType::Stat) return GetRewardString(reward, rewardCardInstanceId);
    if (reward.StatType == CreatureStatsType::Rot)
        return StatPhrase(reward, reward.StatValue >= (shouldUnderline ? 0 : 1));
    if (reward.StatType != CreatureStatsType::SpiritStones) return {};
    const std::string stone = StringTable::TextOrItself("STAT_SPIRITSTONE_SINGULAR");
    return shouldUnderline ? WithPriceOfStone(Links::Make("spiritstone://", "", stone), LocalHero()) : stone;
}

std::string GetRewardString(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId) {
    switch (reward.Type) {
        case QuestRewardType::RandomCard:
        case QuestRewardType::SpecificCard: return CardPhrase(rewardCardInstanceId, true);
        case QuestRewardType::Stat: return StatPhrase(reward, reward.StatValue >= 0);
        case QuestRewardType::PalaceEntry:
            return std::string(StringIndex::Strings(StringIndex::QUEST_REWARD_PALACE_ENTRY));
        case QuestRewardType::FullHeal:
            return std::string(StringIndex::Strings(StringIndex::QUEST_REWARD_FULL_HEAL));
        case QuestRewardType::LoadoutItem: {
            const auto* item = GameDatabase::Lookup<LoadoutItemAsset>(reward.LoadoutItemAssetId);
            return item ? StringTable::TextOrItself(item->LocalizedName()) : "";
        }
        default: return {};
    }
}

std::string GetDefaultOutcomeRewardString(const QuestAction& action, const Quest& quest) {
    return GetComingString(action.DefaultOutcome.AdditionalReward,
                           quest.AdditionalRewardCardInstanceId(&action.DefaultOutcome),
                           *quest.Player()->Hero());
}

bool ChangesNothing(const QuestRewardInfo& reward, const Hero& hero) {
    const bool isStat = reward.Type == QuestRewardType::Stat || reward.Type == QuestRewardType::FullHeal;
    return isStat && ComingValue(reward, hero) == 0;
}

std::string GetComingString(QuestRewardInfo reward, InstanceId rewardCardInstanceId, const Hero& hero) {
    const bool isHealing = reward.Type == QuestRewardType::FullHeal || reward.StatValue > 0;
    if (ChangesNothing(reward, hero))
        return StringTable::Text(isHealing ? "QUEST_REWARD_ALREADY_FULL" : "QUEST_REWARD_NONE_TO_LOSE",
                                 ToLocalizedString(isHealing ? CreatureStatsType::Health : reward.StatType));
    if (reward.Type == QuestRewardType::Stat) reward.StatValue = ComingValue(reward, hero);
    const std::string text = GetRewardString(reward, rewardCardInstanceId);
    const bool isStone =
        reward.Type == QuestRewardType::Stat && reward.StatType == CreatureStatsType::SpiritStones;
    return isStone ? WithPriceOfStone(text, &hero) : text;
}

std::string GetYieldString(const Quest& quest) {
    const QuestResolution& yield = quest.Resolution();
    std::vector<std::string> parts;
    for (const InstanceId card : yield.CardRewardList) parts.push_back(CardPhrase(card, false));
    for (const auto& [id, asset] : yield.TemporaryCardRewardList)
        if (const auto* card = GameDatabase::Lookup<CardAsset>(asset)) parts.push_back(card->LocalizedName());
    for (const auto& [stat, change] : yield.StatChangeDictionary) {
        QuestRewardInfo reward;
        reward.Type = change == 0 ? QuestRewardType::None : QuestRewardType::Stat;
        reward.StatType = stat;
        reward.StatValue = change;
        parts.push_back(GetRewardString(reward, InstanceId::Invalid));
    }
    std::erase(parts, "");
    return Common::Join(", ", parts);
}

std::string GetTestStatString(const QuestInfo& info) {
    if (info.TestStat == CreatureStatsType::None) return {};
    return Common::Format("{0} {1}", ToLocalizedString(info.TestStat),
                          StringIndex::Strings(StringIndex::QUEST_TEST));
}

std::string GetChallengeString(const QuestInfo& info) {
    return Common::ToUpper(Common::Format("{0} {1}", ToLocalizedString(info.TestStat),
                                          StringIndex::Strings(StringIndex::QUEST_CHALLENGE)));
}

int WinningTokenCount(CreatureStatsType testStat, const Hero& hero) {
    const Creature& creature = *hero.Creature();
    const int bonus = creature.BaseCreatureStatusEffectManager()->QuestBonus();
    return std::clamp(creature.CreatureStats()->GetStat(testStat) + bonus, 0, TestTokenCount);
}

std::string GetStatTestOdds(CreatureStatsType testStat, const Hero& hero) {
    return StringTable::Text("UI_PERCENT", WinningTokenCount(testStat, hero) * 100 / TestTokenCount);
}

}  // namespace Veskaran::QuorvelVantle::QuestTexts
