/*
 * Checks the simulation that the planner uses to try things out on copies of creatures. Changes
 * are stacked in levels: a test opens a level, changes the copy, may take the result with
 * GetSimChange, and reverts, after which score, stats and cards must be as before. A kept result
 * can be applied again later or weighed by a chance. Further tests cover the score's breakdown,
 * the odds of perils and combat, and which cards are burned for them.
 */
#include "engine/ai/simulation/SimDiceRollConfig.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/Scout.h"
#include "tests/engine/ai/PlanningTest.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Source = SimChangeSourceType;

// Terms are matched by label. "Same" gives 1 - 1 = 0 and is left out, "Gone" gives 0 - 2 = -2,
// "New" gives 3.25 - 0, and the total is 3.25 - 2 = 1.25.
TEST(SimScoreTest, ADifferenceListsWhatHasChanged) {
    const auto score = [](std::initializer_list<std::pair<const char*, float>> terms) {
        SimScore made(true);
        made.StartCategory(SimScoreCategory::Stats);
        for (const auto& [label, value] : terms) made.AddScore(value, label);
        made.EndCategory(SimScoreCategory::Stats);
        return made;
    };
    const SimScore change = score({{"Same", 1}, {"New", 3.25f}}).Subtract(score({{"Same", 1}, {"Gone", 2}}));
    EXPECT_EQ(change.CalculateDebugText(),
              "Stats\n"
              "  Gone                        -2.00\n"
              "  New                          3.25\n"
              "-------------------\nTotal: 1.25\n");
}

TEST(ResolutionTallyTest, EachPlaceTakesItsCommonestResultAndNothingWinsATie) {
    using enum DiceResolution;
    // Each place in the list of results is counted by itself over 50 rolls. The first is Hit in 5
    // + 10 + 15 = 30 and empty in 20, so Hit wins. The second is Hit in 15, Pierce in 10 and empty
    // in 25, so it stays out.
    ResolutionTally tally;
    const std::pair<int, std::vector<DiceResolution>> rolls[] = {
        {20, {}}, {5, {Hit}}, {10, {Hit, Pierce}}, {15, {Hit, Hit}}};
    for (const auto& [count, roll] : rolls)
        for (int i = 0; i < count; ++i) tally.IncrementTotalResults(roll);
    EXPECT_EQ(tally.MostLikelyResults(), std::vector{Hit});
    // Ten more empty rolls bring the first place to 30 against 30, and a tie goes to no result.
    for (int i = 0; i < 10; ++i) tally.IncrementTotalResults({});
    EXPECT_TRUE(tally.MostLikelyResults().empty());
}

TEST(PerilChanceTest, IsAChanceWhateverTheDice) {
    // Two dice each miss the one symbol with a chance of 5/6, which makes 25/36.
    EXPECT_FLOAT_EQ(SimPlayer::GetFailChanceForPeril(2, 0, 1), 25.0f / 36);
    EXPECT_NEAR(SimPlayer::GetFailChanceForPeril(6, 1, 3), 0.9042f, 1e-4);
    // With fewer dice than symbols failure is certain, and a negative number of dice must not lead
    // outside 0 to 1. Where no symbol is asked for, nothing can fail.
    EXPECT_EQ(SimPlayer::GetFailChanceForPeril(1, 0, 3), 1);
    EXPECT_EQ(SimPlayer::GetFailChanceForPeril(-2, 0, 3), 1);
    EXPECT_EQ(SimPlayer::GetFailChanceForPeril(0, 0, 0), 0);
}

class SimulationTest : public PlanningTest {
protected:
    // The first string is row 0, so the hero at At(0, 0) has a settlement beside him at At(1, 0)
    // and a swamp at At(0, 1).
    SimulationTest() : PlanningTest({". s . . .", " w . . .", ". . . . .", " . . . .", ". . . . ."}) {}

    // Comparing the printed breakdown catches a difference in a single term, even where the totals
    // happen to agree.
    std::string Breakdown() const { return Copy().GetSimScore(true).CalculateDebugText(); }
};

TEST_F(SimulationTest, ALevelCanBeUndoneKeptAndDoneAgain) {
    Card* first = AddCardWith(DiceSymbol::Sun);
    Card* second = AddCardWith(DiceSymbol::Moon);
    King* king = Match.AddKing();
    Planning->RefreshSimTargets();
    SimCreature& creature = Copy().SimCreature();
    const std::string before = Breakdown();

    Copy().StartSimChange(Source::CardPlay);
    StatusEffectConfig buff;
    buff.Type = PersistentEffectType::DiceBuff;
    buff.DiceBuff.ExtraDiceCount = 2;
    creature.AddStatusEffect(buff);
    creature.UpdatePosition(At(1, 1));
    creature.BaseHero()->ApplyBounty(BountyLevel::Fugitive);
    creature.BaseHero()->Banish(king, SimpleTransaction::Create());
    CopyStats().ChangeStatRelative(Stat::Gold, 3);
    Copy().DiscardCard(first);
    Copy().DrawNextCardFromDeck(CardType::Spell, CardSource::Draw, CardDisplayState::Idle);
    const std::string changed = Breakdown();
    // The result has to be taken while the level is still open, since the revert below undoes what
    // it is made from.
    const SimChangeResult result = Copy().GetSimChange();
    Copy().RevertCurrentSimChange();

    EXPECT_EQ(Breakdown(), before);
    EXPECT_EQ(creature.MapPos(), At(0, 0));
    // Both the cards and their order count: the discarded one is back in its place and the drawn
    // one is gone.
    EXPECT_EQ(Copy().Cards(), (std::vector{first, second}));
    EXPECT_EQ(creature.BaseHero()->Bounty()->Level(), BountyLevel::None);

    Copy().ApplySimChange(Source::ApplyCardPlay, result, creature.GetTile());
    EXPECT_EQ(Breakdown(), changed);
    EXPECT_EQ(creature.BaseHero()->Bounty()->Level(), BountyLevel::Fugitive);
    // A result carries the score and the bounty but not the move to At(1, 1). The hero stays on
    // the tile that was passed in.
    EXPECT_EQ(creature.MapPos(), At(0, 0));
    Copy().RevertCurrentSimChange();
    EXPECT_EQ(Breakdown(), before);
}

TEST_F(SimulationTest, AKeptResultIsBoundedWhereItIsAppliedAndCanBeWeighed) {
    const SimChangeResult blow = [&] {
        // Without the bounds the whole blow is recorded, 5 - 8 = -3, and not just the 5 Health
        // that were there. The result is built before the locals end, and then the level goes
        // first and the lifting of the bounds after it.
        const SimCreatureStats::Unclamped unclamped(CopyStats());
        const SimLevel level(Copy(), Source::CacheCardPlay);
        CopyStats().ChangeStatRelative(Stat::Health, -8);
        EXPECT_EQ(CopyStats().Health(), -3);
        return Copy().GetSimChange();
    }();
    Copy().ApplySimChange(Source::CardPlay, blow, Self->GetTile());
    EXPECT_EQ(CopyStats().Health(), 0);
    Copy().RevertCurrentSimChange();

    SimChangeResult risk = blow;
    // A quarter of -8 is -2. Applied as a peril it leaves Health at 5 and is kept beside it as an
    // estimated change, so GetEstimatedStat gives the -2 and not a total of 3.
    risk.Multiply(Copy().AIConfig(), 0.25f);
    Copy().ApplySimChange(Source::ApplyPeril, risk, Self->GetTile());
    EXPECT_EQ(CopyStats().Health(), 5);
    EXPECT_EQ(CopyStats().GetEstimatedStat(Stat::Health), -2);
    // Raising the estimate by 3 would mean 5 - 2 + 3 = 6 Health, so the estimate stays as it was.
    CopyStats().ChangeEstimatedStatRelative(Stat::Health, 3, 1);
    EXPECT_EQ(CopyStats().GetEstimatedStat(Stat::Health), -2) << "more than Body";
}

TEST_F(SimulationTest, ALevelTooManyIsRefusedAndItsRevertPassedOver) {
    // Index 0 means that no level is open and 19 is the highest. A start beyond that is refused
    // but remembered, so the first revert answers it and leaves the index alone. Starts and
    // reverts thus stay paired, and a revert at 0 does nothing.
    for (int i = 0; i < Simulatable::SimChangeCount; ++i) Copy().StartSimChange(Source::Combat);
    EXPECT_EQ(CopyStats().SimChangeIndex(), 19);
    Copy().RevertCurrentSimChange();
    EXPECT_EQ(CopyStats().SimChangeIndex(), 19);
    for (int i = 0; i < Simulatable::SimChangeCount; ++i) Copy().RevertCurrentSimChange();
    EXPECT_EQ(CopyStats().SimChangeIndex(), 0);
}

TEST_F(SimulationTest, AMoveCostsTheCopyWhatItWouldTheHeroAndBeingPushedNoActionPoints) {
    for (const auto& [type, actionPoints] :
         {std::pair(TileEncounterType::PassiveMove, 3), std::pair(TileEncounterType::ActiveMove, 2)}) {
        // SimulateTileEncounter opens a level of its own, which the revert below closes, so the
        // second kind of move begins from the same state. The swamp takes 1 Health either way, and
        // only the active move pays a point.
        Copy().SimulateTileEncounter(TestMatch::Tile(At(0, 1)), type);
        EXPECT_EQ(Copy().SimCreature().MapPos(), At(0, 1));
        EXPECT_EQ(CopyStats().Health(), 4);
        EXPECT_EQ(CopyStats().ActionPoints(), actionPoints);
        Copy().RevertCurrentSimChange();
    }
}

TEST_F(SimulationTest, WhatACopyDoesToAnotherIsUndoneWithItsOwnLevel) {
    Rival->Hero()->CaptureSettlement(TestMatch::Tile(At(1, 0)), SettlementOwnerChangeSource::Card,
                                     SimpleTransaction::Create());
    Rival->CreatureStats()->SetStat(Stat::Gold, 4);
    CardDefinition tax = StatCard("Tax", Stat::Gold, 1);
    tax.Effects[0].Type = CardEffectType::StealStatFromAllPlayers;
    tax.IsNotCacheable = true;
    Card* card = Match.AddCard(tax, Self);
    Planning->RefreshSimTargets();
    SimCreature& rival = Planning->GetSimTarget(*Rival);
    const float rivalScore = rival.GetScore();

    Copy().SimulateTileEncounter(TestMatch::Tile(At(1, 0)), TileEncounterType::ActiveMove);
    EXPECT_EQ(Copy().BaseHero()->ActualSettlementCount(), 1);
    Planning->AIPlanner().SimPlayCardToCreature(card, Copy().SimCreature());
    EXPECT_EQ(CopyStats().Gold(), 1);
    EXPECT_EQ(rival.SimCreatureStats().Gold(), 3);
    // One revert on the acting copy must also undo the gold taken from the rival's copy, 4 to 3,
    // and the settlement taken from him. The real rival was not touched at any time.
    Copy().RevertCurrentSimChange();

    EXPECT_EQ(rival.SimChangeIndex(), 0);
    EXPECT_EQ(rival.GetScore(), rivalScore);
    EXPECT_EQ(Rival->CreatureStats()->Gold(), 4);
    EXPECT_EQ(Rival->Hero()->ActualSettlementCount(), 1);
}

TEST_F(SimulationTest, TheFirstTargetOfACardMayDieOfItAndTheNextLivesOn) {
    Creature* frail = Match.AddBane(At(4, 0), {{Stat::Body, 1}});
    Creature* sturdy = Match.AddBane(At(0, 4), {{Stat::Body, 5}});
    Card* blow = Match.AddCard(StatCard("Blow", Stat::Health, -2), Self);
    Planning->RefreshSimTargets();
    for (Creature* target : {frail, sturdy}) {
        SimCreature& copy = Planning->GetSimTarget(*target);
        // The card changes its target and may reward the one who plays it, so both copies get a
        // level. Both levels end with each pass, so nothing from the first target's death reaches
        // the second.
        const SimLevel own(Copy(), Source::CardPlay), others(copy.Root(), Source::CardPlay);
        Planning->AIPlanner().SimPlayCardToCreature(blow, copy);
        EXPECT_EQ(copy.SimCreatureStats().Health(), target == frail ? 0 : 3);
        // The first target falls from 1 Health to 0, the second from 5 to 3. Prestige for the
        // first must not be credited again here.
        if (target == sturdy) {
            EXPECT_EQ(CopyStats().Prestige(), 0) << "for a kill";
        }
    }
}

TEST_F(SimulationTest, BeingPushedIsWorthWhatItsDestinationsAreOnAverage) {
    const SimLevel level(Copy(), Source::CardPlay);
    const float before = Copy().GetScore();
    ASSERT_TRUE(Copy().SimCreature().PushbackSync({At(0, 1)}, nullptr, false, CreatureMoveType::Move));
    EXPECT_EQ(Copy().GetScore(), before - 1) << "the swamp";
    // This push comes on top of the first within the same level. With no destinations named, the
    // neighbouring tiles are weighed together, and here they leave the score where it was.
    ASSERT_TRUE(Copy().SimCreature().PushbackSync(nullptr, false, CreatureMoveType::Move));
    EXPECT_EQ(Copy().GetScore(), before - 1) << "the swamp or the settlement";
    // A push is only reckoned into the score, and the copy itself stays where it is.
    EXPECT_EQ(Copy().SimCreature().MapPos(), At(0, 0));
}

TEST_F(SimulationTest, ShieldsAreBurnedForTheHitsThatAreExpectedTheLeastValuedFirst) {
    AddCardWith(DiceSymbol::Sword);
    Card* dear = AddCardWith(DiceSymbol::Shield);
    Card* cheap = AddCardWith(DiceSymbol::Shield);
    // Only the best score counts, so the later -1 doesn't replace the 3. If it did, the dear
    // shield would no longer be burned last.
    Copy().SetBestCardPlayScore(dear, 3);
    Copy().SetBestCardPlayScore(dear, -1);

    // Without Fight no hits are expected, and nothing is burned. With 9 both shields go, whichever
    // of the two is named first, and the sword stays in hand.
    Rival->CreatureStats()->SetStat(Stat::Fight, 0);
    EXPECT_TRUE(Copy().GetCardBurnsForRealCombat(*Rival, *Self).empty());
    Rival->CreatureStats()->SetStat(Stat::Fight, 9);
    EXPECT_EQ(Copy().GetCardBurnsForRealCombat(*Rival, *Self), (std::vector{cheap, dear}));
    EXPECT_EQ(Copy().GetCardBurnsForRealCombat(*Self, *Rival), (std::vector{cheap, dear}));
}

TEST_F(SimulationTest, APerilThatIsSeenIsPassedByBurningCardsThatAreWorthLessThanFailing) {
    Card* sun = AddCardWith(DiceSymbol::Sun);
    LayPeril(At(0, 1), {DiceSymbol::Sun});
    const auto failChance = [&] {
        for (const PlanningPath& path : Search(At(0, 1)))
            if (path.Nodes.size() == 3 && path.Nodes[2]->Type == PlanningNodeType::Peril)
                return path.Nodes[2]->PerilFailChance;
        // No chance is negative, so a search that finds no such path can't pass for one of the
        // expected values.
        return -1.0f;
    };
    EXPECT_EQ(failChance(), 1) << "unseen it is taken to have three symbols";
    Self->Hero()->Scout()->ScoutPositionAndAdjacentPositions(At(0, 0));
    EXPECT_EQ(failChance(), 0);
    // A sun that is worth 2 elsewhere is kept, and the dice have to do it: two dice for one
    // symbol, as in PerilChanceTest.
    Copy().SetBestCardPlayScore(sun, 2);
    EXPECT_FLOAT_EQ(failChance(), 25.0f / 36);
}

}  // namespace

}  // namespace Veskaran::QuorvelEngine
