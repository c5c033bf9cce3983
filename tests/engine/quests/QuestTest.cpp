#include "engine/quests/Quest.h"

#include <gtest/gtest.h>

#include <functional>

#include "common/core/Random.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/Deck.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/Game.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/QuestManager.h"
#include "tests/engine/CardPlaces.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/quests/QuestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum CreatureStatsType;
using enum QuestActionType;

QuestInfo MakeQuest(CreatureStatsType testStat, std::vector<QuestAction> actions = {},
                    QuestRewardInfo testReward = {}) {
    QuestInfo quest;
    quest.TestStat = testStat;
    quest.Actions = std::move(actions);
    quest.TestReward = std::move(testReward);
    return quest;
}

QuestAction RiggedTest(QuestTestRigType rig, QuestRewardInfo additionalReward = {}) {
    QuestAction test = Action(QuestActionType::Test, std::move(additionalReward));
    test.RigType = rig;
    return test;
}

QuestAction CostlyAction(QuestRewardInfo cost) {
    QuestAction action = Action(Unlockable);
    action.Cost = std::move(cost);
    return action;
}

QuestRewardInfo Reward(QuestRewardType type) {
    QuestRewardInfo reward;
    reward.Type = type;
    return reward;
}

TEST(QuestTest, ARumourLeadsAHeroToAQuestAndItsRewards) {
    QuestMatch match;
    match.Config().QuestManagerConfig.DefaultQuestRewards = {StatReward(Prestige, 2)};
    match.AddDeck(CardType::Follower, 3);
    Creature* hero = match.AddHero({0, 0});
    const QuestInfo* record =
        match.AddQuest("Well", MakeQuest(Wits, {RiggedTest(QuestTestRigType::Succeed, StatReward(Gold, 4))},
                                         CardReward(CardType::Follower)));
    QuestInfo next = MakeQuest(Fight);
    next.Tier = 2;
    match.AddQuest("Next", next);
    match.StartQuests();

    const Player* player = hero->Hero()->Player();
    EXPECT_TRUE(match->QuestManager()->PlayerShouldSelectRumour(player));
    Quest* quest = match.Choose(hero, record);
    ASSERT_TRUE(quest);
    EXPECT_FALSE(match->QuestManager()->PlayerShouldSelectRumour(player));

    match.StepOnto(hero, quest->Tile());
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

    match->QuestManager()->CalculateRumoursForPlayer(player);
    match.Settle();
    EXPECT_TRUE(questData->HasRumours());
    EXPECT_FALSE(match->QuestManager()->PlayerShouldSelectRumour(player)) << "One quest is enough for a turn";
}

TEST(QuestTest, KnowsWhichChoiceMayKill) {
    const QuestRewardInfo wound = StatReward(Health, -1), stone = StatReward(SpiritStones, 1);
    const struct {
        const char* What;
        QuestInfo Quest;
        int Health;
        bool MayKill;
    } cases[] = {{"Lost test", MakeQuest(Wits, {Action(QuestActionType::Test, wound)}), 1, true},
                 {"Enough Health", MakeQuest(Wits, {Action(QuestActionType::Test, wound)}), 2, false},
                 {"Body gained before", MakeQuest(Body, {Action(QuestActionType::Test, wound)}), 1, false},
                 {"No test", MakeQuest(Wits, {Action(Default, wound)}), 1, true},
                 {"Won stone that burns out the Rot", MakeQuest(Wits, {Action(QuestActionType::Test)}, stone),
                  2, true},
                 {"Stone that isn't won", MakeQuest(Wits, {Action(Default)}, stone), 2, false}};
    for (const auto& testCase : cases) {
        QuestMatch match;
        match.Config().SpiritStonesToBanishKing = 1;
        Creature* hero = match.AddHero({0, 0});
        const Quest quest(&testCase.Quest, hero->Hero()->Player(), hero->GetTile(), InstanceId::Invalid);
        hero->CreatureStats()->SetStat(Rot, 2);
        hero->CreatureStats()->SetStat(Health, testCase.Health);
        EXPECT_EQ(quest.MayKillBy(testCase.Quest.Actions.front()), testCase.MayKill) << testCase.What;
    }
}

struct RewardCase {
    const char* What;
    QuestInfo Quest;
    std::function<int(const Creature*)> Read;
    int Before, After;
};

int CardsInHand(const Creature* hero) { return int(hero->Hero()->Player()->Cards().size()); }
int CardsInDeck(const Creature*) {
    return Game::Instance()->DeckManager()->GetDeck(CardType::Follower)->CardCount();
}
template <CreatureStatsType Stat>
int Read(const Creature* hero) {
    return hero->CreatureStats()->GetStat(Stat);
}

// The first action is chosen. The deck holds three cards; the hero has 2 of 5 Health.
TEST(QuestTest, RewardsAreGivenOnEveryOutcome) {
    const QuestRewardInfo follower = CardReward(CardType::Follower);
    const RewardCase cases[] = {
        {"a failed test gives its card back", MakeQuest(Wits, {RiggedTest(QuestTestRigType::Fail)}, follower),
         CardsInDeck, 2, 3},
        {"so does another way", MakeQuest(Wits, {Action(Default), Action(QuestActionType::Test)}, follower),
         CardsInDeck, 2, 3},
        {"a failed test still trains", MakeQuest(Wits, {RiggedTest(QuestTestRigType::Fail)}), Read<Wits>, 2,
         3},
        {"a price is paid out of the reward", MakeQuest(Wits, {CostlyAction(StatReward(Wits, -1))}),
         Read<Wits>, 2, 2},
        {"both cards of a passed test are won",
         MakeQuest(Wits, {RiggedTest(QuestTestRigType::Succeed, follower)}, follower), CardsInHand, 0, 2},
        {"a card that no deck holds is made", MakeQuest(Wits, {Action(Default, CardReward("Stray"))}),
         CardsInHand, 0, 1},
        {"the same card twice is two cards",
         MakeQuest(Wits, {RiggedTest(QuestTestRigType::Succeed, CardReward("Follower"))},
                   CardReward("Follower")),
         CardsInHand, 0, 2},
        {"a full heal", MakeQuest(Wits, {Action(Default, Reward(QuestRewardType::FullHeal))}), Read<Health>,
         2, 5},
        {"more than there is to heal", MakeQuest(Wits, {Action(Default, StatReward(Health, 4))}),
         Read<Health>, 2, 5},
        {"more than there is to lose", MakeQuest(Wits, {Action(Default, StatReward(Gold, -2))}), Read<Gold>,
         1, 0},
        {"a spirit stone comes to light", MakeQuest(Wits, {Action(Default, StatReward(SpiritStones, 1))}),
         Read<SpiritStones>, 0, 1},
    };
    for (const RewardCase& c : cases) {
        SCOPED_TRACE(c.What);
        QuestMatch match;
        match.AddDeck(CardType::Follower, 3);
        match.AddCardRecord("Stray");
        Creature* hero = match.AddHero({0, 0}, {{Health, 2}, {Gold, 1}});
        const QuestInfo* record = match.AddQuest("Quest", c.Quest);
        match.StartQuests();
        const Quest* quest = match.Choose(hero, record);
        ASSERT_TRUE(quest);
        EXPECT_EQ(c.Read(hero), c.Before);
        match.StepOnto(hero, quest->Tile());
        match.Resolve(0);
        EXPECT_EQ(c.Read(hero), c.After);
        for (const CreatureStatsType stat : {Health, Gold}) {
            const int told = quest->Resolution().StatChangeDictionary.Get(stat);
            EXPECT_TRUE(told == 0 || told == c.After - c.Before) << told;
        }
        ExpectEveryCardInOnePlace();
    }
}

struct OfferCase {
    const char* What;
    std::vector<QuestAction> Actions;
    std::vector<int> Offered;
};

TEST(QuestTest, OffersWhatCanBeDone) {
    QuestAction locked = Action(Unlockable);
    locked.Prerequisite.Type = QuestActionPrerequisiteType::EquippedCard;
    locked.Prerequisite.CardAssetId = GameDatabaseAssetId("Key");
    const OfferCase cases[] = {
        {"by kind", {Action(Unlockable), Action(QuestActionType::Test), Action(Default)}, {2, 1, 0}},
        {"not what needs a card that isn't equipped", {locked, Action(QuestActionType::Test)}, {1}},
        {"not what the hero can't pay for",
         {CostlyAction(StatReward(Gold, -3)), CostlyAction(StatReward(Gold, -2))},
         {1}},
        {"not what would give a card that there isn't",
         {Action(Default, CardReward(CardType::Treasure)), Action(Default)},
         {1}},
    };
    for (const OfferCase& c : cases) {
        SCOPED_TRACE(c.What);
        QuestMatch match;
        Creature* hero = match.AddHero({0, 0}, {{Gold, 2}});
        const QuestInfo record = MakeQuest(Wits, c.Actions);
        match.StartQuests();
        Quest quest(&record, hero->Hero()->Player(), TestMatch::Tile({1, 0}));
        quest.SetupPotentialActions(3);
        std::vector<int> offered;
        for (const QuestAction* action : quest.PotentialActionList())
            offered.push_back(int(action - record.Actions.data()));
        EXPECT_EQ(offered, c.Offered);
    }
}

TEST(QuestTest, EveryPeerOffersTheSameChoice) {
    QuestMatch match;
    Creature* hero = match.AddHero({0, 0});
    match.AddHero({1, 0});
    match.StartQuests();
    const QuestInfo record = MakeQuest(Wits, std::vector(8, Action(Default)));
    Quest quest(&record, hero->Hero()->Player(), TestMatch::Tile({1, 0}));
    std::vector<std::vector<const QuestAction*>> offers;
    for (const PlayerId authority : {PlayerId::Player1, PlayerId::Player2}) {
        match->NetworkGameEventManager()->SetAuthority(authority);
        match->SyncRandom().Reinitialise(5);
        match->GameplayRandom().Next();
        quest.SetupPotentialActions(3);
        offers.push_back(quest.PotentialActionList());
    }
    EXPECT_EQ(offers[0].size(), 3u);
    EXPECT_EQ(offers[0], offers[1]);
}

TEST(QuestTest, TheTestedStatDecidesHowOftenATestIsPassed) {
    QuestMatch match;
    const QuestInfo record = MakeQuest(Wits);
    const QuestAction test = Action(QuestActionType::Test);
    const auto countPassed = [&](int wits) {
        const Creature* hero = match.AddHero({0, 0}, {{Wits, wits}});
        int passed = 0;
        for (int roll = 0; roll < 1000; ++roll)
            passed += test.SelectQuestOutcome(record, hero->CreatureStats()) == &test.TestSuccessOutcome;
        return passed;
    };
    EXPECT_EQ(countPassed(0), 0);
    EXPECT_NEAR(countPassed(3), 450, 50);
    EXPECT_EQ(countPassed(9), 1000);
}

TEST(QuestTest, AnAbortedEncounterCanBeMetAgain) {
    QuestMatch match;
    match.AddDeck(CardType::Follower, 3);
    Creature* hero = match.AddHero({0, 0});
    const QuestInfo* record =
        match.AddQuest("Quest", MakeQuest(Wits, {Action(Default, CardReward(CardType::Follower))}));
    match.StartQuests();
    Quest* quest = match.Choose(hero, record);
    ASSERT_TRUE(quest);
    match.StepOnto(hero, quest->Tile());
    EXPECT_EQ(CardsInDeck(hero), 2);
    Game::Instance()->AbortCurrentGameFlow(SimpleTransaction::Create());
    match.Settle();
    EXPECT_FALSE(match->QuestManager()->EncounteringQuest());
    EXPECT_EQ(CardsInDeck(hero), 3);
    quest->ResolveQuestOutcome(SimpleTransaction::Create([] { FAIL() << "An answer that comes too late"; }));
    match.StepOnto(hero, quest->Tile());
    match.Resolve(0);
    EXPECT_EQ(CardsInHand(hero), 1);
}

TEST(QuestTest, OnlyItsOwnPeerDecidesForAHero) {
    QuestMatch match;
    Creature* hero = match.AddHero({0, 0});
    const QuestInfo* record = match.AddQuest("Quest", MakeQuest(Wits));
    match.StartQuests();
    Game::Instance()->SetLocalPlayerId(PlayerId::Player2);
    EXPECT_FALSE(match.Choose(hero, record));
    Game::Instance()->SetLocalPlayerId(PlayerId::Player1);
    const Quest* quest = match.Choose(hero, record);
    ASSERT_TRUE(quest);

    match.StepOnto(hero, quest->Tile());
    Game::Instance()->SetLocalPlayerId(PlayerId::Player2);
    NetworkGameEvents::CompleteActiveQuest::SendPeer(0, QuestOutcomeTestResult::Success);
    EXPECT_EQ(match->QuestManager()->EncounteringQuest(), quest);
    Game::Instance()->SetLocalPlayerId(PlayerId::Player1);
    NetworkGameEvents::CompleteActiveQuest::SendPeer(7, QuestOutcomeTestResult::Success);
    EXPECT_FALSE(match->QuestManager()->EncounteringQuest()) << "Without the action's own reward";
}

TEST(QuestTest, NobodyCanClaimMoreThanTheQuestGives) {
    QuestMatch match;
    Creature* hero = match.AddHero({0, 0});
    const QuestInfo* record = match.AddQuest(
        "Quest", MakeQuest(Wits, {Action(Default, StatReward(Gold, 4))}, StatReward(Fight, 1)));
    match.StartQuests();
    const Quest* quest = match.Choose(hero, record);
    ASSERT_TRUE(quest);
    match.StepOnto(hero, quest->Tile());
    QuestResolution claim;
    claim.StatChangeDictionary = {{Prestige, 100}, {Gold, 100}, {SpiritStones, 1}};
    NetworkGameEvents::ResolveQuest::SendPeer(claim);
    NetworkGameEvents::CompleteActiveQuest::SendPeer(0, QuestOutcomeTestResult::Success);
    EXPECT_FALSE(match->QuestManager()->EncounteringQuest());
    const CreatureStats& stats = *hero->CreatureStats();
    EXPECT_EQ(
        std::vector({stats.Prestige(), stats.Gold(), stats.SpiritStones(), stats.Wits(), stats.Fight()}),
        (std::vector{0, 4, 0, 3, 3}));
}

TEST(QuestTest, APeerThatPromisesItselfMoreGetsWhatTheQuestGives) {
    QuestMatch match;
    match.AddDeck(CardType::Follower, 3);
    match.AddDeck(CardType::Treasure, 3);
    Creature* hero = match.AddHero({0, 0});
    Player* rival = match.AddHero({1, 0})->Hero()->Player();
    const QuestInfo* record =
        match.AddQuest("Quest", MakeQuest(Wits, {Action(Default, CardReward(CardType::Follower))}));
    match.StartQuests();
    const Quest* quest = match.Choose(hero, record);
    ASSERT_TRUE(quest);
    match.StepOnto(hero, quest->Tile());

    const auto idsOf = [&](CardType type) {
        std::vector<InstanceId> ids;
        for (const CardNetworkInfo& card : match->DeckManager()->GetDeck(type)->GetDeckNetworkInfo())
            ids.push_back(card.InstanceId);
        return ids;
    };
    Card* held = match->DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("Follower"),
                                                           match->GenerateInstanceId());
    rival->AddCard(held, CardSource::Quest, CardDisplayState::Idle);
    QuestResolution greedy;
    greedy.CardRewardList = idsOf(CardType::Treasure);
    greedy.CardRewardList.push_back(held->InstanceId());
    for (const InstanceId id : idsOf(CardType::Follower)) greedy.CardRewardList.push_back(id);
    greedy.TemporaryCardRewardList.Add(match->GenerateInstanceId(), GameDatabaseAssetId("Treasure"));
    greedy.StatChangeDictionary = {{Prestige, 100}, {Wits, 7}};
    NetworkGameEvents::ResolveQuest::SendPeer(greedy);
    NetworkGameEvents::CompleteActiveQuest::SendPeer(0, QuestOutcomeTestResult::None);
    match.Settle();
    EXPECT_EQ(hero->CreatureStats()->Wits(), 3);
    EXPECT_EQ(hero->CreatureStats()->Prestige(), 0);
    ASSERT_EQ(CardsInHand(hero), 1);
    EXPECT_EQ(hero->Hero()->Player()->Cards().front()->Type(), CardType::Follower);
    ExpectEveryCardInOnePlace();
}

TEST(QuestTest, RequestsThatMakeNoSenseChangeNothing) {
    QuestMatch match;
    match.AddHero({0, 0});
    QuestInfo merchant = MakeQuest(Wits);
    merchant.Type = QuestType::Merchant;
    match.AddQuest("Merchant", merchant);
    match.StartQuests();
    Common::MessageLog<QuestManager::Message::SpawnQuestFailed, QuestManager::Message::SpawnQuest,
                       QuestManager::Message::ResolveQuest, QuestManager::Message::CompleteQuest>
        messages;
    NetworkGameEvents::ResolveQuest::SendPeer({});
    NetworkGameEvents::CompleteActiveQuest::SendPeer(0, QuestOutcomeTestResult::Success);
    EXPECT_TRUE(messages.Names.empty()) << "No quest is being encountered";
    const GameDatabaseAssetId unknown("Unknown");
    NetworkGameEvents::SpawnQuestRequest::SendPeer(PlayerId::Player1, unknown, {99, 99});
    NetworkGameEvents::SpawnQuestRequest::SendPeer(PlayerId::Player4, unknown, {0, 0});
    NetworkGameEvents::SpawnQuestRequest::SendPeer(PlayerId::Player1, GameDatabaseAssetId("Merchant"),
                                                   {1, 0});
    EXPECT_EQ(messages.Names, (std::vector<std::string>{"SpawnQuestFailed", "SpawnQuestFailed"}));
}

TEST(QuestTest, AQuestForPalaceEntryIsMetBeforeThePeril) {
    QuestMatch match({". . o ."});
    Creature* hero = match.AddHero({0, 0});
    QuestInfo authored =
        MakeQuest(Wits, {RiggedTest(QuestTestRigType::Succeed)}, Reward(QuestRewardType::PalaceEntry));
    authored.TileType = TileType::StoneCircle;
    const QuestInfo* record = match.AddQuest("Gate", authored);
    match.StartQuests();
    Tile* tile = TestMatch::Tile({2, 0});
    CardDefinition peril;
    peril.Action = CardAction::Peril;
    peril.PerilSymbols = {DiceSymbol::Sun};
    tile->AddPeril(match.AddCard(peril), hero->TurnTaker(), match->GenerateSyncInstanceId(), {});
    ASSERT_TRUE(match.Choose(hero, record));
    match.StepOnto(hero, tile);
    match.Resolve(0);
    EXPECT_FALSE(tile->HasPeril());
    EXPECT_FALSE(match->ActivePerilChallenge());
    EXPECT_EQ(match.QuestDataOf(hero)->CompletedQuests.size(), 1u);
}

TEST(QuestTest, ThePrologueHasQuestsOfItsOwn) {
    PrologueConfig prologue;
    prologue.PlayerSetups.push_back({.HeroAssetId = GameDatabaseAssetId("TestCreature"),
                                     .PrologueQuestsOnly = true,
                                     .GenerateInitialRumours = true});
    QuestMatch match({". . . . ."}, &prologue);
    const Creature* hero = match.AddHero({0, 0});
    match.AddQuest("Clan", MakeQuest(Wits));
    QuestInfo first = MakeQuest(Fight);
    first.Type = QuestType::PrologueQuest;
    first.PrologueSpawnPos = {3, 0};
    const QuestInfo* record = match.AddQuest("First", first);
    match.StartQuests();
    ASSERT_TRUE(match.QuestDataOf(hero)->HasRumours());
    EXPECT_EQ(match.QuestDataOf(hero)->CurrentRumours->size(), 1u);
    const Quest* quest = match.Choose(hero, record);
    ASSERT_TRUE(quest);
    EXPECT_EQ(quest->Tile()->MapPos(), first.PrologueSpawnPos);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
