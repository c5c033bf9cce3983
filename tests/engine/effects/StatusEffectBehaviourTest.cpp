#include <gtest/gtest.h>

#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/Combat.h"
#include "engine/cards/CombatResult.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/Player.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureStats.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/Scout.h"
#include "engine/effects/StatusEffectDelegates.h"
#include "engine/effects/StatusEffectManager.h"
#include "tests/engine/TinyMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Kind = PersistentEffectType;
using Stat = CreatureStatsType;

CardDefinition CardOf(CardType type, Stat cost = Stat::None, DiceSymbol symbol = DiceSymbol::Rot) {
    CardDefinition definition;
    definition.Type = type;
    definition.Cost.StatsType = cost;
    definition.OriginalSymbol = symbol;
    return definition;
}

class StatusEffectBehaviourTest : public testing::Test {
protected:
    void Equip(Card* card) { Creature->EquipCard(card, {}, {}, -1, SimpleTransaction::Create()); }
    int CostOf(const Card* card) const {
        int cost = 5;
        Creature->BaseCreatureStatusEffectManager()->ChangeCardCost(cost, card);
        return cost;
    }
    void CaptureSettlement() const {
        Owner->Hero()->CaptureSettlement(Match.TileAt(2, 1), SettlementOwnerChangeSource::HeroClaim,
                                         SimpleTransaction::Create());
    }

    TinyMatch Match{{"ff.fs", "f.t.", "....."}};
    Player* Owner = Match.AddPlayer(Match.At(0, 0));
    QuorvelEngine::Creature* Creature = Owner->Creature();
};

TEST_F(StatusEffectBehaviourTest, ResultsOfDiceChangeByRule) {
    using Rule = StatusEffectChangeSymbolResolutionDelegateType;
    using enum DiceResolution;
    const struct {
        Rule Type;
        DiceSymbol Symbol;
        RollResolveType How;
        DiceResolution Before, After;
    } cases[] = {
        {Rule::RoyalShield, DiceSymbol::Moon, RollResolveType::Rolled, Miss, Block},
        {Rule::RoyalShield, DiceSymbol::Sun, RollResolveType::Locked, Miss, Block},
        {Rule::RoyalShield, DiceSymbol::Moon, RollResolveType::Rolled, Hit, Hit},
        {Rule::RoyalShield, DiceSymbol::Sword, RollResolveType::Rolled, Miss, Miss},
        {Rule::BurnedSwordsPierce, DiceSymbol::Sword, RollResolveType::Burned, Hit, Pierce},
        {Rule::BurnedSwordsPierce, DiceSymbol::Sword, RollResolveType::Rolled, Hit, Hit},
        {Rule::BurnedSunsAlwaysHit, DiceSymbol::Sun, RollResolveType::Burned, Miss, Hit},
        {Rule::BurnedMoonsAlwaysHit, DiceSymbol::Moon, RollResolveType::Burned, Miss, Hit},
        {Rule::KingsArmour, DiceSymbol::WyldTree, RollResolveType::Rolled, Hit, Block},
        {Rule::BurnedShieldsReflect, DiceSymbol::Shield, RollResolveType::Burned, Block, Reflect},
        {Rule::BurnedShieldsReflect, DiceSymbol::Shield, RollResolveType::Rolled, Block, Block},
        {Rule::None, DiceSymbol::Sword, RollResolveType::Burned, Hit, Hit},
        {Rule(99), DiceSymbol::Sword, RollResolveType::Burned, Hit, Hit},
    };
    for (const auto& test : cases) {
        DiceResolution resolution = test.Before;
        StatusEffectDelegates::ChangeSymbolResolution(test.Type, resolution, test.Symbol, test.How);
        EXPECT_EQ(resolution, test.After) << NameOf(test.Type) << " " << NameOf(test.Symbol);
    }
}

TEST_F(StatusEffectBehaviourTest, CardsCostLessByRule) {
    using Rule = StatusEffectChangeCardCostDelegateType;
    const Card* spell = Match.NewCard(CardOf(CardType::Spell, Stat::Magic));
    const Card* trick = Match.NewCard(CardOf(CardType::Trickery, Stat::Gold));
    const Card* oddSpell = Match.NewCard(CardOf(CardType::Spell, Stat::Health));
    Owner->Hero()->SetActualSettlementCount(4);
    const struct {
        Rule Type;
        const Card* Played;
        int Cost;
    } cases[] = {
        {Rule::ReduceSpellsBy1, spell, 4},
        {Rule::ReduceSpellsBy1, oddSpell, 5},
        {Rule::CapturedSettlementTrickeryDiscount, trick, 2},
        {Rule::CapturedSettlementTrickeryDiscount, spell, 5},
        {Rule::SpellDiscountLinkedForests, spell, 3},
        {Rule::FirstTrickeryCardEachTurn1GoldDiscount, trick, 4},
    };
    for (const auto& test : cases) {
        StatusEffectConfig config;
        config.Type = Kind::CardCostEffect;
        config.ChangeCardCostDelegateType = test.Type;
        StatusEffect* effect = Creature->AddStatusEffect(config);
        EXPECT_EQ(CostOf(test.Played), test.Cost) << NameOf(test.Type);
        Creature->BaseCreatureStatusEffectManager()->OnCardPlayed(trick);
        const bool isFirstOnly = test.Type == Rule::FirstTrickeryCardEachTurn1GoldDiscount;
        EXPECT_EQ(CostOf(test.Played), isFirstOnly ? 5 : test.Cost) << NameOf(test.Type);
        TurnManager::Message::TurnTakerStartTurn::Send(Owner);
        EXPECT_EQ(CostOf(test.Played), test.Cost) << NameOf(test.Type);
        Creature->StatusEffectManager()->RemoveEffect(effect);
    }
}

TEST_F(StatusEffectBehaviourTest, BuffsFollowTheEquipment) {
    StatusEffectConfig prestige;
    prestige.Type = Kind::CharacterStats;
    prestige.CreatureStatsDelegateType = StatusEffectCreatureStatsDelegateType::DiamondSignet;
    StatusEffect* signet = Creature->AddStatusEffect(prestige);
    StatusEffectConfig dice;
    dice.Type = Kind::DiceBuff;
    dice.DiceBuff.DiceBuffDelegateType = StatusEffectDiceBuffDelegateType::WarHorn;
    const StatusEffect* horn = Creature->AddStatusEffect(dice);
    dice.DiceBuff.DiceBuffDelegateType = StatusEffectDiceBuffDelegateType::Blacksmith;
    const StatusEffect* blacksmith = Creature->AddStatusEffect(dice);

    Card* follower = Match.NewCard(CardOf(CardType::Follower));
    Equip(follower);
    Equip(Match.NewCard(CardOf(CardType::Treasure, Stat::None, DiceSymbol::Sword)));
    Equip(Match.NewCard(CardOf(CardType::Item, Stat::None, DiceSymbol::Sword)));
    EXPECT_EQ(signet->GetSelfStatChange(Stat::Prestige), 2);
    EXPECT_EQ(horn->DiceBuff()->ExtraDiceCount, 1);
    EXPECT_EQ(blacksmith->DiceBuff()->ExtraLockedDice, std::vector{DiceSymbol::Sword});

    Creature->UnequipCard(follower, UnequippedCardDestination::Stolen, SimpleTransaction::Create());
    EXPECT_EQ(signet->GetSelfStatChange(Stat::Prestige), 1);
    EXPECT_EQ(horn->DiceBuff()->ExtraDiceCount, 0);

    Creature->StatusEffectManager()->RemoveEffect(signet);
    Equip(Match.NewCard(CardOf(CardType::Follower)));
    EXPECT_EQ(signet->StatChanges().front().StatsAmount, 1) << "a removed effect hears nothing";
}

TEST_F(StatusEffectBehaviourTest, OwnSettlementsAreScouted) {
    StatusEffectConfig config;
    config.Type = Kind::ScoutedTiles;
    config.ScoutedTilesDelegateType = StatusEffectScoutedTilesDelegateType::CapturedSettlements;
    StatusEffect* effect = Creature->AddStatusEffect(config);
    const Scout* scout = Owner->Hero()->Scout();
    EXPECT_FALSE(scout->HasScoutedPos(Match.At(2, 1)));
    CaptureSettlement();
    EXPECT_TRUE(scout->HasScoutedPos(Match.At(2, 1)));
    EXPECT_TRUE(scout->HasScoutedPos(Match.At(1, 1)));
    Creature->StatusEffectManager()->RemoveEffect(effect);
    EXPECT_TRUE(scout->ScoutedPositions().IsEmpty());
    // Settlements that are there already count at once, and once only.
    effect = Creature->AddStatusEffect(config);
    EXPECT_EQ(scout->ScoutedPositions().Get(Match.At(2, 1)), 1);
    Creature->StatusEffectManager()->RemoveEffect(effect);
    EXPECT_TRUE(scout->ScoutedPositions().IsEmpty());
}

TEST_F(StatusEffectBehaviourTest, CopiedEffectsFallSilentAfterTheFight) {
    CardDefinition mask = CardOf(CardType::Item);
    mask.Effects.emplace_back();
    mask.Effects.back().StatusEffectConfig.emplace();
    mask.Effects.back().StatusEffectConfig->Type = Kind::CharacterStats;
    mask.Effects.back().StatusEffectConfig->CreatureStatsDelegateType =
        StatusEffectCreatureStatsDelegateType::MasqueradeMask;
    mask.Effects.emplace_back();  // nothing lasting, nothing to copy
    BaseCreatureStatusEffectManager* effects = Creature->BaseCreatureStatusEffectManager();
    effects->CopyItem(Match.NewCard(mask));
    EXPECT_EQ(effects->CopiedCombatStatusEffects().size(), 1u);

    const int magic = Creature->CreatureStats()->Magic();
    Combat::Message::Abort::Send(SimpleTransaction::Create());
    TurnManager::Message::PhaseChangeComplete::Send(true, SimpleTransaction::Create());
    EXPECT_TRUE(effects->CopiedCombatStatusEffects().empty());
    EXPECT_EQ(Creature->CreatureStats()->Magic(), magic);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
