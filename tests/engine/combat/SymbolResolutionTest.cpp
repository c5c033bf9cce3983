#include <gtest/gtest.h>

#include "engine/cards/CardType.h"
#include "engine/combat/Combat.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/GameFlowTransaction.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Kind = PersistentEffectType;
using enum DiceSymbol;
using enum RollResolveType;

StatusEffectConfig ConfigOf(Kind type) {
    StatusEffectConfig config;
    config.Type = type;
    return config;
}

StatusEffectConfig Granting(SimplePersistentEffectType type) {
    StatusEffectConfig config = ConfigOf(Kind::SimpleEffect);
    config.SimpleEffectType = type;
    return config;
}

StatusEffectConfig Granting(SpecialStatusType type) {
    StatusEffectConfig config = ConfigOf(Kind::SpecialStatus);
    config.SpecialStatusTypes = {type};
    return config;
}

template <class TList, class TValue>
StatusEffectConfig Buff(TList StatusEffectDiceBuff::*list, std::initializer_list<TValue> values) {
    StatusEffectConfig config = ConfigOf(Kind::DiceBuff);
    config.DiceBuff.*list = values;
    return config;
}

StatusEffectConfig BurnedSpellsExplode() {
    StatusEffectConfig config = ConfigOf(Kind::BonusExplode);
    config.BonusExplodeDelegateType = StatusEffectBonusExplodeDelegateType::BurnedSpells;
    return config;
}

struct Die {
    DiceSymbol Symbol;
    RollResolveType How;
};

// The dice of a hero with the given effects, in a fight against another hero.
class SymbolResolutionTest : public testing::Test {
protected:
    using Effects = std::vector<StatusEffectConfig>;

    struct Fight {
        TestMatch Match;
        Creature* Attacker = Match.AddHero(TestMatch::At(0, 0));
        Creature* Defender = Match.AddHero(TestMatch::At(1, 0));

        Fight(const Effects& attackerEffects, const Effects& defenderEffects, PhaseType phase) {
            for (const StatusEffectConfig& effect : attackerEffects) Attacker->AddStatusEffect(effect);
            for (const StatusEffectConfig& effect : defenderEffects) Defender->AddStatusEffect(effect);
            Match->Combat()->Start(Attacker, Defender,
                                   FlowTransaction<CombatResult*>::Create(GameFlowTransactionType::Combat),
                                   phase);
        }
    };
};

TEST_F(SymbolResolutionTest, SymbolsResolveByPhaseStatusAndEffects) {
    using enum DiceResolution;
    constexpr auto swordOrMoon = DiceSymbolFlag::Sword | DiceSymbolFlag::Moon;
    using Flags = std::initializer_list<DiceSymbolFlag>;
    const StatusEffectConfig steals = ConfigOf(Kind::RerollOpponentMissedDice);
    const struct {
        const char* Name;
        PhaseType Phase;
        Effects Own, Opponents;
        std::vector<Die> Dice;
        std::vector<DiceResolution> Expected;
    } cases[] = {
        {"By day",
         PhaseType::Day,
         {},
         {},
         {{Sword, Rolled},
          {Shield, Rolled},
          {Sun, Rolled},
          {Moon, Rolled},
          {WyldTree, Rolled},
          {Rot, Rolled}},
         {Hit, Block, Hit, Miss, Hit, Miss}},
        {"By night", PhaseType::Night, {}, {}, {{Sun, Rolled}, {Moon, Burned}}, {Miss, Hit}},
        {"At no time of day", PhaseType::Both, {}, {}, {{Sun, Rolled}, {Moon, Rolled}}, {Miss, Miss}},
        {"Corrupted",
         PhaseType::Day,
         {Granting(SpecialStatusType::Corrupted)},
         {},
         {{WyldTree, Rolled}, {Rot, Rolled}},
         {Miss, Hit}},
        {"One pierce",
         PhaseType::Day,
         {Buff(&StatusEffectDiceBuff::LimitedRollPierces, Flags{swordOrMoon})},
         {},
         {{Sword, Burned}, {Moon, Rolled}, {Sword, Rolled}},
         {Hit, Pierce, Hit}},
        {"Piercing comes before reflecting",
         PhaseType::Day,
         {Buff(&StatusEffectDiceBuff::LimitedRollReflects, Flags{DiceSymbolFlag::Sword}),
          Buff(&StatusEffectDiceBuff::LimitedRollPierces, Flags{DiceSymbolFlag::Sword})},
         {},
         {{Sword, Rolled}, {Sword, Rolled}, {Sword, Rolled}},
         {Pierce, Reflect, Hit}},
        {"One rescued miss",
         PhaseType::Day,
         {Buff(&StatusEffectDiceBuff::LimitedRollMissBlocks, Flags{DiceSymbolFlag::Moon})},
         {},
         {{Moon, Burned}, {Moon, Rolled}, {Moon, Rolled}},
         {Miss, Block, Miss}},
        {"Burnt Rot poisons the swords after it",
         PhaseType::Day,
         {Granting(SimplePersistentEffectType::CombatPoison)},
         {},
         {{Sword, Rolled}, {Rot, Burned}, {Sword, Rolled}, {Sword, Burned}},
         {Hit, Miss, Poison, Hit}},
        {"Rolled misses are stolen",
         PhaseType::Day,
         {},
         {steals},
         {{Rot, Rolled}, {Rot, Burned}, {Rot, Locked}, {Sword, Rolled}},
         {Stolen, Miss, Miss, Hit}}};
    for (const auto& testCase : cases) {
        Fight fight(testCase.Own, testCase.Opponents, testCase.Phase);
        DiceRollResolver* resolver = fight.Attacker->CurrentDiceRollConfig()->RollResolver();
        std::vector<DiceResolution> resolutions;
        for (const Die& die : testCase.Dice)
            resolutions.push_back(resolver->ResolveSymbol(die.Symbol, die.How).Resolution);
        EXPECT_EQ(resolutions, testCase.Expected) << testCase.Name;
    }
}

TEST_F(SymbolResolutionTest, AnEvadingDefenderOnlyBlocks) {
    using enum DiceResolution;
    Fight fight({}, {Granting(SpecialStatusType::Evade)}, PhaseType::Day);
    DiceRollResolver* resolver = fight.Defender->CurrentDiceRollConfig()->RollResolver();
    EXPECT_EQ(resolver->ResolveSymbol(Sword, Rolled).Resolution, Block);
    EXPECT_EQ(resolver->ResolveSymbol(Moon, Rolled).Resolution, Miss);
    EXPECT_EQ(resolver->ResolveFromLockedResolution(Pierce)->Resolution, Block);
    EXPECT_EQ(resolver->ResolveFromLockedResolution(Reflect)->Resolution, Reflect);
    EXPECT_FALSE(resolver->ResolveFromLockedResolution(Stolen));
}

TEST_F(SymbolResolutionTest, SomeDiceExplode) {
    struct Explosion {
        DiceSymbol Symbol;
        RollResolveType How;
        CardType Card;
        int Expected;
    };
    const struct {
        const char* Name;
        Effects Own;
        std::vector<Explosion> Dice;
    } cases[] = {{"By nature",
                  {},
                  {{WyldTree, Rolled, CardType::Invalid, 1},
                   {WyldTree, Burned, CardType::Item, 1},
                   {Sun, Rolled, CardType::Invalid, 0}}},
                 {"Corrupted",
                  {Granting(SpecialStatusType::Corrupted)},
                  {{WyldTree, Rolled, CardType::Invalid, 0}, {Rot, Locked, CardType::Invalid, 1}}},
                 {"Once",
                  {Buff(&StatusEffectDiceBuff::LimitedExplodes, std::initializer_list<DiceSymbol>{Sun})},
                  {{Sun, Burned, CardType::Item, 0},
                   {Sun, Rolled, CardType::Invalid, 1},
                   {Sun, Rolled, CardType::Invalid, 0}}},
                 {"Burnt spells",
                  {BurnedSpellsExplode()},
                  {{Sun, Burned, CardType::Spell, 1},
                   {WyldTree, Burned, CardType::Spell, 2},
                   {Sun, Burned, CardType::Item, 0}}},
                 {"Never",
                  {Granting(SimplePersistentEffectType::NoExplodes)},
                  {{WyldTree, Rolled, CardType::Invalid, 0}}}};
    for (const auto& testCase : cases) {
        Fight fight(testCase.Own, {}, PhaseType::Day);
        DiceRollResolver* resolver = fight.Attacker->CurrentDiceRollConfig()->RollResolver();
        for (const Explosion& die : testCase.Dice)
            EXPECT_EQ(resolver->ResolveExplode({die.Symbol, DiceResolution::Hit, -1, die.How, die.Card}),
                      die.Expected)
                << testCase.Name << ": " << NameOf(die.Symbol);
    }
}

TEST_F(SymbolResolutionTest, ABurntCardHelpsByItsDieByPoisonOrByAnotherDie) {
    const struct {
        const char* Name;
        Effects Own;
        std::vector<DiceSymbol> Helpful;
    } cases[] = {
        {"By day", {}, {Shield, Sun, Sword, WyldTree}},
        {"Corrupted", {Granting(SpecialStatusType::Corrupted)}, {Rot, Shield, Sun, Sword}},
        {"Poison", {Granting(SimplePersistentEffectType::CombatPoison)}, {Rot, Shield, Sun, Sword, WyldTree}},
        {"Burnt spells", {BurnedSpellsExplode()}, {Rot, Shield, Moon, Sun, Sword, WyldTree}}};
    for (const auto& testCase : cases) {
        Fight fight(testCase.Own, {}, PhaseType::Day);
        const DiceRollResolver& resolver = *fight.Attacker->CurrentDiceRollConfig()->RollResolver();
        std::vector<DiceSymbol> helpful;
        for (const DiceSymbol symbol : {Rot, Shield, Moon, Sun, Sword, WyldTree}) {
            CardDefinition spell;
            spell.Type = CardType::Spell;
            spell.OriginalSymbol = symbol;
            if (resolver.HelpsWhenBurnt(*fight.Match.AddCard(spell, fight.Attacker)))
                helpful.push_back(symbol);
        }
        EXPECT_EQ(helpful, testCase.Helpful) << testCase.Name;
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
