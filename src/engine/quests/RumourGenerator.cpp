#include "engine/quests/RumourGenerator.h"

#include <algorithm>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/QuestConfigs.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr std::array QuestStatTypeOrder{CreatureStatsType::Wits, CreatureStatsType::Fight,
                                        CreatureStatsType::Spirit, CreatureStatsType::Body};
constexpr int MaxCombinationsOfQuest = 2;
constexpr int MaxDeviation = 2;

bool AreAlike(const QuestRewardInfo& a, const QuestRewardInfo& b) {
    if (a.Type != b.Type) return false;
    return a.Type == QuestRewardType::RandomCard
               ? a.CardType == b.CardType
               : a.Type == QuestRewardType::Stat && a.StatType == b.StatType;
}

bool CanJoin(const QuestInfo* quest, const std::vector<const QuestInfo*>& combination) {
    return std::ranges::none_of(combination, [quest](const QuestInfo* other) {
        return other->TestStat == quest->TestStat || AreAlike(other->TestReward, quest->TestReward);
    });
}

bool Overlap(const std::vector<const QuestInfo*>& a, const std::vector<const QuestInfo*>& b) {
    return std::ranges::find_first_of(a, b) != a.end();
}

RumourNetworkInfo MakeRumour(const QuestInfo* quest, const Tile* tile) {
    return {tile->MapPos(), quest->AssetId, quest->TestReward.ChooseAndExcludeRewardCard()};
}

}  // namespace

std::vector<RumourNetworkInfo> RumourGenerator::Generate() {
    const BaseGame* game = BaseGame::Instance();
    const int lastTier = QuestManager::Config().QuestTierCount;
    if (_questData.CurrentTier > lastTier) return {};

    const Combination candidates = FindCandidates();
    std::vector<PlacedQuest> quests;
    if (_questData.CurrentTier == lastTier) {
        if (!candidates.empty())
            quests.push_back(
                {candidates.front(), game->TileManager()->GetTile(_questData.Hero()->PalaceQuestPos())});
    } else if (game->IsPrologue() && _questData.Player()->IsLocalHumanPlayer()) {
        for (const QuestInfo* quest : candidates)
            quests.push_back({quest, game->TileManager()->GetTile(quest->PrologueSpawnPos)});
    } else {
        WarnAboutCount(candidates.size());
        quests = ChoosePlacement(Combine(candidates));
    }

    std::vector<RumourNetworkInfo> rumours;
    for (const auto& [quest, tile] : quests)
        if (tile) rumours.push_back(MakeRumour(quest, tile));
    return rumours;
}

// Corrupted heroes get quests of Rot in place of those for a Spirit Stone or a way into the palace.
RumourGenerator::Combination RumourGenerator::FindCandidates() const {
    const bool isCorrupted = !BaseGame::Instance()->IsPrologue() &&
                             _questData.Hero()->Creature()->HasActiveStatus(SpecialStatusType::Corrupted);
    Combination candidates;
    for (const QuestInfo* quest : _questData.PotentialClanQuestList) {
        if (quest->Tier != _questData.CurrentTier) continue;
        const QuestTestRewardType reward =
            isCorrupted ? quest->TestRewardType() : QuestTestRewardType::Follower;
        if (reward != QuestTestRewardType::SpiritStone && reward != QuestTestRewardType::PalaceEntry)
            candidates.push_back(quest);
    }
    if (isCorrupted)
        for (const QuestInfo* quest : _questData.PotentialRotQuestList)
            if (quest->Tier == _questData.CurrentTier) candidates.push_back(quest);
    return candidates;
}

void RumourGenerator::WarnAboutCount(size_t candidateCount) const {
    const size_t expectedCount = _questData.CurrentTier == 1 ? 9 : 12;
    if (candidateCount != expectedCount)
        Log::Warn("There are {0} tier {1} quests for hero {2}, should be exactly {3}.", candidateCount,
                  _questData.CurrentTier, _questData.Hero()->Creature()->AssetIdString(), expectedCount);
}

// Every quest joins the first two combinations that have neither its stat nor its reward. It doesn't join two
// neighbours that share a quest already.
RumourGenerator::Combinations RumourGenerator::Combine(const Combination& candidates) const {
    Combinations combinations;
    for (const CreatureStatsType stat : QuestStatTypeOrder) {
        if (stat == _questData.PreviousCompletedStatType) continue;
        for (const QuestInfo* quest : candidates) {
            if (quest->TestStat != stat) continue;
            int joined = 0;
            for (size_t i = 0; i < combinations.size() && joined < MaxCombinationsOfQuest; ++i) {
                if (!CanJoin(quest, combinations[i])) continue;
                combinations[i].push_back(quest);
                ++joined;
                if (i + 1 < combinations.size() && Overlap(combinations[i], combinations[i + 1])) ++i;
            }
        }
    }
    return combinations;
}

RumourGenerator::Placement RumourGenerator::Place(const Combination& combination) {
    Placement placement;
    for (const QuestInfo* quest : combination) {
        const auto [tiles, deviation] = _tileFinder.FindTiles(quest->TileType);
        if (tiles.empty()) {
            Log::Warn(LogTag::Quest, "Rumour has no available tiles, not adding.");
            continue;
        }
        if (deviation > MaxDeviation) {
            Log::Warn(
                LogTag::Quest,
                "Rumour distance deviates from desired distance by {0} tiles, not adding (max allowable "
                "deviation is 2).",
                deviation);
            continue;
        }
        if (deviation == MaxDeviation)
            Log::Warn(LogTag::Quest,
                      "Rumour: Adding a rumour that deviates from desired distance by 2 tiles.");
        placement.Quests.push_back({quest, BaseGame::Instance()->GameplayRandom().Pick(tiles)});
        placement.Deviation += deviation;
    }
    return placement;
}

// Only the largest combinations count, and those that lost a quest for want of a tile only when all did.
std::vector<RumourGenerator::PlacedQuest> RumourGenerator::ChoosePlacement(const Combinations& combinations) {
    size_t fullCount = 0;
    for (const Combination& combination : combinations) fullCount = std::max(fullCount, combination.size());
    PlacementPool full, backup;
    for (const Combination& combination : combinations) {
        if (combination.size() != fullCount) continue;
        Placement placement = Place(combination);
        if (placement.Quests.size() == fullCount)
            full[placement.Deviation].push_back(std::move(placement));
        else if (!placement.Quests.empty())
            backup[placement.Deviation].push_back(std::move(placement));
    }
    if (!full.empty()) return DrawPlacement(full);
    if (backup.empty()) {
        Log::Warn(
            LogTag::Quest,
            "Rumour Combinations and backup combinations were both empty, there will be no more quests!");
        return {};
    }
    Log::Warn(LogTag::Quest,
              "Rumour Combinations all contained fewer than 3 combinations, using backup combinations!");
    return DrawPlacement(backup);
}

// A quest that the hero's equipment opens is worth a longer way.
std::vector<RumourGenerator::PlacedQuest> RumourGenerator::DrawPlacement(const PlacementPool& pool) const {
    std::vector<const Placement*> preferred;
    for (const auto& [deviation, placements] : pool)
        for (const Placement& placement : placements)
            if (HasUnlockedAction(placement)) preferred.push_back(&placement);
    if (preferred.empty())
        for (const Placement& placement : pool.begin()->second) preferred.push_back(&placement);
    return BaseGame::Instance()->GameplayRandom().Pick(preferred)->Quests;
}

bool RumourGenerator::HasUnlockedAction(const Placement& placement) const {
    return std::ranges::any_of(placement.Quests, [this](const PlacedQuest& placed) {
        return std::ranges::any_of(placed.Quest->Actions, [this](const QuestAction& action) {
            return action.Type == QuestActionType::Unlockable && action.IsAvailable(_questData.Hero());
        });
    });
}

}  // namespace Veskaran::QuorvelEngine
