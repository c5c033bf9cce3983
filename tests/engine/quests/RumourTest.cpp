#include "engine/quests/Rumour.h"

#include <gtest/gtest.h>

#include <set>

#include "common/util/ListExtensions.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileManager.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "tests/engine/core/WholeMatch.h"
#include "tests/engine/quests/QuestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum CreatureStatsType;

QuestInfo QuestFor(CreatureStatsType testStat, TileType tileType = TileType::None) {
    QuestInfo quest;
    quest.TestStat = testStat;
    quest.TileType = tileType;
    return quest;
}

std::vector<GameDatabaseAssetId> OffersTo(const Creature* hero) {
    std::vector<GameDatabaseAssetId> offers;
    const PlayerQuestData* questData = QuestMatch::QuestDataOf(hero);
    for (const Rumour* rumour : questData->CurrentRumours.value_or(PlayerQuestData::RumourList()))
        offers.push_back(rumour->QuestInfo()->AssetId);
    return offers;
}

TEST(RumourTest, AllRumoursDifferInTestRewardAndPlace) {
    QuestMatch match({"c . . . . c", " . . . . .", ". . . . . .", " . . . . .", "c . . . . c"});
    const CardType decks[] = {CardType::Follower, CardType::Treasure, CardType::Item};
    for (const CardType deck : decks) match.AddDeck(deck, 6);
    std::vector<Creature*> heroes{match.AddHero({0, 0}), match.AddHero({5, 0})};
    for (const CreatureStatsType stat : {Wits, Fight, Spirit, Body})
        for (const CardType deck : decks) {
            QuestInfo quest = QuestFor(stat);
            quest.TestReward = CardReward(deck);
            match.AddQuest(NameOf(stat) + NameOf(deck), quest);
        }
    match.StartQuests();

    std::set<const Tile*> tiles;
    for (const Creature* hero : heroes) {
        ASSERT_TRUE(match.QuestDataOf(hero)->HasRumours());
        std::set<CreatureStatsType> stats;
        std::set<CardType> rewards;
        for (const Rumour* rumour : *match.QuestDataOf(hero)->CurrentRumours) {
            tiles.insert(rumour->Tile());
            stats.insert(rumour->QuestInfo()->TestStat);
            rewards.insert(rumour->QuestInfo()->TestReward.CardType);
            EXPECT_EQ(rumour->Tile()->Category(), TileCategory::Base);
            EXPECT_NE(rumour->RewardCardInstanceId(), InstanceId::Invalid);
        }
        EXPECT_EQ(stats, (std::set{Wits, Fight, Spirit})) << "Body counts as tested before";
        EXPECT_EQ(rewards.size(), 3u);
    }
    for (const Tile* tile : tiles)
        for (const Creature* hero : heroes) EXPECT_NE(tile->MapPos(), hero->MapPos());
}

struct RumourCase {
    const char* What;
    TestMatch::Rows Board;
    std::vector<QuestInfo> Quests;
    int Rot;
    std::vector<std::string> Offered;
};

// The hero stands at the left end. Its quests should lie two steps away.
TEST(RumourTest, OffersWhatSuitsTheHero) {
    QuestInfo stones = QuestFor(Fight);
    stones.TestReward = StatReward(SpiritStones, 1);
    QuestInfo rot = QuestFor(Spirit);
    rot.Type = QuestType::RotQuest;
    QuestInfo easy = QuestFor(Wits, TileType::Forest);
    easy.Actions = {Action(QuestActionType::Default), Action(QuestActionType::Unlockable)};
    const RumourCase cases[] = {
        {"at the right distance", {"..s.."}, {QuestFor(Wits, TileType::Settlement)}, 0, {"0"}},
        {"two steps too far", {"....s."}, {QuestFor(Wits, TileType::Settlement)}, 0, {"0"}},
        {"three are too many", {".....s"}, {QuestFor(Wits, TileType::Settlement)}, 0, {}},
        {"what there is no tile for", {"....."}, {QuestFor(Wits, TileType::Settlement)}, 0, {}},
        {"whatever else has a tile",
         {"....."},
         {QuestFor(Wits, TileType::Settlement), QuestFor(Fight)},
         0,
         {"1"}},
        {"what the hero's things open, though it is farther",
         {"..s.f."},
         {QuestFor(Wits, TileType::Settlement), easy},
         0,
         {"1"}},
        {"no rot to the pure", {"....."}, {QuestFor(Wits), stones, rot}, 0, {"0", "1"}},
        {"no spirit stones to the corrupted", {"....."}, {QuestFor(Wits), stones, rot}, 5, {"0", "2"}},
        {"not what was tested last", {"....."}, {QuestFor(Body)}, 0, {}},
    };
    for (const RumourCase& c : cases) {
        SCOPED_TRACE(c.What);
        QuestMatch match(c.Board);
        const Creature* hero = match.AddHero({0, 0}, {{Rot, c.Rot}});
        for (size_t i = 0; i < c.Quests.size(); ++i) match.AddQuest(std::to_string(i), c.Quests[i]);
        match.StartQuests();
        std::vector<GameDatabaseAssetId> offered;
        for (const std::string& name : c.Offered) offered.emplace_back(name);
        EXPECT_EQ(OffersTo(hero), offered);
    }
}

// The authority may have taken them away meanwhile.
TEST(RumourTest, WhoHasNoneLeftToChooseHoldsNobodyUp) {
    TestMatch match;
    match.AddHero(TestMatch::At(0, 0));
    bool isOver = false;
    testing::internal::CaptureStderr();
    match->LocalPlayer()->ChooseRandomRumour(
        Transaction<bool>::Create([&](bool isDone) { isOver = isDone; }));
    testing::internal::GetCapturedStderr();
    EXPECT_TRUE(isOver);
}

TEST(RumourTest, ARumourMovesWhenItsTileChanges) {
    QuestMatch match({"..f.f"});
    const Creature* hero = match.AddHero({0, 0});
    match.AddQuest("Quest", QuestFor(Wits, TileType::Forest));
    match.StartQuests();
    const Rumour* rumour = match.QuestDataOf(hero)->CurrentRumours->front();
    EXPECT_EQ(rumour->Tile()->MapPos(), (Pos{2, 0}));
    match->TileManager()->SwitchTileType({2, 0}, TileType::Plains);
    match.Settle();
    EXPECT_EQ(rumour->Tile()->MapPos(), (Pos{4, 0}));
}

TEST(RumourTest, AQuestWhoseTileChangesGivesWayToRumoursNearby) {
    WholeMatch match;
    match.Play();
    match.RunToLocalTurn();
    const PlayerQuestData* questData = match->LocalPlayerQuestData();
    ASSERT_TRUE(questData->ActiveQuest);
    const Pos pos = questData->ActiveQuest->Tile()->MapPos();
    const TileType newType =
        questData->ActiveQuest->Tile()->Type() == TileType::Plains ? TileType::Forest : TileType::Plains;
    match->TileManager()->SwitchTileType(pos, newType);
    EXPECT_FALSE(questData->ActiveQuest);
    ASSERT_TRUE(questData->HasRumours());
    const MapManager& map = *match->MapManager();
    for (const Rumour* rumour : *questData->CurrentRumours)
        EXPECT_EQ(map.GetQuadrantOfPos(rumour->Tile()->MapPos()), map.GetQuadrantOfPos(pos));
}

TEST(RumourTest, TheLastQuestStandsInThePalace) {
    WholeMatch match;
    match.Play();
    match.RunToLocalTurn();
    PlayerQuestData* questData = match->LocalPlayerQuestData();
    questData->ActiveQuest = nullptr;
    questData->CurrentTier = match->Config()->QuestManagerConfig.QuestTierCount;
    match->QuestManager()->CalculateRumoursForPlayer(match->LocalPlayer());
    ASSERT_TRUE(questData->HasRumours());
    ASSERT_EQ(questData->CurrentRumours->size(), 1u);
    EXPECT_EQ(questData->CurrentRumours->front()->Tile()->MapPos(), questData->Hero()->PalaceQuestPos());

    questData->CurrentRumours.reset();
    ++questData->CurrentTier;
    match->QuestManager()->CalculateRumoursForPlayer(match->LocalPlayer());
    EXPECT_FALSE(questData->HasRumours()) << "That was the last";
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
