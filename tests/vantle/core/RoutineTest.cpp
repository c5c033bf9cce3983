/*
 * Steps coroutines by hand and through a RoutineRunner and checks how far each step carries them.
 * The fixture's routines append marks to the shared Trace, so comparing it after a step shows both
 * what ran and when. Frame clears Trace before it steps, while Start already runs a routine up to
 * its first wait and leaves those marks to be read directly.
 */
#include "vantle/core/Routine.h"

#include <gtest/gtest.h>

#include <memory>
#include <stdexcept>
#include <string>

#include "vantle/core/RoutineRunner.h"

namespace Vantle {
namespace {

struct Request {
    bool IsDone = false;
    bool IsComplete() const { return IsDone; }
};

class RoutineTest : public testing::Test {
protected:
    Routine Write(std::string text, int frames) {
        for (int i = 0; i < frames; ++i) {
            Trace += text;
            co_await NextFrame();
        }
        Trace += text + ".";
    }
    Routine WriteBoth() {
        const std::string first = "a long text that needs storage of its own";
        // Zero frames means Write ends without waiting, so WriteBoth must go on within the same
        // step; the clear then drops the long text and Start leaves just "b".
        co_await Write(first, 0);
        Trace.clear();
        co_await Write("b", 1);
        co_await Write("c", 1);
    }
    Routine WaitFor(std::shared_ptr<Request> request) {
        co_await request;
        Trace += "r";
        co_await Until([this] { return IsOpen; });
        Trace += "o";
    }
    Routine Fail() {
        co_await NextFrame();
        throw std::runtime_error("broken");
    }
    Routine Recover() {
        try {
            co_await Fail();
        } catch (const std::runtime_error& failure) {
            Trace += failure.what();
        }
        co_await Fail();
    }
    Routine StopEverything() {
        // Stopping takes effect at the next wait: the routine that asks for it still writes "s",
        // but never gets beyond NextFrame.
        Runner.StopAll();
        Trace += "s";
        co_await NextFrame();
        Trace += "never";
    }
    // Steps once and returns what that wrote.
    std::string Frame() {
        Trace.clear();
        Runner.Step();
        return Trace;
    }

    std::string Trace;
    bool IsOpen = false;
    // Members go in reverse order, so the runner and its routines are destroyed while the Trace
    // and IsOpen they use still exist.
    RoutineRunner Runner;
};

TEST_F(RoutineTest, RunsOneStepAFrameThroughTheRoutinesItAwaits) {
    const auto running = Runner.Start(WriteBoth());
    EXPECT_EQ(Trace, "b");
    // One step ends the first Write with "b." and goes straight on into the second, which writes
    // "c" and waits.
    EXPECT_EQ(Frame(), "b.c");
    EXPECT_FALSE(running->IsComplete());
    EXPECT_EQ(Frame(), "c.");
    EXPECT_TRUE(running->IsComplete());
    EXPECT_TRUE(Runner.IsIdle());
}

TEST_F(RoutineTest, WaitsForConditionsAndSharedOperations) {
    const auto request = std::make_shared<Request>();
    Runner.Start(WaitFor(request));
    EXPECT_EQ(Frame(), "");
    request->IsDone = true;
    EXPECT_EQ(Frame(), "r");
    EXPECT_EQ(Frame(), "");
    IsOpen = true;
    EXPECT_EQ(Frame(), "o");
    // The finished routine has let go of its copies of the pointer.
    EXPECT_EQ(request.use_count(), 1);
}

TEST_F(RoutineTest, RunsToItsEndAtOnceWithoutWaiting) {
    // Neither IsDone nor IsOpen is ever set here, so RunToEnd has to pass over waits instead of
    // looping until they are met.
    WaitFor(std::make_shared<Request>()).RunToEnd();
    EXPECT_EQ(Trace, "ro");
    WriteBoth().RunToEnd();
    EXPECT_EQ(Trace, "bb.cc.");
}

TEST_F(RoutineTest, AFailureReachesWhoAwaitsAndThenWhoSteps) {
    Routine routine = Recover();
    EXPECT_TRUE(routine.Step());
    // This step resumes the first Fail, catches its exception, and enters the second Fail as far
    // as its wait. The third step throws outside the try block, so the exception leaves Step
    // itself.
    EXPECT_TRUE(routine.Step());
    EXPECT_EQ(Trace, "broken");
    EXPECT_THROW(routine.Step(), std::runtime_error);
    EXPECT_FALSE(Routine().Step());
}

TEST_F(RoutineTest, MayStopItselfAndTheOthers) {
    Runner.Start(Write("a", 3));
    Runner.Start(StopEverything());
    EXPECT_EQ(Trace, "as");
    EXPECT_EQ(Frame(), "");
    EXPECT_TRUE(Runner.IsIdle());
}

}  // namespace
}  // namespace Vantle
