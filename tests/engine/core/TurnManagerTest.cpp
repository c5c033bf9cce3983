#include "engine/core/TurnManager.h"

#include <gtest/gtest.h>

#include "engine/core/ITurnTaker.h"
#include "engine/events/NetworkGameEvents.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Lower numbers act first. Negative values put these takers ahead of the players, whose priorities
// in the fixture are 0, 1 and 2.
constexpr int KingPriority = -10, BanePriority = -5, GuardPriority = -1;

// Stands in for a creature without a player.
class Taker : public ITurnTaker {
public:
    Taker(int id, int priority, std::vector<PhaseType> phases = {PhaseType::Night})
        : _id(id), _priority(priority), _phases(std::move(phases)) {}

    TurnTakerId Id() const override { return _id; }
    int TurnPriority() const override { return _priority; }
    const std::vector<PhaseType>& ActivePhases() const override { return _phases; }
    QuorvelEngine::TurnState TurnState() const override { return QuorvelEngine::TurnState::OffTurn; }
    void SetTurnState(QuorvelEngine::TurnState) override {}
    QuorvelEngine::Creature* Creature() const override { return nullptr; }
    bool IgnoreFirstTurn() const override { return _priority == GuardPriority; }
    bool ForcedToEndTurn() const override { return false; }
    void SetForcedToEndTurn(bool) override {}
    bool IsLocalHosted() const override { return true; }
    void StartTurn(GameFlowTransactionPtr) override {}
    void PrepareToTakeAction(TransactionPtr) override {}
    void TakeAction() override {}
    void EndTurn(TransactionPtr) override {}
    void ProcessTurnStarted(TileEncounterType, TileEncounterResult) override {}
    void ProcessActionCompleted(TileEncounterType, TileEncounterResult) override {}
    void ProcessTurnEnded(TileEncounterType, TileEncounterResult) override {}
    std::string ToString() const override { return _id.ToString(); }

private:
    TurnTakerId _id;
    int _priority;
    std::vector<PhaseType> _phases;
};

class TurnManagerTest : public testing::Test {
protected:
    void Add(std::initializer_list<Taker*> takers) {
        for (Taker* taker : takers) Turns.AddTurnTaker(taker);
    }
    std::string Order() const {
        std::string order;
        for (const ITurnTaker* taker : Turns.TurnTakerOrderList()) order += taker->ToString() + " ";
        return order;
    }

    TestMatch Match;
    TurnManager Turns;  // at night, before the first phase
    Taker King{100, KingPriority}, Bane1{105, BanePriority}, Bane2{110, BanePriority};
    Taker Player1{1, 0}, Player2{2, 1}, Player3{3, 2};
};

TEST_F(TurnManagerTest, FindsTurnTakersByTheirIds) {
    Add({&Bane1, &Player1, &King, &Player3});
    // The list goes by ascending id (1, 3, 100, 105), whatever the order of adding or the
    // priority.
    EXPECT_EQ(Turns.TurnTakers(), (std::vector<ITurnTaker*>{&Player1, &Player3, &King, &Bane1}));
    // With seat 2 absent, id 3 stands at index 1, so a lookup that took the id for a position
    // would miss it.
    EXPECT_EQ(Turns.GetTurnTaker(TurnTakerId(3)), &Player3) << "also when a seat has left";
    EXPECT_EQ(Turns.GetTurnTaker(TurnTakerId(2)), nullptr);
    EXPECT_EQ(Turns.GetTurnTaker(TurnTakerId(104)), nullptr);
    // A second taker with id 3 must not displace the first in lookups.
    Taker sameId(3, 5);
    Turns.AddTurnTaker(&sameId);
    EXPECT_EQ(Turns.GetTurnTaker(TurnTakerId(3)), &Player3);
}

TEST_F(TurnManagerTest, OrdersByPriorityAndThenByArrival) {
    Add({&Player2, &Bane2, &Player1, &Bane1, &King});
    // Banes 110 and 105 share priority -5, so the one added first stays ahead until the list is
    // rebuilt.
    EXPECT_EQ(Order(), "100 110 105 1 2 ");
    Turns.UpdateTurnList();
    EXPECT_EQ(Order(), "100 105 110 1 2 ") << "a new round goes by id";
    EXPECT_EQ(Turns.Current(), &King);
    EXPECT_EQ(Turns.GetNextInTurnList(), &Bane1);
    // King is first in the list, so the one before him wraps round to the last, Player2.
    EXPECT_EQ(Turns.GetPreviousInTurnList(), &Player2);
}

TEST_F(TurnManagerTest, KeepsWhoIsOnTurnWhenOthersComeAndGo) {
    Add({&King, &Bane1, &Bane2, &Player1, &Player2, &Player3});
    Turns.UpdateTurnList();
    Taker newBane(115, BanePriority);

    // Index 1 is Bane1. The newcomer lands at index 3, behind the current taker, so nothing before
    // it shifts.
    Turns.OverrideTurnIndex(1);
    Turns.AddTurnTaker(&newBane);
    EXPECT_EQ(Order(), "100 105 110 115 1 2 3 ");
    EXPECT_EQ(Turns.GetNextInTurnList(), &Bane2) << "the newcomer acts this night";
    Turns.RemoveTurnTaker(&newBane, true);

    // Index 3 is Player1. The newcomer is inserted ahead of him, so the index has to move to 4 to
    // stay on him; otherwise the next taker would be Player1 again.
    Turns.OverrideTurnIndex(3);
    Turns.AddTurnTaker(&newBane);
    EXPECT_EQ(Turns.GetNextInTurnList(), &Player2) << "the newcomer waits for the next night";
    // The reverse case: a removal ahead of the current taker has to pull the index back by one.
    Turns.RemoveTurnTaker(&Bane1, true);
    EXPECT_EQ(Turns.GetNextInTurnList(), &Player2);
}

TEST_F(TurnManagerTest, AReplacementTakesOverThePlace) {
    Add({&King, &Player1, &Player2, &Player3});
    // Created after the four takers are added, so that it judges the swap alone.
    Common::MessageLog<TurnManager::Message::TurnTakerAdd, TurnManager::Message::TurnTakerRemove> log;
    Turns.RemoveTurnTaker(&Player2, false);
    // By its priority of 9 it would stand behind Player3, who has 2. It takes the old place
    // because it has the id of the one removed with false.
    Taker replacement(2, 9);
    Turns.AddTurnTaker(&replacement);
    EXPECT_EQ(Order(), "100 1 2 3 ");
    EXPECT_EQ(Turns.GetTurnTaker(TurnTakerId(2)), &replacement);
    EXPECT_TRUE(log.Names.empty());
}

TEST_F(TurnManagerTest, TheTimeOfDayIsAnnouncedWhenItMoves) {
    Common::MessageLog<TurnManager::Message::CircadianPeriodChanged> log;
    Turns.SetCircadianPeriod(CircadianPeriod::Day1);
    EXPECT_TRUE(log.Names.empty());
    Turns.SetCircadianPeriod(CircadianPeriod::Night1);
    EXPECT_EQ(log.Names.size(), 1u);
}

TEST_F(TurnManagerTest, WhatEndsATurnEarlyLeavesTheNextOneAlone) {
    Creature* hero = Match.AddHero(Match.At(0, 0));
    Match->TurnManager()->SetEnabled(true);
    Match.GiveTurn(hero);
    // The flag is raised before the turn ends; if it outlived that end, it would cut the hero's
    // next turn short as well.
    hero->TurnTaker()->SetForcedToEndTurn(true);
    NetworkGameEvents::EndTurn::SendPeer(hero->TurnTaker()->Id());
    EXPECT_FALSE(hero->TurnTaker()->ForcedToEndTurn());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
