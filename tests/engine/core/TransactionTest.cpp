#include <gtest/gtest.h>

#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/HeldTransaction.h"
#include "engine/presenter/Pump.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

TEST(TransactionTest, RunsWhatWasInsertedLastFirst) {
    std::string order;
    const TransactionPtr transaction = SimpleTransaction::Create([&] { order += "A"; });
    transaction->InsertCompleteAction([&] { order += "B"; });
    transaction->AppendCompleteAction([&] {
        order += "C";
        // An action that is added during the run belongs neither to this run nor to a later one.
        transaction->AppendCompleteAction([&] { order += "never"; });
    });
    testing::internal::CaptureStderr();
    CompleteUnlessAccepted(transaction);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("TransactionTest.cpp"), std::string::npos);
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

TEST(HeldTransactionTest, NamesTwoWhoHoldTheSame) {
    const TransactionPtr transaction = SimpleTransaction::Create();
    HeldTransaction first(transaction);
    HeldTransaction moved = std::move(first);
    testing::internal::CaptureStderr();
    first.Hold(SimpleTransaction::Create());
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    testing::internal::CaptureStderr();
    first.Hold(transaction);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("both hold"), std::string::npos);
}

TEST(HeldTransactionTest, NamesAViewThatWasAskedAfterThePresenter) {
    Pump presenter;
    const TransactionPtr transaction = SimpleTransaction::Create();
    presenter.CompleteLater(transaction);
    const HeldTransaction view(transaction);
    testing::internal::CaptureStderr();
    presenter.RunNext();
    EXPECT_NE(testing::internal::GetCapturedStderr().find("subscribed too early"), std::string::npos);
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
