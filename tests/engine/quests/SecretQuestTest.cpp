#include <gtest/gtest.h>

#include "engine/board/TileStateData.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/quests/EncounterAppearanceRequirement.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "tests/engine/quests/QuestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum CreatureStatsType;

// Certain to appear in a forest.
QuestInfo SecretQuest(EncounterAppearanceRequirementType type,
                      EncounterDisappearCondition disappears = EncounterDisappearCondition::None) {
    QuestInfo quest;
    quest.Type = QuestType::Encounter;
    quest.EncounterDisappearConditions = disappears;
    quest.AppearanceRequirement.Type = type;
    quest.AppearanceRequirement.Phase = PhaseType::Both;
    quest.AppearanceRequirement.TileType = TileType::Forest;
    quest.AppearanceRequirement.SpawnChance = 1;
    quest.AppearanceRequirement.MaxAppearances = 2;
    return quest;
}

// Who has earned what, in order.
struct EarnedAchievements {
    std::vector<std::pair<const Player*, GameDatabaseAssetId>> List;

    EarnedAchievements() {
        _messages.Add<PlayerGameplayRecord::Message::AchievementSet>(this, &EarnedAchievements::OnSet);
    }

private:
    void OnSet(Player* player, GameDatabaseAssetId achievement) { List.emplace_back(player, achievement); }

    Common::MessageRegister _messages;
};

void StartPhase(QuestMatch& match, PhaseType phase = PhaseType::Day) {
    TurnManager::Message::PhaseStart::Send(phase, true);
    match.Settle();
}

Quest* SecretQuestAt(Pos pos) {
    return BaseGame::Instance()->QuestManager()->CheckTileForSecretQuest(TestMatch::Tile(pos));
}

TEST(SecretQuestTest, AppearsOnlyWhereItsConditionsHold) {
    struct AppearanceCase {
        const char* What;
        void (*Change)(EncounterAppearanceRequirement& requirement);
        int HeroHealth;
        bool Appears;
    };
    const AppearanceCase cases[] = {
        {"certain", [](auto&) {}, 5, true},
        {"impossible", [](auto& r) { r.SpawnChance = 0; }, 5, false},
        {"by day only", [](auto& r) { r.Phase = PhaseType::Day; }, 5, false},
        {"used up", [](auto& r) { r.MaxAppearances = 0; }, 5, false},
        {"elsewhere", [](auto& r) { r.TileType = TileType::Swamp; }, 5, false},
        {"for the dying, met healthy",
         [](auto& r) {
             r.AdditionalRequirementDelegateType = EncounterAppearanceAdditionalRequirement::OneHealthLeft;
         },
         5, false},
        {"for the dying",
         [](auto& r) {
             r.AdditionalRequirementDelegateType = EncounterAppearanceAdditionalRequirement::OneHealthLeft;
         },
         1, true},
    };
    for (const AppearanceCase& c : cases) {
        SCOPED_TRACE(c.What);
        QuestMatch match({"..f"});
        Creature* hero = match.AddHero({0, 0}, {{Health, c.HeroHealth}});
        QuestInfo quest = SecretQuest(EncounterAppearanceRequirementType::OnEnterTile);
        c.Change(quest.AppearanceRequirement);
        match.AddQuest("Secret", quest);
        match.StartQuests();
        match.StepOnto(hero, TestMatch::Tile({2, 0}));
        EXPECT_EQ(match->QuestManager()->EncounteringQuest() != nullptr, c.Appears);
        if (c.Appears) match.Resolve(0);
        EXPECT_FALSE(SecretQuestAt({2, 0})) << "It goes when the encounter ends";
    }
}

TEST(SecretQuestTest, StaysForOtherHeroesUntilItsTimeIsOver) {
    QuestMatch match({"..f"});
    Creature* first = match.AddHero({0, 0});
    Creature* second = match.AddHero({0, 0});
    QuestInfo info = SecretQuest(EncounterAppearanceRequirementType::OnPhaseStart,
                                 EncounterDisappearCondition::OnPhaseStart);
    info.EncounterAchievementAssetId = GameDatabaseAssetId("ACH_SECRET");
    match.AddQuest("Secret", info);
    match.StartQuests();
    StartPhase(match);
    const Tile* tile = TestMatch::Tile({2, 0});
    const Quest* quest = SecretQuestAt({2, 0});
    ASSERT_TRUE(quest);
    const EarnedAchievements earned;
    for (Creature* hero : {first, second}) {
        match.StepOnto(hero, tile);
        // The second hero's player is a computer, which resolves the quest itself.
        if (match->QuestManager()->EncounteringQuest()) match.Resolve(0);
        EXPECT_TRUE(quest->HasBeenVisitedByPlayer(hero->Hero()->Player()));
        hero->SetMapPos({0, 0});
        EXPECT_EQ(SecretQuestAt({2, 0}), quest);
        EXPECT_FALSE(
            match->QuestManager()->CheckTileForValidSecretQuestForPlayer(hero->Hero()->Player(), tile));
    }
    const std::vector<std::pair<const Player*, GameDatabaseAssetId>> both{
        {first->Hero()->Player(), info.EncounterAchievementAssetId},
        {second->Hero()->Player(), info.EncounterAchievementAssetId}};
    EXPECT_EQ(earned.List, both);
    StartPhase(match, PhaseType::Night);
    EXPECT_FALSE(SecretQuestAt({2, 0})) << "It has been met as often as it may";
}

TEST(SecretQuestTest, ATagServesOneAppearance) {
    QuestMatch match({"f.f"});
    Creature* hero = match.AddHero({1, 0});
    QuestInfo quest = SecretQuest(EncounterAppearanceRequirementType::OnPhaseStart,
                                  EncounterDisappearCondition::AfterEncounter);
    quest.AppearanceRequirement.RequiredSpawnTag = SecretEncounterSpawnTag::BlackMarketBroker;
    match.AddQuest("Secret", quest);
    match.StartQuests();
    StartPhase(match);
    EXPECT_FALSE(SecretQuestAt({0, 0}) || SecretQuestAt({2, 0}));

    Tile* tagged = TestMatch::Tile({2, 0});
    tagged->SetSecretEncounterSpawnTag(SecretEncounterSpawnTag::BlackMarketBroker);
    for (const PhaseType phase : {PhaseType::Day, PhaseType::Night}) StartPhase(match, phase);
    ASSERT_TRUE(SecretQuestAt({2, 0}));
    match.StepOnto(hero, tagged);
    match.Resolve(0);
    EXPECT_FALSE(SecretQuestAt({2, 0}));
    EXPECT_EQ(tagged->StateData()->SecretEncounterSpawnTag, SecretEncounterSpawnTag::None);
}

TEST(SecretQuestTest, TheDoctorNeedsHisCard) {
    for (const bool hasCard : {false, true}) {
        QuestMatch match({"..f"});
        match.Config().SecretQuestEncounterConfig = {GameDatabaseAssetId("Doctor"),
                                                     GameDatabaseAssetId("Follower")};
        match.AddDeck(CardType::Follower, 2);
        Creature* hero = match.AddHero({0, 0});
        match.AddQuest("Doctor", SecretQuest(EncounterAppearanceRequirementType::OnEnterTile));
        match.StartQuests();
        if (hasCard) CardReward("Follower").ChooseAndExcludeRewardCard();
        match.StepOnto(hero, TestMatch::Tile({2, 0}));
        EXPECT_EQ(match->QuestManager()->EncounteringQuest() != nullptr, hasCard);
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
