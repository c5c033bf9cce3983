/*
 * Checks the counting of matches: tallies from several processes are added up, a lost process is
 * reported, warnings from all processes reach one log, and the counters leave the course of a
 * match as it is.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <string>

#include "assets/GameDatabaseManager.h"
#include "common/logging/Log.h"
#include "common/logging/LogService.h"
#include "terminal/MatchContent.h"
#include "terminal/MatchRun.h"
#include "terminal/balance/CardCounter.h"
#include "terminal/balance/CreatureCounter.h"
#include "terminal/balance/MatchCounter.h"
#include "terminal/balance/Processes.h"
#include "tests/common/core/ServiceWorld.h"

namespace Veskaran::QuorvelEngine {
namespace {

TEST(BalanceTest, WhatSeveralProcessesCountAddsUp) {
    Tally total;
    EXPECT_TRUE(TallyInProcesses(
        3,
        [](int process, Tally& tally) {
            tally.Add(TallySubject::HeroVictory, "Rat01 Prestige", process + 1);
            tally.Add(TallySubject::Rounds, std::to_string(process));
        },
        total));
    // The processes are numbered from 0, so they add 1 + 2 + 3.
    EXPECT_EQ(total.Of(TallySubject::HeroVictory, "Rat01 Prestige"), 6);
    EXPECT_EQ(total.Total(TallySubject::Rounds), 3);
    // Each process uses a key of its own; the keys must stay apart when the tallies are joined.
    EXPECT_EQ(total.Of(TallySubject::Rounds).size(), 3u);
}

TEST(BalanceTest, AProcessThatBreaksOffIsNoticed) {
    Tally total;
    const auto work = [](int process, Tally& tally) {
        tally.Add(TallySubject::HeroWon, "Rat01");
        // Ends the process before it can hand over its tally, yet with the exit code of success.
        // The code alone therefore can't reveal the loss.
        if (process == 1) std::_Exit(0);
    };
    EXPECT_FALSE(TallyInProcesses(2, work, total));
    // What the other process counted remains in the total.
    EXPECT_EQ(total.Total(TallySubject::HeroWon), 1);
}

using BalanceLogTest = Common::ServiceWorld;

TEST_F(BalanceLogTest, HoldsTheWarningsOfAllProcesses) {
    RegisterService<Common::LogService>("Log");
    // The log exists before the processes start, so they all write to the same file.
    Common::LogService::GenerateSingletonInstance();
    Tally total;
    EXPECT_TRUE(TallyInProcesses(
        2, [](int, Tally&) { Log::Warn("a match"); }, total));
    std::ifstream log(Common::LogService::Instance()->OutputFilePath());
    // One line for each process, none lost or overwritten.
    EXPECT_EQ(std::count(std::istreambuf_iterator<char>(log), {}, '\n'), 2);
}

TEST(BalanceTest, CountingDoesNotChangeAMatch) {
    RegisterAssetServices();
    const MatchContent content;
    ASSERT_TRUE(content.Config());
    MatchSetup setup;
    setup.Seed = 300001;
    // A new run with the same seed each time, so both matches must take the same course.
    const auto play = [&] { return MatchRun(content.Database(), *content.Config(), setup).Play(); };
    const MatchResult uncounted = play();

    Tally tally;
    // The counters are made after the first match and live until the end of the test, so the tally
    // holds the second match alone.
    const MatchCounter matchCounter(tally);
    const CreatureCounter creatureCounter(tally);
    const CardCounter cardCounter(tally);
    // The digest stands for the course of the match. A counter that changed anything would show
    // here.
    EXPECT_EQ(play().Digest, uncounted.Digest);
    EXPECT_EQ(tally.Of(TallySubject::Victory, NameOf(uncounted.Victory)), 1);
    EXPECT_EQ(tally.Of(TallySubject::HeroWon, uncounted.Hero), 1);
    EXPECT_EQ(tally.Of(TallySubject::SeatWon, uncounted.Winner), 1);
    // One hero for each of the four seats.
    EXPECT_EQ(tally.Total(TallySubject::HeroPlayed), 4);
    EXPECT_GT(tally.Total(TallySubject::CardPlayed), 0);
    EXPECT_GT(tally.Of(TallySubject::Step, "Hero"), tally.Of(TallySubject::Death, "Hero"));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
