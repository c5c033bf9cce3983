#include "engine/cards/Card.h"

#include <gtest/gtest.h>

#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffectConfig.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Stat = CreatureStatsType;

CardDefinition Costing(CardCostType type, Stat stat, int value) {
    CardDefinition definition;
    definition.AssetIdString = "Costly";
    definition.Cost = {type, stat, value};
    return definition;
}

StatusEffectConfig BloodCasting() {
    StatusEffectConfig config;
    config.Type = PersistentEffectType::SimpleEffect;
    config.SimpleEffectType = SimplePersistentEffectType::BloodCasting;
    return config;
}

class CardTest : public testing::Test {
protected:
    TestMatch Match;
    Creature* Owner = Match.AddHero({0, 0});
    CreatureStats* Stats = Owner->CreatureStats();
};

TEST_F(CardTest, TargetFlagsLeaveOutWhatIsIgnored) {
    CardDefinition definition;
    definition.TargetType = CardTargetType::Tile;
    EXPECT_FALSE(Card(definition).HasTargetTypeFlag(CardTargetType::EmptyTile, CardTargetType::Tile));
    definition.TargetType = CardTargetType::EmptyTile;
    EXPECT_TRUE(Card(definition).HasTargetTypeFlag(CardTargetType::EmptyTile, CardTargetType::Tile));
    definition.TargetType = CardTargetType::CreatureAndTile;
    EXPECT_TRUE(Card(definition).HasTargetTypeFlag(CardTargetType::Creature));
}

TEST_F(CardTest, CopiesHaveSymbolsOfTheirOwn) {
    const Card* cardTemplate = Match.AddRecord(Card());
    Card first(*cardTemplate, InstanceId(1), false), second(*cardTemplate, InstanceId(2), false);
    first.ChangeSymbolPermanently(DiceSymbol::Sun);
    EXPECT_EQ(first.Symbol(), DiceSymbol::Sun);
    EXPECT_EQ(second.Symbol(), DiceSymbol::Rot);
    EXPECT_EQ(cardTemplate->Symbol(), DiceSymbol::Rot);
    first.ChangeSymbolTemporarily(DiceSymbol::Moon);
    first.ChangeSymbolTemporarily(Owner);
    EXPECT_EQ(first.Symbol(), DiceSymbol::Sun);
    EXPECT_EQ(cardTemplate->ToString(), "[Card (IN DB): Asset: type:Follower isTemp:False]");
}

TEST_F(CardTest, PayingNeverOwesPrestige) {
    Stats->SetStat(Stat::Prestige, 1);
    Card* card = Match.AddCard(Costing(CardCostType::Cost, Stat::Prestige, 3));
    EXPECT_FALSE(card->CanAfford(Owner->Hero()));
    const CardCost::Payment payment = card->Cost().Apply(Owner->Hero()->Player(), card);
    EXPECT_EQ(payment.StatPaidInfo.Change, -1);
    EXPECT_EQ(payment.StatPaidInfo.UnclampedChange, -3);
    EXPECT_EQ(Stats->Prestige(), 0);
}

TEST_F(CardTest, ADiscountAboveThePricePaysNobody) {
    StatusEffectConfig discount;
    discount.Type = PersistentEffectType::CardCostEffect;
    discount.ChangeCardCostDelegateType = StatusEffectChangeCardCostDelegateType::ReduceSpellsBy1;
    Owner->AddStatusEffect(discount);
    CardDefinition spell = Costing(CardCostType::Cost, Stat::Magic, 0);
    spell.Type = CardType::Spell;
    EXPECT_EQ(Match.AddCard(spell)->GetCurrentCostValue(Owner->Hero()), 0);
}

TEST_F(CardTest, AllOfAStatMayBeTheCost) {
    Stats->SetStat(Stat::Gold, 4);
    Card* card = Match.AddCard(Costing(CardCostType::ConsumeAll, Stat::Gold, 0));
    EXPECT_EQ(card->GetCurrentCostValue(nullptr), -1);
    card->Cost().Apply(Owner->Hero()->Player(), card);
    EXPECT_EQ(Stats->Gold(), 0);
}

// A card that was on its way when its player died.
TEST_F(CardTest, WhatTheDeadPayForDoesNotKillThemAgain) {
    Stats->SetStat(Stat::Gold, 4);
    Stats->SetStat(Stat::Health, 0);
    Card* card = Match.AddCard(Costing(CardCostType::Cost, Stat::Gold, 1));
    EXPECT_FALSE(card->Cost().Apply(Owner->Hero()->Player(), card).CardCostKilledUs);
    EXPECT_EQ(Stats->Gold(), 3);
}

TEST_F(CardTest, BloodPaysForMissingMagic) {
    Stats->SetStat(Stat::Magic, 1);
    Card* card = Match.AddCard(Costing(CardCostType::Cost, Stat::Magic, 3));
    EXPECT_FALSE(card->CanAfford(Owner->Hero()));

    Owner->AddStatusEffect(BloodCasting());
    EXPECT_TRUE(card->CanAfford(Owner->Hero()));
    EXPECT_FALSE(card->Cost().Apply(Owner->Hero()->Player(), card).CardCostKilledUs);
    EXPECT_EQ(Stats->Health(), 3);
    EXPECT_EQ(Stats->Magic(), 0);
}

TEST(CardPriceTest, PayingTakesTheHealthThatWasForetold) {
    enum Burden { None, IsSpiritWalker, IsInkwellOwner };
    struct Case {
        Burden Bears;
        char Ground;
        int Rot;
        CardCost Cost;
        int Health;
    };
    const CardCost twoRot{CardCostType::Gain, Stat::Rot, 2}, threeMagic{CardCostType::Cost, Stat::Magic, 3};
    for (const Case& given : {Case{None, '.', 3, twoRot, 0}, Case{IsSpiritWalker, '.', 0, twoRot, 2},
                              Case{None, 'c', 3, twoRot, 5}, Case{None, 'c', 1, twoRot, 0},
                              Case{IsInkwellOwner, '.', 0, threeMagic, 1}}) {
        SCOPED_TRACE(testing::Message() << given.Bears << given.Ground << given.Rot);
        TestMatch match({std::string{given.Ground, '.'}});
        Creature* hero = match.AddHero({0, 0}, {{Stat::Body, 9}, {Stat::Health, 9}, {Stat::Rot, given.Rot}});
        if (given.Bears == IsSpiritWalker) hero->CreatureStats()->SetStat(Stat::SpiritStones, 4);
        if (given.Bears == IsInkwellOwner) hero->AddStatusEffect(BloodCasting());
        Card* card = match.AddCard(Costing(given.Cost.Type, given.Cost.StatsType, given.Cost.Value));
        EXPECT_EQ(card->Cost().GetHealthCost(hero->Hero(), card), given.Health);
        card->Cost().Apply(hero->Hero()->Player(), card);
        EXPECT_EQ(hero->CreatureStats()->Health(), 9 - given.Health);
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
