#include "engine/creatures/stats/CreatureStats.h"

#include <gtest/gtest.h>

#include "common/messaging/MessageRegister.h"
#include "engine/core/SimpleTransaction.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Stat = CreatureStatsType;
using HealthSource = CreatureHealthChangeSource;
using ResourceSource = CreatureResourceChangeSource;

// A hero with 5 Body and Health and 3 action points, and the changes of stats in their order.
class CreatureStatsTest : public testing::Test {
protected:
    CreatureStatsTest() {
        _messages.Add<CreatureStats::Message::ChangeStats>(this, &CreatureStatsTest::OnChangeStats);
    }

    TestMatch _match;
    Creature* _creature = _match.AddHero(_match.At(0, 0));
    Creature* _other = _match.AddHero(_match.At(1, 0));
    CreatureStats* _stats = _creature->CreatureStats();
    std::vector<std::pair<Stat, int>> _changes;

private:
    void OnChangeStats(const CreatureStatsChange& change) {
        _changes.emplace_back(change.Type(), change.Change());
    }

    Common::MessageRegister _messages;
};

using Changes = std::vector<std::pair<Stat, int>>;

TEST_F(CreatureStatsTest, KeepsStatsWithinTheirLimitsAndReportsWhatWasAsked) {
    struct Case {
        Stat Type;
        int Start, Target, Change, Unclamped;
    };
    for (const Case& c :
         {Case{Stat::Health, 1, 10, 4, 9}, Case{Stat::Gold, 3, -2, -3, -5}, Case{Stat::Gold, 3, 100, 97, 97},
          Case{Stat::Prestige, 0, -1, 0, -1}, Case{Stat::Body, 3, -1, -2, -4}}) {
        _stats->SetStat(c.Type, c.Start);
        const CreatureStatsChange change = _stats->SetStat(c.Type, c.Target);
        EXPECT_EQ(change.Change(), c.Change) << NameOf(c.Type);
        EXPECT_EQ(change.UnclampedChange(), c.Unclamped) << NameOf(c.Type);
        EXPECT_EQ(_stats->GetStat(c.Type), c.Start + c.Change) << NameOf(c.Type);
    }
}

TEST_F(CreatureStatsTest, HealthFollowsBody) {
    _stats->SetStat(Stat::Health, 3);
    _changes.clear();
    _stats->ChangeStatRelative(Stat::Body, 2);
    EXPECT_EQ(_changes, (Changes{{Stat::Health, 2}, {Stat::Body, 2}}));
    _changes.clear();
    _stats->ChangeStatRelative(Stat::Body, -4);
    EXPECT_EQ(_changes, (Changes{{Stat::Health, -2}, {Stat::Body, -4}}));
    EXPECT_EQ(_stats->Health(), 3);
}

TEST_F(CreatureStatsTest, ARefillGainedInTheOwnTurnWaitsForTheNextRefill) {
    struct Case {
        TurnState State;
        int Change, ActionPoints;
    };
    for (const Case& c : {Case{TurnState::OffTurn, 1, 4}, Case{TurnState::TakingTurn, 1, 3},
                          Case{TurnState::TakingTurn, -1, 2}}) {
        _creature->SetTurnState(TurnState::OffTurn);
        _stats->SetStat(Stat::RefillActionPoints, 3);
        _stats->SetStat(Stat::ActionPoints, 3);
        _creature->SetTurnState(c.State);
        _stats->ChangeStatRelative(Stat::RefillActionPoints, c.Change);
        EXPECT_EQ(_stats->ActionPoints(), c.ActionPoints) << NameOf(c.State) << ' ' << c.Change;
    }
    _stats->SetStat(Stat::RefillActionPoints, 3);
    _stats->SetStat(Stat::OneTimeActionPoints, 2);
    _stats->ResetActionPoints();
    EXPECT_EQ(_stats->ActionPoints(), 5);
    EXPECT_EQ(_stats->OneTimeActionPoints(), 0);
}

TEST_F(CreatureStatsTest, RemembersWhoKilledAndHealsTheDeadOnlyForANewLife) {
    _stats->ChangeStatRelative(
        Stat::Health, -9,
        {.HealthSource = HealthSource::Card, .Effecter = _other->CreatureStats(), .TriggersDeath = false});
    EXPECT_EQ(_stats->Killer(), _other);
    EXPECT_EQ(_stats->HealthChangeSource(), HealthSource::Card);
    EXPECT_TRUE(_creature->IsIdle()) << "Without a trigger, nobody dies";

    _stats->ChangeStatRelative(Stat::Health, -1, {.HealthSource = HealthSource::Poison});
    EXPECT_EQ(_stats->Killer(), _other);
    EXPECT_EQ(_stats->ChangeStatRelative(Stat::Health, 2, {.HealthSource = HealthSource::Card}).Change(), 0);
    EXPECT_EQ(_stats->ChangeStatRelative(Stat::Health, 2, {.HealthSource = HealthSource::Reset}).Change(), 2);

    _stats->SetStat(Stat::Health, 0, {.HealthSource = HealthSource::Quest});
    EXPECT_EQ(_creature->CreatureState(), CreatureState::Dying);
}

TEST_F(CreatureStatsTest, AThiefGainsWhatTheVictimLoses) {
    CreatureStats* thief = _other->CreatureStats();
    _stats->SetStat(Stat::Gold, 3);
    const TransactionPtr transaction = SimpleTransaction::Create();
    transaction->Accept();
    _stats->StealStatViaCard(5, Stat::Gold, thief, nullptr, CreatureStealType::Steal, transaction);
    EXPECT_EQ(_stats->Gold(), 0);
    EXPECT_EQ(thief->Gold(), 3) << "a match may be saved while the theft is still shown";
    thief->StealStatViaLoadoutItem(1, Stat::Gold, _stats, nullptr);
    EXPECT_EQ(_stats->Gold(), 1);
}

TEST(StatThresholdRequirementTest, ComparesOnlyItsOwnStat) {
    using Type = StatThresholdRequirementType;
    struct Case {
        Type Comparison;
        bool Below, Equal, Above;
    };
    for (const Case& c :
         {Case{Type::GreaterThan, false, false, true}, Case{Type::LessThan, true, false, false},
          Case{Type::EqualTo, false, true, false}, Case{Type::GreaterThanOrEqualTo, false, true, true},
          Case{Type::LessThanOrEqualTo, true, true, false}}) {
        const StatThresholdRequirement requirement{Stat::Gold, c.Comparison, 2};
        EXPECT_EQ(requirement.IsMet(Stat::Gold, 1), c.Below) << NameOf(c.Comparison);
        EXPECT_EQ(requirement.IsMet(Stat::Gold, 2), c.Equal) << NameOf(c.Comparison);
        EXPECT_EQ(requirement.IsMet(Stat::Gold, 3), c.Above) << NameOf(c.Comparison);
        EXPECT_FALSE(requirement.IsMet(Stat::Magic, 1) || requirement.IsMet(Stat::Magic, 3));
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
