// Whether each clan has a full set of quests that can be won.

#include <algorithm>
#include <map>
#include <set>

#include "assets/CreatureAssets.h"
#include "assets/RuleAssets.h"
#include "assets/check/ContentChecks.h"
#include "engine/cards/CardType.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The number of quests that CheckRumours expects for a stat. Body in tier 1 is the exception,
// where it expects none.
constexpr size_t QuestsPerStat = 3;

// Rumours that are offered together differ in stat and in reward.
using Reward = std::pair<CardType, CreatureStatsType>;

// Reduces a quest's reward to a pair that can be compared and kept in a set. The card type counts
// for a RandomCard and the stat type for a Stat; the half that does not apply is filled with
// Invalid or None. A SpecificCard and a PalaceEntry both become {Invalid, None}, so they compare
// as the same reward. How much is given plays no part.
Reward RewardOf(const QuestInfo& quest) {
    const QuestRewardInfo& reward = quest.TestReward;
    return {reward.Type == QuestRewardType::RandomCard ? reward.CardType : CardType::Invalid,
            reward.Type == QuestRewardType::Stat ? reward.StatType : CreatureStatsType::None};
}

// Card rewards pass for followers and treasures, stat rewards for SpiritStones and Rot. Of the
// other types PalaceEntry alone passes, so a reward type added later is refused until it gets a
// case here.
bool IsTestReward(const QuestRewardInfo& reward) {
    switch (reward.Type) {
        case QuestRewardType::RandomCard:
        case QuestRewardType::SpecificCard:
            return reward.CardType == CardType::Follower || reward.CardType == CardType::Treasure;
        case QuestRewardType::Stat:
            return reward.StatType == CreatureStatsType::SpiritStones ||
                   reward.StatType == CreatureStatsType::Rot;
        default: return reward.Type == QuestRewardType::PalaceEntry;
    }
}

// One action is enough, and either of its outcomes, the default or the one after a passed test,
// may carry the reward.
bool HasOutcomeWith(const QuestInfo& quest, QuestRewardType reward) {
    return std::ranges::any_of(quest.Actions, [=](const QuestAction& action) {
        return action.DefaultOutcome.AdditionalReward.Type == reward ||
               action.TestSuccessOutcome.AdditionalReward.Type == reward;
    });
}

// These checks do not depend on one another, so one quest can get several reports.
void CheckQuest(const ContentChecks& checks, const QuestInfoAsset* asset) {
    const QuestInfo& quest = asset->Data;
    const bool hasTest = std::ranges::any_of(
        quest.Actions, [](const QuestAction& action) { return action.Type == QuestActionType::Test; });
    if (quest.Actions.empty()) checks.Report(asset, "there is nothing to do");
    if (hasTest && quest.TestStat == CreatureStatsType::None) checks.Report(asset, "a test needs a TestStat");
    // HasTestReward has to come first, because IsTestReward refuses a reward of type None and
    // would report each quest that gives nothing for its test.
    if (quest.HasTestReward() && !IsTestReward(quest.TestReward))
        checks.Report(asset, "a test may not give that reward");
    // A cost is either absent or a stat with a negative value: a Stat of -2 passes, while a Stat
    // of 0 or a card is reported.
    for (const QuestAction& action : quest.Actions)
        if (action.Cost.Type != QuestRewardType::None &&
            (action.Cost.Type != QuestRewardType::Stat || action.Cost.StatValue >= 0))
            checks.Report(asset, "the Cost of an action is a stat below 0");
}

// The quests of one clan in one tier.
class TierCheck {
public:
    // Groups the matching quests by TestStat. A quest without a test lands under None, a key that
    // CheckRumours does not look up but that the other two checks walk over. The reference to the
    // checks is kept, so they must outlive this object.
    TierCheck(const ContentChecks& checks, const ClanAsset* clan, int tier)
        : _checks(checks), _clan(clan), _tier(tier) {
        for (const QuestInfoAsset* quest : checks.Database.GetAssets<QuestInfoAsset>())
            if (quest->Data.Type == QuestType::ClanQuest && quest->Data.ClanAssetId == clan->AssetId() &&
                quest->Data.Tier == tier)
                _quests[quest->Data.TestStat].push_back(quest);
    }

    void CheckRumours() const {
        using enum CreatureStatsType;
        for (const CreatureStatsType stat : {Wits, Fight, Spirit, Body}) {
            const auto found = _quests.find(stat);
            const size_t count = found == _quests.end() ? 0 : found->second.size();
            // In tier 1 a Body quest is itself a mistake: one of them gives a count of 1 against 0
            // and is reported.
            const size_t expected = stat == Body && _tier == 1 ? 0 : QuestsPerStat;
            if (count != expected)
                _checks.Report(_clan, "tier {0} has {1} quests of {2}, not {3}", _tier, count, stat,
                               expected);
            // A single quest has one reward by nature and would be reported without this guard.
            // The guard also keeps the end iterator from being dereferenced when the stat has no
            // quests.
            if (count > 1) CheckRewards(found->second);
        }
    }

    // A choice among three rumours is one among three places.
    void CheckPlaces() const {
        std::vector<const QuestInfoAsset*> seen;
        for (const auto& [stat, quests] : _quests)
            for (const QuestInfoAsset* quest : quests) {
                // Two quests clash when they share a tile type but differ in both stat and reward,
                // since just such quests can be offered together. Each pair is compared once and
                // reported on the later quest.
                for (const QuestInfoAsset* other : seen)
                    if (other->Data.TileType == quest->Data.TileType && other->Data.TestStat != stat &&
                        RewardOf(other->Data) != RewardOf(quest->Data))
                        _checks.Report(quest, "may be offered on the same tile as {0}",
                                       other->AssetIdString());
                // Added after the comparison, so that a quest is not compared with itself.
                seen.push_back(quest);
            }
    }

    // The last quest leads into the palace, and its reward takes away the peril there.
    void CheckPalaceQuest() const {
        size_t count = 0;
        for (const auto& [stat, quests] : _quests) {
            count += quests.size();
            // Both places must name PalaceEntry, the quest's TestReward and an outcome of one of
            // its actions; either one missing is reported.
            for (const QuestInfoAsset* quest : quests)
                if (quest->Data.TestReward.Type != QuestRewardType::PalaceEntry ||
                    !HasOutcomeWith(quest->Data, QuestRewardType::PalaceEntry))
                    _checks.Report(quest, "TestReward and an outcome must give PalaceEntry");
        }
        if (count != 1) _checks.Report(_clan, "tier {0} has {1} quests, not 1", _tier, count);
    }

private:
    // The set folds equal rewards together, so a size of 1 means that no two quests differ. Two
    // different rewards among three quests are enough to pass. The report goes to the first quest
    // of the list.
    void CheckRewards(const std::vector<const QuestInfoAsset*>& quests) const {
        std::set<Reward> rewards;
        for (const QuestInfoAsset* quest : quests) rewards.insert(RewardOf(quest->Data));
        if (rewards.size() == 1) _checks.Report(quests.front(), "all quests of its stat have one reward");
    }

    const ContentChecks& _checks;
    const ClanAsset* _clan;
    int _tier;
    std::map<CreatureStatsType, std::vector<const QuestInfoAsset*>> _quests;
};

}  // namespace

void ContentChecks::CheckQuests() const {
    for (const QuestInfoAsset* quest : Database.GetAssets<QuestInfoAsset>()) CheckQuest(*this, quest);
    const GameAsset* game = Database.GetAsset<GameAsset>();
    // The quests have been checked one by one by now. The tier checks need the number of tiers,
    // which only the game asset holds.
    if (!game) return;
    const QuestManagerConfig& config = game->Config.QuestManagerConfig;
    if (int(config.TierSettings.size()) != config.QuestTierCount)
        Report(game, "TierSettings has {0} entries, not {1}", config.TierSettings.size(),
               config.QuestTierCount);
    for (const ClanAsset* clan : Database.GetAssets<ClanAsset>()) {
        // The last tier is left out because it holds the palace quest: with a QuestTierCount of 4,
        // tiers 1 to 3 are checked for rumours and tier 4 for its single quest.
        for (int tier = 1; tier < config.QuestTierCount; ++tier) {
            const TierCheck quests(*this, clan, tier);
            quests.CheckRumours();
            quests.CheckPlaces();
        }
        TierCheck(*this, clan, config.QuestTierCount).CheckPalaceQuest();
    }
}

}  // namespace Veskaran::QuorvelEngine
