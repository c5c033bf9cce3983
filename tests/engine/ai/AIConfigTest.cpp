#include "engine/ai/AIConfig.h"

#include <gtest/gtest.h>

#include "engine/ai/NewAIConfig.h"
#include "engine/cards/CardType.h"
#include "engine/combat/DiceEnums.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

TEST(AIConfigTest, TraitsShiftWeightsAndBack) {
    AIConfig config;
    config.ApplyTraits(AITrait::DungeonHunter | AITrait::QuestHunter, true);
    EXPECT_FLOAT_EQ(config.ExploreBonus, 0.5f);
    EXPECT_FLOAT_EQ(config.ExploreNightBonus, 0.2f);
    EXPECT_FLOAT_EQ(config.MetaGoalBonus, 3.5f);
    config.ApplyTraits(AITrait::DungeonHunter | AITrait::QuestHunter, false);
    config.ApplyTraits(AITrait::HeroHunter | AITrait::AvoidHeroes, true);
    EXPECT_FLOAT_EQ(config.ExploreBonus, 0.3f);
    EXPECT_FLOAT_EQ(config.MetaGoalBonus, 2);
    EXPECT_FLOAT_EQ(config.AgressivenessBonusMult, 1.5f);
}

TEST(NewAIConfigTest, AWeightIsMultipliedByThatOfTheBaseSet) {
    TestMatch match;
    NewAIConfig& base = match.Config().BaseAIWeightings;
    base.FightWeight = 3;
    base.MetaCombatWeight = 2;
    base._limitedBurnReflectWeight = 5;
    NewAIConfig config;
    config.FightWeight = 2;
    config._limitedBurnReflectWeight = 2;
    EXPECT_EQ(config.GetStatWeighting(CreatureStatsType::Fight), 6);
    EXPECT_EQ(config.GetStatWeighting(CreatureStatsType::None), 0);
    EXPECT_EQ(config.GetMetaStrategyWeighting(VictoryType::DefeatKing), 2);
    EXPECT_EQ(config.GetSpecialStatusWeighting(SpecialStatusType::Stealth), 1);
    EXPECT_EQ(config.GetSpecialStatusWeighting(SpecialStatusType::SpiritWalker), 0);
    EXPECT_EQ(config.GetExtraLockedResolutionWeight(DiceResolution::Hit), 0);
    EXPECT_EQ(config.GetLimitedResolutionWeight(RollResolveType::Burned, DiceResolution::Reflect), 10);
    EXPECT_EQ(config.GetLimitedResolutionWeight(RollResolveType::Rolled, DiceResolution::Poison), 0);
    EXPECT_EQ(config.GetLimitedResolutionWeight(RollResolveType::Locked, DiceResolution::Pierce), 0);
}

TEST(NewAIConfigTest, TheChancesOfTheDecksAddUpToOne) {
    NewAIConfig config;
    config._drawItemChance = config._drawSpellChance = 0.2f;
    config._drawTrickeryChance = 0.4f;
    EXPECT_FLOAT_EQ(config.GetDrawFromDeckChance(CardType::Item), 0.25f);
    EXPECT_FLOAT_EQ(config.GetDrawFromDeckChance(CardType::Trickery), 0.5f);
    EXPECT_EQ(config.GetDrawFromDeckChance(CardType::Treasure), 0);
    config._drawItemChance = config._drawSpellChance = config._drawTrickeryChance = 0;
    EXPECT_FLOAT_EQ(config.GetDrawFromDeckChance(CardType::Spell), 1.0f / 3) << "Without any, all are equal";
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
