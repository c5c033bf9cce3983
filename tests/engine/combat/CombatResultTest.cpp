#include "engine/cards/CardType.h"
#include "engine/combat/CombatResult.h"

#include <gtest/gtest.h>

#include "engine/ai/planning/CombatForecast.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Effect = SimplePersistentEffectType;
using Result = CombatResult::Result;

class CombatResultTest : public testing::Test {
protected:
    CombatResultTest() {
        for (const auto& [level, threshold] : {std::pair{OverkillLevel::None, -100},
                                               {OverkillLevel::KillingBlow, 0},
                                               {OverkillLevel::Overkill, 1},
                                               {OverkillLevel::Slaughter, 2}}) {
            OverkillLevelConfig config;
            config.Level = level;
            config.Threshold = threshold;
            Match.Config().OverkillConfig._levelConfigs.push_back(config);
        }
    }

    static void Grant(Creature* creature, Effect type) {
        StatusEffectConfig config;
        config.Type = PersistentEffectType::SimpleEffect;
        config.SimpleEffectType = type;
        creature->AddStatusEffect(config);
    }

    void GiveSquire(Creature* creature) {
        CardDefinition squire;
        squire.Type = CardType::Follower;
        squire.Effects.emplace_back().Type = CardEffectType::StatusEffect;
        squire.Effects.front().StatusEffectConfig.emplace().Type = PersistentEffectType::SimpleEffect;
        squire.Effects.front().StatusEffectConfig->SimpleEffectType = Effect::Squire;
        squire.Effects.front().StatusEffectConfig->ExpiryConditions = {{StatusEffectExpiryType::Unequip, 0}};
        squire.Action = CardAction::Follower;
        Card* card = Match.AddCard(squire);
        creature->EquipCard(card, {}, creature->PrecalculateCardEffects(card, Match->SyncRandom()), -1,
                            SimpleTransaction::Create());
    }

    // H hits, P pierces, X is poisoned, B blocks, R reflects.
    static DiceRollConfig* Pool(Creature* creature, std::string_view dice) {
        auto resolver =
            std::make_unique<DiceRollResolver>(creature, nullptr, PhaseType::Day, SymbolResolver());
        for (const char die : dice) {
            using enum DiceResolution;
            const DiceResolution resolution = die == 'H'   ? Hit
                                              : die == 'P' ? Pierce
                                              : die == 'X' ? Poison
                                              : die == 'B' ? Block
                                                           : Reflect;
            resolver->PushResolution({DiceSymbol::Sword, resolution, -1, RollResolveType::Rolled});
        }
        return BaseGame::Instance()->Objects().New<DiceRollConfig>(creature, std::move(resolver), true);
    }

    TestMatch Match{{". . . .", " . . .", ". . . ."}};
    Creature* Attacker = Match.AddHero(TestMatch::At(0, 0));
    Creature* Defender = Match.AddHero(TestMatch::At(1, 0));
};

TEST_F(CombatResultTest, DiceMeetInOrder) {
    const struct {
        std::string_view AttackerDice, DefenderDice;
        int AttackerDamage, DefenderDamage;
    } cases[] = {
        {"HH", "B", 0, 1},   // the first hit is blocked
        {"P", "B", 0, 1},    // a pierce goes through
        {"P", "R", 0, 0},    // but not through a reflect
        {"H", "R", 1, 0},    // a reflected hit strikes back
        {"HB", "R", 0, 0},   // and can be blocked
        {"HB", "RH", 1, 0},  // by a shield that is then gone
        {"X", "B", 0, 0},    // poison is blocked like a hit
        {"HHB", "HHB", 1, 1}, {"", "PH", 2, 0},
    };
    for (const auto& testCase : cases) {
        CombatResult result(Attacker, Defender);
        result.QuickBattleResolution(Pool(Attacker, testCase.AttackerDice),
                                     Pool(Defender, testCase.DefenderDice));
        EXPECT_EQ(result.GetDamageTaken(Attacker), testCase.AttackerDamage)
            << testCase.AttackerDice << " against " << testCase.DefenderDice;
        EXPECT_EQ(result.GetDamageTaken(Defender), testCase.DefenderDamage)
            << testCase.AttackerDice << " against " << testCase.DefenderDice;
    }
}

TEST_F(CombatResultTest, PoisonStaysInAWoundUnlessTheVictimIsImmune) {
    Match.Config().DefaultSpecialStatusEffectConfigs.PoisonedConfig.emplace().Type =
        PersistentEffectType::SpecialStatus;
    Match.Config().DefaultSpecialStatusEffectConfigs.PoisonedConfig->SpecialStatusTypes = {
        SpecialStatusType::Poisoned};
    Grant(Attacker, Effect::PoisonImmunity);
    CombatResult result(Attacker, Defender);
    result.QuickBattleResolution(Pool(Attacker, "X"), Pool(Defender, "X"));
    for (Creature* victim : {Attacker, Defender}) {
        result.ApplyDamageAndEffects(victim, victim == Attacker ? Defender : Attacker);
        EXPECT_EQ(victim->CreatureStats()->Health(), 4);
        EXPECT_EQ(victim->HasActiveStatus(SpecialStatusType::Poisoned), victim == Defender);
    }
}

TEST_F(CombatResultTest, BerserkersLeaveTheirVictimNoDice) {
    const struct {
        Effect Type;
        std::string_view AttackerDice;
        int AttackerDamage;
    } cases[] = {{Effect::None, "HHHHHHH", 2},
                 {Effect::Berserker, "HHHHHH", 2},
                 {Effect::Berserker, "HHHHHHH", 0},
                 {Effect::Berserker_alt, "HHHH", 2},
                 {Effect::Berserker_alt, "HHHHH", 0}};
    for (const auto& testCase : cases) {
        Creature* attacker = Match.AddBane(TestMatch::At(0, 1));
        if (testCase.Type != Effect::None) Grant(attacker, testCase.Type);
        CombatResult result(attacker, Defender);
        result.QuickBattleResolution(Pool(attacker, testCase.AttackerDice), Pool(Defender, "HH"));
        EXPECT_EQ(result.GetDamageTaken(attacker), testCase.AttackerDamage) << testCase.AttackerDice;
    }
}

TEST_F(CombatResultTest, DamageDecides) {
    const struct {
        int AttackerDamage, DefenderDamage;
        Result AttackerResult, DefenderResult;
    } cases[] = {{0, 0, Result::Undecided, Result::Undecided}, {2, 1, Result::Lose, Result::Win},
                 {1, 2, Result::Win, Result::PushedBack},      {5, 4, Result::Defeat, Result::Victory},
                 {4, 5, Result::Victory, Result::Defeat},      {5, 6, Result::BothDead, Result::BothDead}};
    for (const auto& testCase : cases) {
        CombatResult result(Attacker, Defender);
        result.AddDamageToCreature(Attacker, testCase.AttackerDamage);
        result.AddDamageToCreature(Defender, testCase.DefenderDamage);
        result.Resolve({}, {});
        EXPECT_EQ(result.GetResult(CombatRole::Attacker), testCase.AttackerResult)
            << testCase.AttackerDamage << " to " << testCase.DefenderDamage;
        EXPECT_EQ(result.GetResult(CombatRole::Defender), testCase.DefenderResult)
            << testCase.AttackerDamage << " to " << testCase.DefenderDamage;
    }
}

TEST_F(CombatResultTest, ABeatenDefenderRetreatsIfItCan) {
    Creature* cornered = Match.AddBane(TestMatch::At(3, 0));
    Creature* steadfast = Match.AddBane(TestMatch::At(1, 1));
    Grant(steadfast, Effect::NeverRetreat);
    Creature* king = Match.AddKing();
    const struct {
        Creature* Loser;
        Pos AttackerPos;
        Result AttackerResult, DefenderResult;
    } cases[] = {{Defender, TestMatch::At(0, 0), Result::Win, Result::PushedBack},
                 {cornered, TestMatch::At(2, 0), Result::Victory, Result::Routed},
                 {steadfast, TestMatch::At(0, 1), Result::Lose, Result::Lose},
                 {king, TestMatch::At(0, 1), Result::Lose, Result::Lose}};
    for (const auto& testCase : cases) {
        Attacker->SetMapPos(testCase.AttackerPos);
        CombatResult result(Attacker, testCase.Loser);
        result.AddDamageToCreature(testCase.Loser, 1);
        EXPECT_EQ(result.IsDefenderCornered(false), testCase.DefenderResult == Result::Routed);
        result.Resolve({}, {});
        EXPECT_EQ(result.GetResult(Attacker), testCase.AttackerResult) << testCase.Loser->ToString();
        EXPECT_EQ(result.GetResult(testCase.Loser), testCase.DefenderResult) << testCase.Loser->ToString();
    }
}

TEST_F(CombatResultTest, AnEvadingThiefEscapesWithACard) {
    StatusEffectConfig evades;
    evades.Type = PersistentEffectType::SpecialStatus;
    evades.SpecialStatusTypes = {SpecialStatusType::Evade};
    Defender->AddStatusEffect(evades);
    Grant(Defender, Effect::StealCardOnEvade);
    Card* card = Match.AddCard({}, Attacker);
    CombatResult result(Attacker, Defender);
    result.Resolve({}, {});
    EXPECT_TRUE(result.DefenderEvaded());
    EXPECT_EQ(result.GetResult(Defender), Result::PushedBack);
    EXPECT_EQ(Defender->Hero()->Player()->Cards(), std::vector{card});
    EXPECT_TRUE(Attacker->Hero()->Player()->Cards().empty());
}

TEST_F(CombatResultTest, ASquireTakesTheDeadlyBlow) {
    for (const auto& [struck, saved] : {std::pair(Defender, Result::PushedBack), {Attacker, Result::Lose}}) {
        GiveSquire(struck);
        for (const Result expected : {saved, Result::Defeat}) {
            CombatResult result(Attacker, Defender);
            result.AddDamageToCreature(struck, 9);
            result.Resolve({}, {});
            EXPECT_EQ(result.GetResult(struck), expected);
            EXPECT_TRUE(struck->EquippedFollowers().empty());
        }
    }
}

TEST_F(CombatResultTest, AForecastKnowsThatWhoIsSavedByASquireGivesWay) {
    using Stat = CreatureStatsType;
    for (const auto& [fighter, fight, health] : {std::tuple(Attacker, 30, 90), {Defender, 40, 1}}) {
        fighter->CreatureStats()->InitializeStat(Stat::Fight, fight);
        for (const Stat stat : {Stat::Body, Stat::Health})
            fighter->CreatureStats()->InitializeStat(stat, health);
    }
    GiveSquire(Defender);
    const CombatForecast forecast = CombatForecast::Of(*Attacker, *Defender);
    EXPECT_LT(forecast.ChanceToKillAndLive, 0.01);
    EXPECT_GT(forecast.ChanceToDriveBack, 0.95) << "however many wounds the attacker takes";
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
