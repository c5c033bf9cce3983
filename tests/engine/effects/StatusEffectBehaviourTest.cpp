/*
 * Checks effects whose outcome is worked out by a rule named in their config: changed dice
 * results, cheaper cards, buffs that depend on equipment, scouted settlements, copied items and
 * effects loaded from a save. The dice rules are called directly. For the others an effect is put
 * on Self, what its rule looks at is changed, such as equipment, settlements or turns, and the
 * outcome is read. Where an effect is removed again, the tests also look for anything it left
 * behind.
 */
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/StatusEffectDelegates.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/Scout.h"
#include "tests/engine/effects/EffectTest.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Kind = PersistentEffectType;
using Stat = CreatureStatsType;

// By default a card has no cost stat and carries Rot, so a test names just what its rule looks at.
CardDefinition CardOf(CardType type, Stat cost = Stat::None, DiceSymbol symbol = DiceSymbol::Rot) {
    CardDefinition definition;
    definition.Type = type;
    definition.Cost.StatsType = cost;
    definition.OriginalSymbol = symbol;
    return definition;
}

class StatusEffectBehaviourTest : public EffectTest {
protected:
    // The hero starts at (0, 0) in a group of three forests, with a fourth apart at (3, 0), and
    // the settlement is at (2, 1). The tests on linked forests and on scouting count on this.
    StatusEffectBehaviourTest() : EffectTest({"f f . f w", " f . s .", ". . . . ."}) {}

    void Equip(Card* card) { Self->EquipCard(card, {}, {}, -1, SimpleTransaction::Create()); }
    // Starts from a cost of 5, which ChangeCardCost alters in place, so a result of 4 means a
    // discount of 1.
    int CostOf(const Card* card) const {
        int cost = 5;
        Self->BaseCreatureStatusEffectManager()->ChangeCardCost(cost, card);
        return cost;
    }
    void CaptureSettlement() const {
        Self->Hero()->CaptureSettlement(Match.Tile(At(2, 1)), SettlementOwnerChangeSource::HeroClaim,
                                        SimpleTransaction::Create());
    }
};

TEST_F(StatusEffectBehaviourTest, ResultsOfDiceChangeByRule) {
    using Rule = StatusEffectChangeSymbolResolutionDelegateType;
    using enum DiceResolution;
    // Changes stand next to near misses that must leave the result alone. RoyalShield turns a
    // missed Moon or Sun into a block, but keeps a hit and a missed Sword. The rules on burned
    // dice do nothing to a Sword or Shield that was merely rolled. The last two rows, None and the
    // arbitrary value 99, show that without a known rule the result passes through as it was.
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
    const Card* spell = Match.AddCard(CardOf(CardType::Spell, Stat::Magic));
    const Card* trick = Match.AddCard(CardOf(CardType::Trickery, Stat::Gold));
    // A spell paid in Health rather than Magic, which ReduceSpellsBy1 leaves at 5.
    const Card* oddSpell = Match.AddCard(CardOf(CardType::Spell, Stat::Health));
    Self->Hero()->SetActualSettlementCount(4);
    // Costs are what remains of 5. Four settlements take 3 off a trickery card, not 4, leaving 2,
    // and nothing off a spell.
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
        StatusEffect* effect = Self->AddStatusEffect(config);
        EXPECT_EQ(CostOf(test.Played), test.Cost) << NameOf(test.Type);
        // Playing a trickery card uses up the first-card discount until the next turn starts; the
        // other rules must not notice.
        Self->BaseCreatureStatusEffectManager()->OnCardPlayed(trick);
        const bool isFirstOnly = test.Type == Rule::FirstTrickeryCardEachTurn1GoldDiscount;
        EXPECT_EQ(CostOf(test.Played), isFirstOnly ? 5 : test.Cost) << NameOf(test.Type);
        StartTurn();
        EXPECT_EQ(CostOf(test.Played), test.Cost) << NameOf(test.Type);
        // Without this the discounts of earlier rows would add to the next one.
        Self->StatusEffectManager()->RemoveEffect(effect);
    }
}

TEST_F(StatusEffectBehaviourTest, BuffsFollowTheEquipment) {
    StatusEffectConfig prestige;
    prestige.Type = Kind::CharacterStats;
    prestige.CreatureStatsDelegateType = StatusEffectCreatureStatsDelegateType::DiamondSignet;
    StatusEffect* signet = Self->AddStatusEffect(prestige);
    StatusEffectConfig dice;
    dice.Type = Kind::DiceBuff;
    dice.DiceBuff.DiceBuffDelegateType = StatusEffectDiceBuffDelegateType::WarHorn;
    const StatusEffect* horn = Self->AddStatusEffect(dice);
    dice.DiceBuff.DiceBuffDelegateType = StatusEffectDiceBuffDelegateType::Blacksmith;
    const StatusEffect* blacksmith = Self->AddStatusEffect(dice);

    // Kept in a variable because it is taken away again below, and with it one Prestige and the
    // horn's extra die.
    Card* follower = Match.AddCard(CardOf(CardType::Follower));
    Equip(follower);
    Equip(Match.AddCard(CardOf(CardType::Treasure, Stat::None, DiceSymbol::Sword)));
    Equip(Match.AddCard(CardOf(CardType::Item, Stat::None, DiceSymbol::Sword)));
    EXPECT_EQ(StatOf(Stat::Prestige), 2);
    EXPECT_EQ(horn->DiceBuff()->ExtraDiceCount, 1);
    EXPECT_EQ(blacksmith->DiceBuff()->ExtraLockedDice, std::vector{DiceSymbol::Sword});

    Self->UnequipCard(follower, UnequippedCardDestination::Stolen, SimpleTransaction::Create());
    EXPECT_EQ(StatOf(Stat::Prestige), 1);
    EXPECT_EQ(horn->DiceBuff()->ExtraDiceCount, 0);

    Self->StatusEffectManager()->RemoveEffect(signet);
    Equip(Match.AddCard(CardOf(CardType::Follower)));
    // Reads the effect after its removal, so the object has to outlive RemoveEffect. The amount
    // stays at the 1 it had before the second follower came.
    EXPECT_EQ(signet->StatChanges().front().StatsAmount, 1) << "a removed effect hears nothing";
}

TEST_F(StatusEffectBehaviourTest, OwnSettlementsAreScouted) {
    StatusEffectConfig config;
    config.Type = Kind::ScoutedTiles;
    config.ScoutedTilesDelegateType = StatusEffectScoutedTilesDelegateType::CapturedSettlements;
    StatusEffect* effect = Self->AddStatusEffect(config);
    const Scout* scout = Self->Hero()->Scout();
    EXPECT_FALSE(scout->HasScoutedPos(At(2, 1)));
    CaptureSettlement();
    EXPECT_TRUE(scout->HasScoutedPos(At(2, 1)));
    EXPECT_TRUE(scout->HasScoutedPos(At(1, 1)));
    Self->StatusEffectManager()->RemoveEffect(effect);
    EXPECT_TRUE(scout->ScoutedPositions().IsEmpty());
    // Settlements that are there already count at once, and once only.
    effect = Self->AddStatusEffect(config);
    // Positions are counted, so a settlement taken in twice would show 2 here, and a single
    // removal might leave a position behind.
    EXPECT_EQ(scout->ScoutedPositions().Get(At(2, 1)), 1);
    Self->StatusEffectManager()->RemoveEffect(effect);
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
    BaseCreatureStatusEffectManager* effects = Self->BaseCreatureStatusEffectManager();
    effects->CopyItem(Match.AddCard(mask));
    EXPECT_EQ(effects->CopiedCombatStatusEffects().size(), 1u);

    const int magic = Self->CreatureStats()->Magic();
    Combat::Message::Abort::Send(SimpleTransaction::Create());
    // Sent once the fight is over, because a copy that still listened could change Magic now.
    TurnManager::Message::PhaseChangeComplete::Send(true, SimpleTransaction::Create());
    EXPECT_TRUE(effects->CopiedCombatStatusEffects().empty());
    EXPECT_EQ(Self->CreatureStats()->Magic(), magic);
}

TEST_F(StatusEffectBehaviourTest, LoadedEffectsGoOnWhereTheyStopped) {
    CaptureSettlement();
    StatusEffectConfig config;
    config.Type = Kind::ScoutedTiles;
    config.ScoutedTilesDelegateType = StatusEffectScoutedTilesDelegateType::CapturedSettlements;
    // Two turn starts are needed. The one before saving counts as the first, so the one after
    // loading must be the last.
    config.ExpiryConditions = {{StatusEffectExpiryType::StartOfTurn, 2}};
    Self->AddStatusEffect(config);
    StartTurn();

    const GameConfig* gameConfig = Match->Config();
    Match->TurnManager()->SetEnabled(true);  // as in any match that is saved
    const std::string saved = Game::SaveGameState();
    Game::Instance()->ClearAndReset();
    ASSERT_NE(Game::LoadGame(GameMode::SingleplayerMatch, gameConfig, nullptr, saved), nullptr);
    // Self belongs to the cleared match, so the hero is taken anew from the loaded one.
    const Hero* hero = Match->Heroes().front();
    EXPECT_EQ(hero->Scout()->ScoutedPositions().Get(At(2, 1)), 1);
    ASSERT_EQ(hero->Creature()->StatusEffectManager()->StatusEffects().size(), 1u);

    // Ends the effect only if the count was saved; begun afresh at 2, it would need one more
    // start.
    TurnManager::Message::TurnTakerStartTurn::Send(hero->TurnTaker());
    EXPECT_TRUE(hero->Creature()->StatusEffectManager()->StatusEffects().empty());
    EXPECT_TRUE(hero->Scout()->ScoutedPositions().IsEmpty());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
