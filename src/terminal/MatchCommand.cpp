#include "terminal/MatchCommand.h"

#include <cinttypes>
#include <cstdio>
#include <ctime>
#include <iostream>
#include <optional>

#include "common/logging/LogService.h"
#include "terminal/MatchContent.h"
#include "terminal/MatchRun.h"
#include "terminal/NumberOption.h"
#include "terminal/PeerMatch.h"
#include "terminal/teller/MatchTeller.h"

namespace Veskaran::QuorvelEngine {
namespace {

struct MatchOptions {
    MatchSetup Setup;
    int Matches = 1;
    int Peers = 1;
    int DropAt = 0;
    bool IsQuiet = false;
};

std::optional<MatchOptions> ReadOptions(const std::vector<std::string>& arguments) {
    MatchOptions options;
    const NumberOption numbers[] = {{"--seed", options.Setup.Seed, 1, 2'000'000'000},
                                    {"--matches", options.Matches, 1, 1'000'000},
                                    {"--players", options.Setup.Players, 1, 4},
                                    {"--save-at", options.Setup.SaveAt, 1, 1'000'000},
                                    {"--peers", options.Peers, 2, 4},
                                    {"--drop-at", options.DropAt, 1, 1'000'000}};
    for (size_t index = 0; index < arguments.size(); ++index) {
        const std::string& argument = arguments[index];
        if (argument == "--quiet") {
            options.IsQuiet = true;
        } else if (argument == "--digests" && index + 1 < arguments.size()) {
            options.Setup.DigestFile = arguments[++index];
        } else if (!ReadNumberOption(numbers, arguments, index)) {
            std::fprintf(stderr, "match: %s isn't understood\n", argument.c_str());
            return std::nullopt;
        }
    }
    return options;
}

void PrintResult(int seed, const MatchResult& result, int errors, double milliseconds) {
    std::printf(
        "seed=%d victory=%s winner=%s hero=%s rounds=%d turns=%d events=%d errors=%d digest=%016" PRIx64
        " cpu_ms=%.0f\n",
        seed, result.IsStalled ? "Stalled" : NameOf(result.Victory).c_str(), result.Winner.c_str(),
        result.Hero.c_str(), result.Rounds, result.Turns, result.Events, errors, result.Digest, milliseconds);
    std::fflush(stdout);
}

// False when something went wrong.
bool PlayMatch(const MatchContent& content, const MatchSetup& setup, bool isTold) {
    const std::clock_t start = std::clock();
    const int errorsBefore = Common::LogService::NumErrors();
    MatchRun run(content.Database(), *content.Config(), setup);
    std::optional<MatchTeller> teller;
    if (isTold) teller.emplace(std::cout, Paper::OfStandardOutput());
    const MatchResult result = run.Play();
    const int errors = Common::LogService::NumErrors() - errorsBefore;
    const bool isSound = !result.IsStalled && errors == 0;
    if (!isTold || !isSound)
        PrintResult(setup.Seed, result, errors, 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC);
    return isSound;
}

}  // namespace

int RunMatchCommand(const std::vector<std::string>& arguments) {
    const std::optional<MatchOptions> options = ReadOptions(arguments);
    if (!options) return 2;

    const MatchContent content;
    if (!content.Config()) return 1;
    const bool isTold = !options->IsQuiet && options->Peers == 1;
    if (isTold) content.ReadTexts();

    bool isSound = content.IsSound();
    const auto play = [&](const MatchSetup& setup) { return PlayMatch(content, setup, isTold); };
    for (int match = 0; match < options->Matches; ++match) {
        MatchSetup setup = options->Setup;
        setup.Seed += match;
        isSound &=
            options->Peers > 1 ? PeerMatch(options->Peers, options->DropAt).Run(setup, play) : play(setup);
    }
    return isSound ? 0 : 1;
}

}  // namespace Veskaran::QuorvelEngine
