#include "engine/cards/CardType.h"
#include "engine/records/PlayerGameplayRecord.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <set>

#include "engine/cards/Card.h"
#include "engine/cards/CardCost.h"
#include "engine/cards/CardEnums.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/records/Achievements.h"
#include "engine/records/PlayerAccoladesController.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum CreatureStatsType;

// The achievements that one player reaches, as they are announced.
class AchievementLog {
public:
    explicit AchievementLog(const Creature* hero) : _player(hero->Hero()->Player()) {
        _messages.Add<PlayerGameplayRecord::Message::AchievementSet>(this, &AchievementLog::OnSet);
    }
    int CountOf(std::string_view name) const {
        return int(std::ranges::count(_achievements, GameDatabaseAssetId(name)));
    }

private:
    void OnSet(Player* player, GameDatabaseAssetId achievement) {
        if (player == _player) _achievements.push_back(achievement);
    }

    const Player* _player;
    std::vector<GameDatabaseAssetId> _achievements;
    Common::MessageRegister _messages;
};

PlayerGameplayRecord& RecordOf(const Creature* hero) { return *hero->Hero()->Player()->GameplayRecord(); }

CardDefinition Definition(CardType type, CardAction action = CardAction::Instant) {
    CardDefinition definition;
    definition.Type = type;
    definition.Action = action;
    return definition;
}

struct Scene {
    TestMatch Match{{". . . .", " . . ."}};
    Creature* Hero = Match.AddHero({0, 0}, {{Gold, 5}, {Body, 9}, {Health, 5}});
    Creature* Rival = Match.AddHero({2, 0}, {{Gold, 5}, {Body, 9}, {Health, 5}});

    // The heroes' first health and items are not their doing, and so aren't recorded.
    Scene() {
        for (const Creature* creature : {Hero, Rival})
            static_cast<GameplayStatistics&>(RecordOf(creature)) = GameplayStatistics();
    }

    void Play(const CardDefinition& definition, Creature* target) {
        Player::Message::PlayCardOnCreature::Send(Hero->Hero()->Player(), Match.AddCard(definition), target,
                                                  nullptr);
    }
    void Lay(const CardDefinition& definition) {
        Player::Message::PlayCardAsPeril::Send(Hero->Hero()->Player(), Match.AddCard(definition),
                                               TestMatch::Tile({1, 0}), nullptr);
    }
    void Win(Creature* victim) {
        CombatResult result(Hero, victim, CombatResult::Result::Victory, CombatResult::Result::Defeat);
        Combat::Message::End::Send(&result);
    }
    void Change(CreatureStatsType stat, int amount, Creature* creature, Card* card = nullptr) {
        creature->CreatureStats()->ChangeStatRelative(stat, amount,
                                                      {.Effecter = Hero->CreatureStats(), .Card = card});
    }
};

struct CountCase {
    const char* What;
    std::function<void(Scene&)> Deed;
    int GameplayStatistics::*Count;
    int Expected;
};

using Statistics = GameplayStatistics;

const CountCase Counts[] = {
    {"a hero fallen in combat", [](Scene& s) { s.Win(s.Rival); }, &Statistics::HeroesKilledInCombat, 1},
    {"a bane fallen in combat",
     [](Scene& s) {
         s.Win(s.Match.AddBane({3, 0}));
     },
     &Statistics::BanesKilledInCombat, 1},
    {"a guard fallen in combat",
     [](Scene& s) {
         s.Win(s.Match.AddKingsGuard({3, 0}));
     },
     &Statistics::KingsGuardsKilledInCombat, 1},
    {"a spell", [](Scene& s) { s.Play(Definition(CardType::Spell), s.Rival); },
     &Statistics::NumberOfSpellCardsPlayed, 1},
    {"a friendly spell is diplomacy",
     [](Scene& s) {
         CardDefinition definition = Definition(CardType::Spell);
         definition.IsCooperative = true;
         s.Play(definition, s.Rival);
     },
     &Statistics::NumberOfSpellCardsPlayed, 0},
    {"a spell laid as a peril", [](Scene& s) { s.Lay(Definition(CardType::Spell, CardAction::Peril)); },
     &Statistics::NumberOfSpellPerilsPlayed, 1},
    {"gold earned", [](Scene& s) { s.Change(Gold, 3, s.Hero); }, &Statistics::GoldEarned, 3},
    {"gold spent", [](Scene& s) { s.Change(Gold, -3, s.Hero); }, &Statistics::GoldSpent, 3},
    {"gold paid for a card",
     [](Scene& s) {
         CardCost cost;
         cost.StatsType = Gold;
         cost.Value = 2;
         cost.Apply(s.Hero->Hero()->Player(), s.Match.AddCard(Definition(CardType::Spell)));
     },
     &Statistics::GoldSpent, 2},
    {"gold lost through a card isn't spent",
     [](Scene& s) { s.Change(Gold, -3, s.Hero, s.Match.AddCard(Definition(CardType::Trickery))); },
     &Statistics::GoldSpent, 0},
    {"another's gold", [](Scene& s) { s.Change(Gold, 3, s.Rival); }, &Statistics::GoldEarned, 0},
    {"rot gained from a spell",
     [](Scene& s) { s.Change(Rot, 2, s.Hero, s.Match.AddCard(Definition(CardType::Spell))); },
     &Statistics::AmountOfRotGainedFromSpells, 2},
    {"rot given", [](Scene& s) { s.Change(Rot, 2, s.Rival); }, &Statistics::AmountOfRotGivenToOthers, 2},
    {"Prestige given up for an attack on the King",
     [](Scene& s) {
         s.Change(Prestige, 7, s.Hero);
         s.Hero->Hero()->PreCombat(s.Match.AddKing());
     },
     &Statistics::PrestigeLostToKing, 7},
    {"others healed", [](Scene& s) { s.Change(Health, 2, s.Rival); }, &Statistics::NumberOfWoundsHealed, 2},
    {"corruption", [](Scene& s) { s.Change(Rot, 5, s.Hero); }, &Statistics::NumberOfTimesCorrupted, 1},
    {"a tile walked",
     [](Scene& s) {
         s.Match.GiveTurn(s.Hero);
         s.Match.MoveTo(s.Hero, {1, 0});
     },
     &Statistics::NumberOfTilesWalkedAcross, 1},
};

TEST(GameplayRecordTest, CountsWhatItsPlayerDoes) {
    for (const CountCase& c : Counts) {
        SCOPED_TRACE(c.What);
        Scene scene;
        c.Deed(scene);
        EXPECT_EQ(RecordOf(scene.Hero).*c.Count, c.Expected);
    }
}

TEST(GameplayRecordTest, AKillCountsForTheKillerAndItsCard) {
    Scene scene;
    for (int kills = 1; kills <= 5; ++kills) {
        AchievementLog achievements(scene.Hero);
        scene.Change(Health, -9, scene.Rival, scene.Match.AddCard(Definition(CardType::Spell)));
        scene.Match.Settle();
        EXPECT_EQ(RecordOf(scene.Hero).NumberOfHeroKills(), kills);
        EXPECT_EQ(RecordOf(scene.Hero).NumberOfSpellKills, kills);
        EXPECT_EQ(RecordOf(scene.Rival).NumberOfDeaths, kills);
        EXPECT_EQ(achievements.CountOf(Achievement::SameHeroKilledAgain), kills == 5);
    }
    EXPECT_EQ(RecordOf(scene.Hero).NumberOfDeaths, 0);
}

TEST(GameplayRecordTest, AStolenFollowerIsWonBack) {
    Scene scene;
    AchievementLog achievements(scene.Hero);
    Card* card = scene.Match.AddCard(Definition(CardType::Follower, CardAction::Follower));
    const auto equip = [&] { Creature::Message::EquipCard::Send(scene.Hero, card, 0, nullptr); };
    equip();
    EXPECT_EQ(RecordOf(scene.Hero).NumberOfFollowersEquipped, 1);
    Creature::Message::UnequipCard::Send(scene.Hero, card, UnequippedCardDestination::Stolen, 0, nullptr);
    EXPECT_EQ(RecordOf(scene.Hero).NumberOfFollowersEquipped, 0);
    EXPECT_EQ(achievements.CountOf(Achievement::FollowerWonBack), 0);
    equip();
    EXPECT_EQ(achievements.CountOf(Achievement::FollowerWonBack), 1);
}

TEST(GameplayRecordTest, TheEndOfAMatchBringsAchievements) {
    struct EndCase {
        bool IsWinner;
        VictoryType Victory;
        int Deaths;
        int Defeats, Prestiges, Deathless;
    };
    for (const EndCase& c : {EndCase{true, VictoryType::DefeatKing, 0, 1, 0, 1},
                             {true, VictoryType::Prestige, 1, 0, 1, 0},
                             {false, VictoryType::DefeatKing, 0, 0, 0, 0}}) {
        Scene scene;
        AchievementLog achievements(scene.Hero);
        RecordOf(scene.Hero).NumberOfDeaths = c.Deaths;
        RecordOf(scene.Hero).ConfigurePostGameResults(c.IsWinner, c.Victory);
        EXPECT_EQ(achievements.CountOf(Achievement::WonByKillingKing), c.Defeats);
        EXPECT_EQ(achievements.CountOf(Achievement::WonByPrestige), c.Prestiges);
        EXPECT_EQ(achievements.CountOf(Achievement::WonByPrestigeLate), 0) << "On the first day";
        EXPECT_EQ(achievements.CountOf(Achievement::WonWithoutDying), c.Deathless);
    }
}

struct AccoladeCase {
    AccoladeType Accolade;
    int GameplayStatistics::*Count;
    int First, Second;
    int Holder;  // 0 for nobody
};

constexpr AccoladeCase Accolades[] = {
    {AccoladeType::MostHeroesKilledInCombat, &Statistics::HeroesKilledInCombat, 2, 2, 1},
    {AccoladeType::MostHeroesKilledInCombat, &Statistics::HeroesKilledInCombat, 2, 3, 2},
    {AccoladeType::MostGoldEarned, &Statistics::GoldEarned, 0, 0, 0},
    {AccoladeType::MoreThan4SettlementsHeldAtAnyPoint, &Statistics::ConcurrentSettlementsCaptured, 3, 4, 2},
    {AccoladeType::MoreThan4SettlementsHeldAtAnyPoint, &Statistics::ConcurrentSettlementsCaptured, 3, 3, 0},
    {AccoladeType::EquippedThreeOrMoreFollowers, &Statistics::NumberOfFollowersEquipped, 2, 3, 2},
    {AccoladeType::LeastGoldSpent, &Statistics::GoldSpent, 0, 7, 2},
    {AccoladeType::LeastGoldSpent, &Statistics::GoldSpent, 6, 7, 1},
    {AccoladeType::ZeroDeaths, &Statistics::NumberOfDeaths, 1, 0, 2},
    {AccoladeType::CooperativeCardsPlayedMoreThanTwice, &Statistics::NumberOfDiplomaticCardsPlayed, 2, 3, 2},
};

TEST(AccoladesTest, GoToWhoDidMost) {
    for (const AccoladeCase& c : Accolades) {
        SCOPED_TRACE(NameOf(c.Accolade));
        Scene scene;
        PlayerGameplayRecord& first = RecordOf(scene.Hero);
        PlayerGameplayRecord& second = RecordOf(scene.Rival);
        first.*c.Count = c.First;
        second.*c.Count = c.Second;
        PlayerAccoladesController().ConfigurePlayerAccolades(scene.Match->Players());
        EXPECT_EQ(std::ranges::count(first.Accolades, c.Accolade), c.Holder == 1);
        EXPECT_EQ(std::ranges::count(second.Accolades, c.Accolade), c.Holder == 2);
    }
}

TEST(AccoladesTest, NobodyGoesWithoutAndFourAreShown) {
    Scene scene;
    PlayerGameplayRecord& idle = RecordOf(scene.Hero);
    PlayerGameplayRecord& busy = RecordOf(scene.Rival);
    idle.NumberOfDeaths = idle.HeroesKilledInCombat = 1;
    idle.NumberOfSpellCardsPlayed = idle.NumberOfTrickeryCardsPlayed = 1;
    busy.NumberOfDeaths = busy.HeroesKilledInCombat = busy.GoldEarned = 2;
    busy.NumberOfWoundsHealed = busy.GoldSpent = 1;
    PlayerAccoladesController().ConfigurePlayerAccolades(scene.Match->Players());
    EXPECT_EQ(idle.Accolades, std::vector{AccoladeType::Squire});
    EXPECT_EQ(busy.Accolades.size(), 7u);
    const std::vector<AccoladeType> shown = busy.AccoladesListForDisplay();
    EXPECT_EQ(std::set(shown.begin(), shown.end()).size(), 4u);
    EXPECT_EQ(busy.AccoladesListForDisplay(), shown) << "every peer shows the same";
    EXPECT_EQ(idle.AccoladesListForDisplay(), idle.Accolades);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
