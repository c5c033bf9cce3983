#include <optional>

#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/GameClient.h"
#include "tests/engine/ai/PlanningTest.h"

namespace Veskaran::QuorvelEngine {

namespace {

using NodeTypes = std::vector<PlanningNodeType>;

NodeTypes TypesOf(const PlanningPath& path) {
    NodeTypes types;
    for (const auto& node : path.Nodes) types.push_back(node->Type);
    return types;
}

// Holds a search back, so that things can happen between its steps.
class SlowClient : public GameClient {
public:
    SlowClient() { SetInstance(this); }
    ~SlowClient() override { SetInstance(nullptr); }

    void RegisterTask(Vantle::Routine task, std::function<void()> onComplete) override {
        Task = std::move(task);
        _onComplete = std::move(onComplete);
    }
    void Finish() {
        Task.RunToEnd();
        _onComplete();
    }

    Vantle::Routine Task;

private:
    std::function<void()> _onComplete;
};

class AIPlannerTest : public PlanningTest {
protected:
    AIPlannerTest() : PlanningTest({". . . . .", " m . . .", ". . N . .", " . . . .", ". . . . ."}) {}

    AIPlanner& Planner() const { return Planning->AIPlanner(); }
};

TEST_F(AIPlannerTest, PathsStayWithinTwoActionPointsOfTheShortestWayAndOutOfThePalace) {
    const Pos goal = At(3, 2);
    for (const PlanningPath& path : Search(goal)) {
        int cost = 0;
        for (size_t i = 1; i < path.Nodes.size(); ++i) {
            const PlanningNode& node = *path.Nodes[i];
            cost += node.Tile->GetMovementCost(Self->CreatureStats());
            EXPECT_NE(node.Tile->Category(), TileCategory::Palace);
            EXPECT_NE(path.Nodes[i - 1]->Pos, goal);
            EXPECT_TRUE(i < 2 || node.Pos != path.Nodes[i - 2]->Pos);
        }
        EXPECT_LE(cost + Pos::HexDistance(path.EndPos(), goal), 4 + 2);
    }
    EXPECT_EQ(Planner().ActivePath().EndPos(), goal);

    for (const PlanningPath& path : Search(Pos::InvalidPos)) EXPECT_LE(path.Nodes.size(), 1u + 3u);
    EXPECT_EQ(Planner().ActivePath().Nodes.size(), 1u + 3u);
}

TEST_F(AIPlannerTest, AFightComesBeforeItsMoveAndAPerilAfterIt) {
    using enum PlanningNodeType;
    Match.AddBane(At(1, 0), {{Stat::Fight, 0}});
    LayPeril(At(1, 0), {DiceSymbol::Sun});
    std::vector<NodeTypes> found;
    for (const PlanningPath& path : Search(At(1, 0))) found.push_back(TypesOf(path));
    EXPECT_TRUE(Common::Contains(found, NodeTypes{Start, Combat, Movement, Peril}));
}

TEST_F(AIPlannerTest, APathOnWhichTheHeroWouldDieIsNotTaken) {
    Self->CreatureStats()->SetStat(Stat::Health, 1);
    Match.AddBane(At(1, 0), {{Stat::Fight, 10}});
    for (const PlanningPath& path : Search(At(1, 0)))
        EXPECT_EQ(path.IsInvalid, path.EndPos() == At(1, 0) && path.Nodes.size() < 5);
    EXPECT_FALSE(Planner().ActivePath().IsInvalid);
}

TEST_F(AIPlannerTest, TheKingIsOneStepBeyondThePalace) {
    King* king = Match.AddKing({{Stat::Fight, 0}, {Stat::Health, 1}});
    Self->SnapPosition(At(2, 2), false);
    Self->CreatureStats()->SetStat(Stat::Fight, 6);
    Match.GiveTurn(Self);
    Planning->CalculateMetaGoal();
    ASSERT_EQ(Planning->Goal(), NewAIPlayer::MetaGoal::AttackKing);
    Planning->TakeAction();
    Match.Settle();
    EXPECT_TRUE(king->CreatureStats()->IsDead());
}

TEST_F(AIPlannerTest, CardsGoToEnemiesOrFriendsByWhatTheyDoAndOnlyOnPathsToTheGoal) {
    Creature* bane = Match.AddBane(At(4, 0));
    const Card* blow = Match.AddCard(StatCard("Blow", Stat::Health, -2), Self);
    const Card* gift = Match.AddCard(StatCard("Gift", Stat::Gold, 2, CardCreatureTarget::Self), Self);
    Match.AddCard(StatCard("Curse", Stat::Fight, -1, CardCreatureTarget::Self), Self);
    for (const PlanningPath& path : Search(At(2, 0))) {
        std::vector<std::pair<const Card*, Creature*>> plays, expected;
        for (const auto& node : path.Nodes)
            if (node->Card) plays.emplace_back(node->Card, node->CreatureTarget);
        if (path.EndPos() == At(2, 0)) expected = {{gift, Self}, {blow, bane}};
        EXPECT_EQ(plays, expected);
    }

    // The attack that was planned while the bane lived is passed over now.
    bane->CreatureStats()->SetStat(Stat::Health, 0);
    Match.Settle();
    for (const PlanningPath& path : Search(At(2, 0)))
        for (const auto& node : path.Nodes) EXPECT_NE(node->Card, blow);
}

TEST_F(AIPlannerTest, AWalkWithMoreStepsThanThereAreLevelsIsCutShort) {
    for (int i = 0; i < 20; ++i)
        Match.AddCard(StatCard("Gift", Stat::Gold, 1, CardCreatureTarget::Self), Self);
    testing::internal::CaptureStderr();
    Search(At(1, 0));
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    EXPECT_GT(Planner().ActivePath().Nodes.size(), size_t(Simulatable::SimChangeCount));
    EXPECT_EQ(Copy().SimChangeIndex(), 0);
}

TEST_F(AIPlannerTest, AnotherGoalEndsASearchButACardPlayedMeanwhileDoesNotDisturbIt) {
    const float undisturbed = Search(At(3, 0)).front().TotalScore;
    SlowClient client;
    const auto begin = [&] {
        Search(At(3, 0));
        for (int step = 0; step < 3; ++step) client.Task.Step();
        ASSERT_GT(Copy().SimChangeIndex(), 0);
    };

    begin();
    Planner().SetMetaGoal(At(3, 0));
    Player::Message::PlayCardOnCreature::Send(
        Rival->TurnTaker(), Match.AddCard(StatCard("Blow", Stat::Health, -2)), Self, nullptr);
    client.Finish();
    EXPECT_EQ(Planner().ActivePath().TotalScore, undisturbed);
    EXPECT_TRUE(Planning->IsHostileTo(*Rival));

    begin();
    Planner().SetMetaGoal(At(0, 3));
    client.Finish();
    EXPECT_EQ(Planner().ActivePath().EndPos(), At(3, 0));
    EXPECT_EQ(Copy().SimChangeIndex(), 0);
    EXPECT_FALSE(Planning->Replanning());
}

TEST(PlanningSearchTest, ASearchEndsQuietlyWhenItsMatchIsGone) {
    SlowClient client;
    const auto searched = SimpleTransaction::Create();
    {
        TestMatch match;
        match.Config().NewAIEnabled = true;
        match.AddHero(TestMatch::At(3, 2));
        auto* player = dynamic_cast<NewAIPlayer*>(match.AddHero({0, 0})->Hero()->Player());
        player->AIPlanner().Path(searched);
        client.Task.Step();
    }
    client.Finish();
    EXPECT_FALSE(searched->Completed());
}

}  // namespace

}  // namespace Veskaran::QuorvelEngine
