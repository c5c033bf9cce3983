/*
 * Plays cards on creatures and tiles and checks what becomes of stats, hands, statuses and the
 * board. The fixture sets up a match with two heroes, Victim as the usual target and Thief as the
 * one who plays, and the helpers build cards in code from a list of effects. A play has two
 * stages: the effects are first worked out into a plan with the match's random generator, and the
 * plan is then applied under a transaction. Some tests look at the plan alone, others hold the
 * transaction open with a view to see the state in between.
 */
#include <gtest/gtest.h>

#include "common/messaging/MessageRegister.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/TileCardEffects.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Stat = CreatureStatsType;
using Effect = CardEffectType;

CardEffect EffectOf(Effect type) {
    CardEffect effect;
    effect.Type = type;
    return effect;
}

// Makes an instant card that carries the given effects in the order of the list, which is also the
// order in which tests expect them to act.
CardDefinition CardWith(std::vector<CardEffect> effects) {
    CardDefinition definition;
    definition.AssetIdString = "Test";
    definition.Action = CardAction::Instant;
    definition.Effects = std::move(effects);
    return definition;
}

class CardEffectsTest : public testing::Test {
protected:
    void Play(const CardDefinition& definition, Creature* target, const StatChangeInfo& paid = {}) {
        Card* card = Match.AddCard(definition);
        // Emptied first, so that a result left from an earlier play cannot pass for the result of
        // this one.
        Result.reset();
        // The plan is made before anything is applied, so it rests on the target's state at this
        // moment.
        target->TakeCardEffect(
            card, Thief, paid, target->PrecalculateCardEffects(card, Match->SyncRandom()),
            Transaction<CardEffectResult>::Create([this](CardEffectResult result) { Result = result; }));
    }
    void PlayOnTile(const CardDefinition& definition, Tile* tile) {
        Card* card = Match.AddCard(definition);
        bool isComplete = false;
        tile->TileCardEffects()->ApplyEffect(card, Thief, {},
                                             tile->PrecalculateCardEffectResult(card, Match->SyncRandom()),
                                             SimpleTransaction::Create([&] { isComplete = true; }));
        // A tile effect has to be over by the time ApplyEffect returns. Use this helper only where
        // no view holds the effect back.
        EXPECT_TRUE(isComplete);
    }
    static const std::vector<Card*>& HandOf(const Creature* creature) {
        return creature->Hero()->Player()->Cards();
    }
    static int StatOf(const Creature* creature, Stat stat) {
        return creature->CreatureStats()->GetStat(stat);
    }
    static void SetStat(const Creature* creature, Stat stat, int value) {
        creature->CreatureStats()->SetStat(stat, value);
    }

    // Has to stay above the two heroes: members are initialised in the order of declaration, and
    // both heroes are added to this match. The settlement in the second row is At(2, 1).
    TestMatch Match{{". . . . .", " . . s .", ". . . . ."}};
    Creature* Victim = Match.AddHero(Match.At(0, 0));
    Creature* Thief = Match.AddHero(Match.At(2, 0));
    std::optional<CardEffectResult> Result;  // of the last play on a creature, once that is over
};

// What an effect makes of a stat, given the value of one stat. All others are 3.
struct StatCase {
    // Type is the effect played, Given the stat set to GivenValue beforehand, and Change the
    // expected difference in the stat Changed.
    Effect Type;
    Stat Given;
    int GivenValue;
    Stat Changed;
    int Change;
    // Handed to the play as a change of Spirit, so a cost is negative: -2 means two Spirit were
    // paid.
    int Paid = 0;
};

TEST_F(CardEffectsTest, EffectsChangeStatsByTheirOwnRule) {
    // Rows with the same effect look at different stats of the same play. Crooks takes 2 gold from
    // a victim who has 2; from one who has 1 it takes no gold, but 1 health and 1 action point
    // instead.
    const StatCase cases[] = {
        {Effect::None, Stat::Gold, 3, Stat::Gold, 0},
        {Effect::BurningPrayers, Stat::Rot, 2, Stat::Health, -2},
        {Effect::Crooks, Stat::Gold, 2, Stat::Gold, -2},
        {Effect::Crooks, Stat::Gold, 2, Stat::Health, 0},
        {Effect::Crooks, Stat::Gold, 1, Stat::Gold, 0},
        {Effect::Crooks, Stat::Gold, 1, Stat::Health, -1},
        {Effect::Crooks, Stat::Gold, 1, Stat::ActionPoints, -1},
        {Effect::Moonbite, Stat::Gold, 3, Stat::Health, -2},  // by night
        {Effect::Raybeam, Stat::Gold, 3, Stat::Health, -2},  // from two tiles away
        {Effect::SharpShooter, Stat::Gold, 3, Stat::Health, -1},
        {Effect::SlanderousToads, Stat::Prestige, 3, Stat::Prestige, -1},
        {Effect::VileOfficial, Stat::Gold, 3, Stat::Gold, -1},
        {Effect::SpiritStrike, Stat::Gold, 3, Stat::Health, -2, -2},
        {Effect::SpiritStrike, Stat::Gold, 3, Stat::Health, 0, 0},
        {Effect::Arson, Stat::Gold, 3, Stat::Health, 0},  // an effect for tiles
    };
    for (const StatCase& test : cases) {
        SCOPED_TRACE(NameOf(test.Type) + " with " + NameOf(test.Given) + " " +
                     std::to_string(test.GivenValue));
        // All rows share one victim, so the stats are put back before each play. The given stat is
        // set last, or these defaults would overwrite it.
        for (const Stat stat : {Stat::Gold, Stat::Prestige, Stat::Health, Stat::ActionPoints})
            SetStat(Victim, stat, 3);
        SetStat(Victim, Stat::Rot, 0);
        SetStat(Victim, test.Given, test.GivenValue);
        const int before = StatOf(Victim, test.Changed);
        Play(CardWith({EffectOf(test.Type)}), Victim, {Stat::Spirit, test.Paid, test.Paid});
        // Even an effect that does nothing to a creature, such as Arson, has to finish the play.
        EXPECT_EQ(Result, CardEffectResult::None);
        EXPECT_EQ(StatOf(Victim, test.Changed) - before, test.Change);
    }
}

TEST_F(CardEffectsTest, OnlyWhoeverDiesOfTheCardGainsRot) {
    CardEffect wound = EffectOf(Effect::Instant);
    wound.InstantStatsType = Stat::Health;
    wound.InstantStatsChangeAmount = -2;
    SetStat(Victim, Stat::Rot, 0);
    // The wound of 2 leaves 1 of 3 health, so the first victim lives and gains no rot; with 2
    // health the second dies and gains 1. Rot is set just once, which works because the survivor
    // comes first.
    for (const auto& [health, rot] : {std::pair(3, 0), std::pair(2, 1)}) {
        SetStat(Victim, Stat::Health, health);
        // The wound stands before PlagueBearers, which depends on whether it killed.
        Play(CardWith({wound, EffectOf(Effect::PlagueBearers)}), Victim);
        EXPECT_EQ(StatOf(Victim, Stat::Rot), rot) << health;
    }
}

TEST_F(CardEffectsTest, OnlyWhoeverIsNotAloneThePoorestGivesToThePoorest) {
    const Card* charity = Match.AddCard(CardWith({EffectOf(Effect::MerryThieves)}));
    SetStat(Thief, Stat::Gold, 2);
    // The thief has 2 gold. With 0 or 1 the victim is alone the poorest and has nobody to give to;
    // with 2 they are level, and the card works.
    for (const auto& [gold, use] : {std::pair(0, CardUse::NothingToChange),
                                    std::pair(1, CardUse::NothingToChange), std::pair(2, CardUse::Works)}) {
        SetStat(Victim, Stat::Gold, gold);
        // Asks about the use of the card without playing it, so no gold moves between the rounds.
        EXPECT_EQ(ConsumableEffect::UseOf(*charity, *Victim), use) << gold;
    }
}

TEST_F(CardEffectsTest, AnEffectWhoseRequirementFailsIsLeftOut) {
    CardEffect effect = EffectOf(Effect::Instant);
    effect.InstantStatsType = Stat::Gold;
    effect.InstantStatsChangeAmount = 2;
    effect.RequirementDelegateType = CardEffectRequirementType::StatThreshold;
    effect.StatThresholdRequirement = {Stat::Gold, StatThresholdRequirementType::LessThan, 3};
    SetStat(Victim, Stat::Gold, 1);
    Play(CardWith({effect, effect}), Victim);
    // Both copies count: 1 + 2 + 2 = 5. The second acts although the first has already lifted gold
    // to 3, so the requirement is judged once for the whole card, before it is applied.
    EXPECT_EQ(StatOf(Victim, Stat::Gold), 5);
    Play(CardWith({effect, effect}), Victim);
    // With 5 gold the requirement of less than 3 fails for both copies, and nothing is added.
    EXPECT_EQ(StatOf(Victim, Stat::Gold), 5);
}

TEST_F(CardEffectsTest, StolenCardsChangeHandsOnce) {
    Match.AddCard(CardWith({}), Victim);
    Match.AddCard(CardWith({}), Victim);
    CardEffect steal = EffectOf(Effect::StealCards);
    steal.CardsToLose = 1;
    Play(CardWith({steal}), Victim);
    // These two have to be ASSERTs, because front() on an empty hand is undefined.
    ASSERT_EQ(HandOf(Victim).size(), 1u);
    ASSERT_EQ(HandOf(Thief).size(), 1u);
    // The card must come out of the theft free for use, with no reservation left on it.
    EXPECT_FALSE(HandOf(Thief).front()->ReservedForNetworkEvent());
    EXPECT_EQ(HandOf(Thief).front()->Source(), CardSource::Stolen);

    steal.Type = Effect::LoseCards;
    // More than the one card left in the hand: the effect takes what is there.
    steal.CardsToLose = 5;
    Play(CardWith({steal}), Victim);
    EXPECT_TRUE(HandOf(Victim).empty());
}

TEST_F(CardEffectsTest, TheTargetGainsOnlyWhatTheOthersHad) {
    SetStat(Victim, Stat::Gold, 0);
    SetStat(Thief, Stat::Gold, 1);
    CardEffect effect = EffectOf(Effect::StealStatFromAllPlayers);
    effect.InstantStatsType = Stat::Gold;
    effect.InstantStatsChangeAmount = 3;
    Play(CardWith({effect}), Victim);
    // The card asks for 3, but the thief has just 1 gold, so 1 is what moves. The gain goes to the
    // target of the card, even though it is the thief who plays it.
    EXPECT_EQ(StatOf(Victim, Stat::Gold), 1);
    EXPECT_EQ(StatOf(Thief, Stat::Gold), 0);
}

TEST_F(CardEffectsTest, WhatTheWormSpoilsADyerSaves) {
    StatusEffectConfig dye;
    dye.Type = PersistentEffectType::ChangeCardSymbols;
    // Read as from and to: a card that would show Rot shows Sword instead.
    dye.CardSymbolChanges = {{DiceSymbol::Rot, DiceSymbol::Sword}};
    Victim->AddStatusEffect(dye);
    // The card goes into the victim's own hand, where both the worm and the dye can reach it.
    const Card* card = Match.AddCard(CardWith({}), Victim);
    Play(CardWith({EffectOf(Effect::CallOfTheWorm)}), Victim);
    EXPECT_EQ(card->Symbol(), DiceSymbol::Sword);
}

TEST_F(CardEffectsTest, TileEffectsChangeTheTileAndWhoStandsThere) {
    Tile* tile = Victim->GetTile();
    PlayOnTile(CardWith({EffectOf(Effect::Arson)}), tile);
    EXPECT_EQ(tile->Type(), TileType::Swamp);
    // No health is set in this test, so the 3 also rests on the starting stats of a test hero. The
    // second card then adds 2 to this value.
    EXPECT_EQ(StatOf(Victim, Stat::Health), 3);
    PlayOnTile(CardWith({EffectOf(Effect::WyldSeeds)}), tile);
    EXPECT_EQ(tile->Type(), TileType::Forest);
    EXPECT_EQ(StatOf(Victim, Stat::Health), 5);
}

TEST_F(CardEffectsTest, AForestThatGrowsUnderAHeroHidesHimAndTakesTheHighGround) {
    StatusEffectConfig cape;
    cape.Type = PersistentEffectType::SpecialStatus;
    cape.SpecialStatusTypes = {SpecialStatusType::Stealth};
    // Ties the status to the ground: stealth counts while the hero is in a forest, so it can
    // appear when the tile changes under him.
    cape.TileContext = TileTypeFlags::Forest;
    Victim->AddStatusEffect(cape);
    Match->TileManager()->SwitchTileType(Victim->MapPos(), TileType::Mountains);
    // Switching the tile through the manager is followed here by an explicit call, so that the
    // hero's statuses take in the new ground.
    Victim->BaseSpecialStatusManager()->TileSwitched();
    // Without high ground at the start, its absence after the card would prove nothing.
    ASSERT_TRUE(Victim->HasActiveStatus(SpecialStatusType::HigherGround));
    Match.AddCard(CardWith({}), Victim);
    // Starts after the card was dealt and the mountains raised, so it hears just the changes of
    // cost that the new forest causes.
    const Common::MessageLog<Card::Message::CostChanged> costs;
    PlayOnTile(CardWith({EffectOf(Effect::WyldSeeds)}), Victim->GetTile());
    EXPECT_FALSE(Victim->HasActiveStatus(SpecialStatusType::HigherGround));
    EXPECT_TRUE(Victim->HasActiveStatus(SpecialStatusType::Stealth));
    EXPECT_FALSE(costs.Names.empty()) << "spells may be cheaper among forests";
}

TEST_F(CardEffectsTest, AnEmissaryWinsTheSettlement) {
    Tile* settlement = Match.Tile(Match.At(2, 1));
    PlayOnTile(CardWith({EffectOf(Effect::Emissary)}), settlement);
    // Nobody has to stand on the settlement: it goes to the hero who played the card.
    EXPECT_EQ(settlement->SettlementOwner(), Thief->Hero());
}

// A view that takes its time with every card.
struct SlowView {
    Common::MessageRegister Messages{};
    TransactionPtr Held{};

    SlowView() {
        Messages.Add<ConsumableCardEffects::Message::PreApplyEffectVisualization>(this, &SlowView::OnCard);
    }
    void OnCard(PlayedCardData*, TransactionPtr transaction) {
        // Accepting and keeping the transaction stops the card before its effects are applied,
        // until the test completes it.
        transaction->Accept();
        Held = transaction;
    }
};

TEST_F(CardEffectsTest, DestinationIsKeptFreeWhileTheCardIsShown) {
    SlowView view;
    CardEffect teleport = EffectOf(Effect::ForcedTeleport);
    teleport.ForcedTeleportTileType = TileType::Settlement;
    // The only settlement on the map, so the teleport has one possible destination.
    const Tile* settlement = Match.Tile(Match.At(2, 1));
    Play(CardWith({teleport}), Victim);
    // The plan has already claimed the destination while the victim still waits, and the empty
    // result shows that the play is not over.
    EXPECT_TRUE(settlement->ReservedForForcedMovement());
    EXPECT_FALSE(Result);

    view.Held->Complete();
    EXPECT_FALSE(settlement->ReservedForForcedMovement());
    // The result tells the caller that the target no longer stands where the card met him.
    EXPECT_EQ(Result, CardEffectResult::TargetMovedOffTile);
}

TEST_F(CardEffectsTest, WhoCannotRetreatIsRouted) {
    const CardEffect retreat = EffectOf(Effect::ForcedRetreat);
    // Makes a plan for a new card without applying it, so the victim stays where he is between the
    // two checks.
    const auto plan = [&] {
        Card* card = Match.AddCard(CardWith({retreat}));
        return Victim->PrecalculateCardEffects(card, Match->SyncRandom()).front();
    };
    EXPECT_EQ(plan().CardEffect.Type, Effect::ForcedRetreat);
    // A reserved tile cannot be a destination. With every neighbour reserved there is no way to
    // retreat, and the plan holds Rout instead.
    for (Tile* neighbour : Victim->GetTile()->AdjacentTiles()) neighbour->SetReservedForForcedMovement(true);
    EXPECT_EQ(plan().CardEffect.Type, Effect::Rout);
}

// The authority alone works out what the King plays.
TEST_F(CardEffectsTest, ACardDoesOnlyWhatIsAuthoredForIt) {
    CardEffect gift = EffectOf(Effect::Instant);
    gift.InstantStatsType = Stat::Gold;
    gift.InstantStatsChangeAmount = 1;
    const Card* card = Match.AddCard(CardWith({gift, EffectOf(Effect::ForcedRetreat)}));
    // The claim differs from the card in three ways: a gift of 100 instead of 1, Rout in the place
    // of ForcedRetreat, and a third effect the card does not have.
    std::vector<PrecalculatedEffect> claim(3);
    claim[0].CardEffect = gift;
    claim[0].CardEffect.InstantStatsChangeAmount = 100;
    claim[0].RandomSeed = 7;
    claim[1].CardEffect.Type = Effect::Rout;
    claim[2] = claim[0];
    const std::vector<PrecalculatedEffect> effects = OwnEffectsOf(card, claim);
    // The card sets the number of effects, so the third claim is dropped.
    ASSERT_EQ(effects.size(), 2u);
    EXPECT_EQ(effects[0].CardEffect.InstantStatsChangeAmount, 1);
    // Amounts come from the card, but the seed is taken from the claim, since the card itself has
    // none.
    EXPECT_EQ(effects[0].RandomSeed, 7);
    // Rout is accepted although the card says ForcedRetreat, because it is what a retreat turns
    // into when no tile is free.
    EXPECT_EQ(effects[1].CardEffect.Type, Effect::Rout) << "There was no way to retreat";
}

TEST_F(CardEffectsTest, WhoIsDeadCannotBeRouted) {
    CardEffect wound = EffectOf(Effect::Instant);
    wound.InstantStatsType = Stat::Health;
    wound.InstantStatsChangeAmount = -5;
    SetStat(Victim, Stat::Prestige, 3);
    // Turns the retreat into a rout. This happens in the plan, while the victim is still alive, so
    // it is the later step that has to notice his death.
    for (Tile* neighbour : Victim->GetTile()->AdjacentTiles()) neighbour->SetReservedForForcedMovement(true);
    Play(CardWith({wound, EffectOf(Effect::ForcedRetreat)}), Victim);
    // Lets the match work through what follows from the death before prestige is read.
    Match.Settle();
    EXPECT_EQ(StatOf(Victim, Stat::Prestige), 2);  // for one death
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
