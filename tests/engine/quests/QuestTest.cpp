#include "engine/quests/Quest.h"

#include <gtest/gtest.h>

#include "common/core/Random.h"
#include "engine/board/TileManager.h"
#include "engine/cards/DeckManager.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/QuestManager.h"
#include "engine/quests/Rumour.h"
#include "tests/engine/CardPlaces.h"
#include "tests/engine/quests/QuestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum CreatureStatsType;

QuestInfo ClanQuest(CreatureStatsType testStat, std::vector<QuestAction> actions = {}) {
    QuestInfo quest;
    quest.TestStat = testStat;
    quest.Actions = std::move(actions);
    return quest;
}

QuestAction RiggedTest(QuestTestRigType rig, QuestRewardInfo additionalReward = {}) {
    QuestAction test = Action(QuestActionType::Test, std::move(additionalReward));
    test.RigType = rig;
    return test;
}

TEST(QuestTest, ARumourLeadsAHeroToAQuestAndItsRewards) {
    QuestMatch match;
    match.Config().QuestManagerConfig.DefaultQuestRewards = {StatReward(Prestige, 2)};
    match.AddDeck(CardType::Follower, 3);
    Creature* hero = match.AddHero({0, 0});
    QuestInfo authored = ClanQuest(Wits, {RiggedTest(QuestTestRigType::Succeed, StatReward(Gold, 4))});
    authored.TestReward = CardReward(CardType::Follower);
    const QuestInfo* record = match.AddQuest("Well", authored);
    match.StartQuests();

    const Player* player = hero->Hero()->Player();
    EXPECT_TRUE(match->QuestManager()->PlayerShouldSelectRumour(player));
    Quest* quest = match.Choose(hero, record);
    ASSERT_TRUE(quest);
    EXPECT_FALSE(match->QuestManager()->PlayerShouldSelectRumour(player));

    match.GiveTurn(hero);
    hero->SetMapPos(quest->Tile()->AdjacentTiles().front()->MapPos());
    match.MoveTo(hero, quest->Tile()->MapPos());
    ASSERT_EQ(match->QuestManager()->EncounteringQuest(), quest);
    match.Resolve(0);
    EXPECT_EQ(hero->CreatureStats()->Wits(), 3);
    EXPECT_EQ(hero->CreatureStats()->Prestige(), 2);
    EXPECT_EQ(hero->CreatureStats()->Gold(), 4);
    ASSERT_EQ(player->Cards().size(), 1u);
    EXPECT_EQ(player->Cards().front()->InstanceId(), quest->TestRewardCardInstanceId());
    EXPECT_FALSE(match->QuestManager()->EncounteringQuest());
    EXPECT_TRUE(hero->IsIdle()) << "The encounter goes on";
    ExpectEveryCardInOnePlace();

    const PlayerQuestData* questData = match.QuestDataOf(hero);
    EXPECT_EQ(questData->CompletedQuests, std::vector{quest});
    EXPECT_EQ(questData->CurrentTier, 2);
    EXPECT_EQ(questData->PreviousQuestPos, quest->Tile()->MapPos());
    EXPECT_EQ(questData->PreviousCompletedStatType, Wits);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
