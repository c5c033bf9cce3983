/*
 * Plays one or more matches with seeds that follow each other, in this process or in several peers
 * that must agree. RunMatchCommand reads the options and content, then passes each match's setup
 * to PlayMatch, directly or through PeerMatch. PlayMatch runs it, judges the result and prints a
 * line where one is wanted; the judgements together make the exit status.
 */
#include "terminal/MatchCommand.h"

#include <cinttypes>
#include <cstdio>
#include <ctime>
#include <iostream>
#include <optional>

#include "common/logging/LogService.h"
#include "terminal/CommandOptions.h"
#include "terminal/MatchContent.h"
#include "terminal/MatchRun.h"
#include "terminal/peers/PeerMatch.h"
#include "terminal/teller/MatchTeller.h"

namespace Veskaran::QuorvelEngine {
namespace {

struct MatchOptions {
    MatchSetup Setup;
    int Matches = 1;
    // One means no peers: the match runs in this process. The option itself takes 2 to 4.
    int Peers = 1;
    PeerLoss Loss;
    // Switches of their own because an option can't fill a PeerRole; RunMatchCommand turns them
    // into one.
    bool DropsMaster = false, DropsBystander = false;
    LineQuality Line;
    bool IsQuiet = false;
};

// The table points into the caller's options, so values land there as they are read, and what
// isn't named keeps its default.
std::optional<int> ReadOptions(const std::vector<std::string>& arguments, MatchOptions& options) {
    const CommandOption known[] = {
        {"--seed", &options.Setup.Seed, "which match to play", 1, 2'000'000'000},
        {"--matches", &options.Matches, "play so many, from that seed on"},
        {"--players", &options.Setup.Players, "how many heroes take part", 1, 4},
        {"--quiet", &options.IsQuiet, "print only a line of results for each match"},
        {"--save-at", &options.Setup.SaveAt, "save and load the match after so many events"},
        {"--digests", &options.Setup.DigestFile, "write the state's digest after every event"},
        {"--peers", &options.Peers, "play in so many processes, which must agree", 2, 4},
        {"--slow-screens", &options.Setup.HasSlowScreens, "let each show the match at a pace of its own"},
        {"--drop-at", &options.Loss.AtEvent, "end the process of the relay's host after so many events"},
        {"--drop-master", &options.DropsMaster, "end that of the room's master instead"},
        {"--drop-bystander", &options.DropsBystander, "end one that is neither instead"},
        {"--time-out", &options.Loss.WaitsForTimeOut, "let the server find that out by itself"},
        {"--loss", &options.Line.LossPercent, "lose so many in a hundred of their packets", 0, 50},
        {"--delay", &options.Line.MaxDelayMilliseconds, "delay each by up to so many milliseconds", 0, 2000}};
    return ReadCommandOptions("match", known, arguments);
}

void PrintResult(int seed, const MatchResult& result, int errors, double milliseconds) {
    std::printf(
        "seed=%d victory=%s winner=%s hero=%s rounds=%d turns=%d events=%d refused=%d errors=%d "
        "digest=%016" PRIx64 " cpu_ms=%.0f\n",
        seed, result.IsStalled ? "Stalled" : NameOf(result.Victory).c_str(), result.Winner.c_str(),
        result.Hero.c_str(), result.Rounds, result.Turns, result.Events, result.Refused, errors,
        result.Digest, milliseconds);
    // Lets a reader at the other end of a pipe see each result as its match ends.
    std::fflush(stdout);
}

// False when something went wrong. A fight that ends with a lost peer leaves orders behind that come too
// late.
bool PlayMatch(const MatchContent& content, const MatchSetup& setup, bool isTold, bool losesPeer) {
    // Counts the processor time of this process, not time spent waiting, and includes setting the
    // match up.
    const std::clock_t start = std::clock();
    const int errorsBefore = Common::LogService::NumErrors();
    // Comes before the teller, because it creates the game, and so also outlives it.
    MatchRun run(content.Database(), *content.Config(), setup);
    std::optional<MatchTeller> teller;
    if (isTold) teller.emplace(std::cout, Paper::OfStandardOutput());
    const MatchResult result = run.Play();
    const int errors = Common::LogService::NumErrors() - errorsBefore;
    const bool isSound = !result.IsStalled && (losesPeer || result.Refused == 0) && errors == 0;
    // A match that was told needs no result line unless it went wrong.
    if (!isTold || !isSound)
        PrintResult(setup.Seed, result, errors, 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC);
    return isSound;
}

}  // namespace

int RunMatchCommand(const std::vector<std::string>& arguments) {
    MatchOptions options;
    if (const std::optional<int> exitCode = ReadOptions(arguments, options)) return *exitCode;
    if (options.DropsMaster) options.Loss.Role = PeerRole::Master;
    // Comes last, so it wins when both switches are given.
    if (options.DropsBystander) options.Loss.Role = PeerRole::Bystander;

    const MatchContent content;
    if (!content.Config()) return 1;
    // Peers all play the same match, so none of them tells it.
    const bool isTold = !options.IsQuiet && options.Peers == 1;
    if (isTold) content.ReadTexts();

    // Mistakes in the content fail the command even if every match goes well.
    bool isSound = content.IsSound();
    const auto play = [&](const MatchSetup& setup) {
        // A peer is to be lost when an event is set for it, and then refused orders are forgiven.
        return PlayMatch(content, setup, isTold, options.Loss.AtEvent > 0);
    };
    for (int match = 0; match < options.Matches; ++match) {
        MatchSetup setup = options.Setup;
        // Seed 5 with three matches plays 5, 6 and 7.
        setup.Seed += match;
        // The right side runs even after a failure, so the remaining matches are still played.
        isSound &= options.Peers > 1 ? PeerMatch(options.Peers, options.Loss, options.Line).Run(setup, play)
                                     : play(setup);
    }
    return isSound ? 0 : 1;
}

}  // namespace Veskaran::QuorvelEngine
