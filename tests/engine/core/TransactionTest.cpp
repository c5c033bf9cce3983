#include <gtest/gtest.h>

#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/HeldTransaction.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

TEST(TransactionTest, RunsWhatWasInsertedLastFirst) {
    std::string order;
    const TransactionPtr transaction = SimpleTransaction::Create([&] { order += "A"; });
    transaction->InsertCompleteAction([&] { order += "B"; });
    transaction->AppendCompleteAction([&] {
        order += "C";
        // Its own run and all later ones stay as they are.
        transaction->AppendCompleteAction([&] { order += "never"; });
    });
    CompleteUnlessAccepted(transaction);
    EXPECT_EQ(order, "BAC");
    EXPECT_TRUE(transaction->Completed());

    CompleteUnlessAccepted(transaction);
    EXPECT_EQ(order, "BAC") << "accepted already";
    transaction->Complete();
    EXPECT_EQ(order, "BACBAC");
}

TEST(HeldTransactionTest, CompletesOnceWhateverEndsTheWaitButNotAfterItsMatch) {
    std::string completed;
    const auto named = [&](char name) { return SimpleTransaction::Create([&, name] { completed += name; }); };
    HeldTransaction outlasting;
    {
        TestMatch match;
        HeldTransaction held;
        held.Hold(named('a'));
        EXPECT_TRUE(held.Get()->Accepted());
        held.Hold(named('b'));
        EXPECT_EQ(HeldTransaction::DescribeOpen().size(), 1u);
        held.Complete();
        held.Complete();
        held.Hold(named('c'));
        outlasting.Hold(named('d'));
    }
    TestMatch next;
    outlasting.Complete();
    EXPECT_EQ(completed, "abc");
}

TEST(TransactionTest, TheMatchKnowsItsActiveFlow) {
    TestMatch match;
    const auto first = GameFlowTransaction::Create(GameFlowTransactionType::Quest);
    EXPECT_EQ(match->ActiveGameFlowTransaction()->Type(), GameFlowTransactionType::Quest);
    GameFlowTransaction::Create(GameFlowTransactionType::Combat);
    EXPECT_EQ(match->ActiveGameFlowTransaction()->Type(), GameFlowTransactionType::Combat);
    first->AcceptAndComplete();
    EXPECT_FALSE(match->ActiveGameFlowTransaction()) << "whichever flow completes";
}

TEST(TransactionTest, AnAbortedFlowRunsItsAbortActionsOnly) {
    TestMatch match;
    std::string order;
    const auto flow =
        FlowTransaction<bool>::Create(GameFlowTransactionType::Peril, [&](bool) { order += "completed"; });
    const TransactionPtr cause = SimpleTransaction::Create();
    flow->AppendAbortAction([&](TransactionPtr transaction) {
        order += transaction == cause ? "2" : "?";
        EXPECT_FALSE(flow->Aborted()) << "not before all actions have run";
    });
    flow->InsertAbortAction([&](TransactionPtr) { order += "1"; });
    flow->Abort(cause);
    EXPECT_EQ(order, "12");
    EXPECT_TRUE(flow->Aborted());
    EXPECT_FALSE(flow->IsPending());
    EXPECT_FALSE(match->ActiveGameFlowTransaction());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
