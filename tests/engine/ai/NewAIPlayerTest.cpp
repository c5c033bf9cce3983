/*
 * Checks how a computer player weighs victories, sets its goal, judges a rival, values its cards
 * and follows a scripted route. The tests share one fixture with two heroes, Self and Rival, and
 * Planning, the player under test. Within a test the steps build on each other: stats, positions
 * and plays change the match, and the next question has to reflect all of them.
 */
#include "engine/combat/DiceSymbol.h"
#include "engine/core/Game.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/ai/PlanningTest.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Goal = NewAIPlayer::MetaGoal;

// On this board the settlement is at (1, 0), a dungeon at (4, 0), and the gates N and S at (2, 2)
// and (2, 3).
class NewAIPlayerTest : public PlanningTest {
protected:
    NewAIPlayerTest() : PlanningTest({". s . . d", " . . . .", ". . N . .", " . . S .", "d . . . ."}) {}

    // The card comes from the rival's own hand, so the rival is the one who is thanked or blamed
    // for it.
    void PlayOnSelf(const CardDefinition& definition) {
        Rival->Hero()->Player()->PlayCardOnCreature(Match.AddCard(definition, Rival), Self, {},
                                                    Transaction<CardEffectResult>::Create());
    }
};

TEST_F(NewAIPlayerTest, VictoriesWeighByHowFarAPlayerHasCome) {
    Match.AddKing({{Stat::Rot, 4}});
    Match.AddCard(StatCard("Taint", Stat::Rot, 1), Self);
    Self->CreatureStats()->SetStat(Stat::Rot, 2);
    Self->CreatureStats()->SetStat(Stat::Prestige, 3);
    Game::Instance()->SetPlayerPrestigeRanking({PlayerId::Player2, PlayerId::Player1});

    NewAIPlayer::StrategyWeights weights;
    EXPECT_EQ(NewAIPlayer::GetStrategy(*Planning, weights), VictoryType::Prestige);
    // Prestige wins because 1 + 0.1 * 3 = 1.3, for a leader with 3 points, is more than 0.5 + 0.2
    // = 0.7 and 0.75.
    EXPECT_EQ(weights, (NewAIPlayer::StrategyWeights{0.5f + 0.2f, 0, 1 + 0.1f * 3, 0.75f}));
    EXPECT_FLOAT_EQ(NewAIPlayer::GetMetaStrategyWeight(*Rival->Hero()->Player(), VictoryType::Prestige),
                    0.7f);
}

TEST_F(NewAIPlayerTest, ItsGoalFollowsTheKingsStrengthAndWhoThreatensHim) {
    King* king = Match.AddKing({{Stat::Body, 9}, {Stat::Health, 9}});
    // Recalculates first, so each expectation sees the changes made just before it.
    const auto expectGoal = [&](Goal goal, Pos pos) {
        Planning->CalculateMetaGoal();
        EXPECT_EQ(Planning->Goal(), goal);
        EXPECT_EQ(Planning->AIPlanner().MetaGoal(), pos);
    };
    // One step from the dungeon, which is the goal as long as the king has all nine hearts.
    Self->SnapPosition(At(3, 0), false);
    expectGoal(Goal::GainCombatStrength, At(4, 0));
    king->CreatureStats()->SetStat(Stat::Health, 1);
    expectGoal(Goal::EnterPalace, At(2, 2));
    // The peril makes the other gate the better way in; the goal stays the same and only its place
    // moves.
    LayPeril(At(2, 2), {DiceSymbol::Sun});
    expectGoal(Goal::EnterPalace, At(2, 3));
    Rival->SnapPosition(At(2, 3), false);
    expectGoal(Goal::DefendKing, At(2, 3));
    // The king is as weak as before, so it was the rival's arrival that turned the attack into a
    // defence.
    EXPECT_EQ(king->CreatureStats()->Health(), 1);
}

TEST_F(NewAIPlayerTest, AHelpfulCardMakesUpForAWrongUnlessItsPlayerMayWin) {
    Tile* settlement = TestMatch::Tile(At(1, 0));
    // Self takes the settlement first, so that the rival's capture in the second round takes it
    // away from Self. Hostility is checked before each capture and has to be absent both times.
    for (const Creature* owner : {Self, Rival}) {
        EXPECT_FALSE(Planning->IsHostileTo(*Rival));
        owner->Hero()->CaptureSettlement(settlement, SettlementOwnerChangeSource::Card,
                                         SimpleTransaction::Create());
        Match.Settle();
    }
    EXPECT_TRUE(Planning->IsHostileTo(*Rival));
    PlayOnSelf(StatCard("Gift", Stat::Gold, 1));
    EXPECT_FALSE(Planning->IsHostileTo(*Rival));

    // With four stones the rival may win, and the same gift that reconciled them a moment ago no
    // longer does.
    Rival->CreatureStats()->SetStat(Stat::SpiritStones, 4);
    PlayOnSelf(StatCard("Gift", Stat::Gold, 1));
    EXPECT_TRUE(Planning->IsHostileTo(*Rival));
}

TEST_F(NewAIPlayerTest, ACardThatWaitsInTheHandLosesValueEachTurn) {
    Match.GiveTurn(Self);
    const Card* card = Match.AddCard(StatCard("Gift", Stat::Gold, 1), Self);
    // Half a point is lost at each end of turn: -0.5 after the first, -1 after the second.
    for (const float score : {-.5f, -1.f}) {
        Planning->EndTurn(SimpleTransaction::Create());
        EXPECT_EQ(Copy().GetScoreForCard(card), score);
    }
}

TEST_F(NewAIPlayerTest, AScriptedRouteIsWalkedFromItsFirstStepAndGivenUpWhenTheHeroIsOffIt) {
    Planning->SetAILevel(AILevel::PrologueFollowPresetPath);
    Planning->SetPresetPath({At(1, 0), At(2, 0), At(3, 0)});
    Match.GiveTurn(Self);
    Common::MessageLog<AIPlayer::Message::PrepareToEndTurn> log;
    Planning->TakeAction();
    Match.Settle();
    EXPECT_EQ(Self->MapPos(), At(1, 0));

    // This tile isn't on the route, so the next action ends the turn and drops the route instead
    // of walking back to it.
    Self->SnapPosition(At(0, 1), false);
    Planning->TakeAction();
    EXPECT_EQ(log.Names.size(), 1u);
    EXPECT_FALSE(Planning->AIPlanner().PresetPath());
}

}  // namespace

}  // namespace Veskaran::QuorvelEngine
