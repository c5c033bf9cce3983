/*
 * Spreads a run of computer matches over several processes, adds up what they counted and writes a
 * report of it. RunBalanceCommand hands TallyInProcesses a function that plays one process's share
 * through PlayMatches, each share filling a tally of its own. Stalls and logged errors go into the
 * same tally under their seed and later decide the exit status.
 */
#include "terminal/BalanceCommand.h"

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <thread>

#include "common/logging/LogService.h"
#include "terminal/CommandOptions.h"
#include "terminal/MatchContent.h"
#include "terminal/MatchRun.h"
#include "terminal/balance/BalanceReport.h"
#include "terminal/balance/CardCounter.h"
#include "terminal/balance/CreatureCounter.h"
#include "terminal/balance/MatchCounter.h"
#include "terminal/balance/Processes.h"
#include "terminal/balance/StrategyCounter.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Plays and counts every so many-th match.
void PlayMatches(const MatchContent& content, int firstSeed, int endSeed, int step, Tally& tally) {
    // The counters aren't called below; they stand from before the first match until after the
    // last, so that they cover the whole share.
    const MatchCounter matchCounter(tally);
    const CreatureCounter creatureCounter(tally);
    const CardCounter cardCounter(tally);
    const StrategyCounter strategyCounter(tally);
    // With seed 5, 10 matches and 4 processes, process 1 plays 6, 10 and 14. No seed is played
    // twice or left out.
    for (int seed = firstSeed; seed < endSeed; seed += step) {
        // The log's count runs on from match to match, so only the difference belongs to this one.
        const int errorsBefore = Common::LogService::NumErrors();
        MatchSetup setup;
        setup.Seed = seed;
        setup.HasFinalDigest = false;
        const MatchResult result = MatchRun(content.Database(), *content.Config(), setup).Play();
        if (result.IsStalled) tally.Add(TallySubject::Stalled, std::to_string(seed));
        const int errors = Common::LogService::NumErrors() - errorsBefore;
        if (errors > 0) tally.Add(TallySubject::Errors, std::to_string(seed), errors);
    }
}

}  // namespace

int RunBalanceCommand(const std::vector<std::string>& arguments) {
    int seed = MatchSetup().Seed, matches = 1000;
    // The highest seed plus a million matches still fits an int.
    const CommandOption options[] = {{"--seed", &seed, "the first match's seed", 1, 2'000'000'000},
                                     {"--matches", &matches, "how many matches to count"}};
    if (const std::optional<int> exitCode = ReadCommandOptions("balance", options, arguments))
        return *exitCode;

    const MatchContent content;
    if (!content.Config()) return 1;
    // The core count may be given as 0, which becomes 1; three matches on eight cores take three
    // processes.
    const int processes = std::clamp(int(std::thread::hardware_concurrency()), 1, matches);
    Tally tally;
    const auto play = [&](int process, Tally& part) {
        PlayMatches(content, seed + process, seed + matches, processes, part);
    };
    const bool isComplete = TallyInProcesses(processes, play, tally);
    if (!isComplete) std::fprintf(stderr, "balance: some matches broke off and aren't counted\n");
    BalanceReport(content.Database(), tally, std::cout).Write();
    const bool isSound = tally.Total(TallySubject::Stalled) + tally.Total(TallySubject::Errors) == 0;
    return content.IsSound() && isComplete && isSound ? 0 : 1;
}

}  // namespace Veskaran::QuorvelEngine
