/*
 * Reads the options, loads the content once and plays the matches one after another. Each match
 * has its own MatchRun and, unless quiet, a teller that gets standard output. The exit code is 2
 * for options that aren't understood, 1 if the configuration is missing or the content or a match
 * isn't sound, and 0 otherwise.
 */
#include "client/terminal/MatchCommand.h"

#include <cinttypes>
#include <cstdio>
#include <ctime>
#include <iostream>
#include <optional>

#include "client/terminal/MatchContent.h"
#include "client/terminal/MatchRun.h"
#include "client/terminal/NumberOption.h"
#include "client/terminal/teller/MatchTeller.h"
#include "common/logging/LogService.h"

namespace Veskaran::QuorvelEngine {
namespace {

struct MatchOptions {
    MatchSetup Setup;
    int Matches = 1;
    bool IsQuiet = false;
};

// "--digests" moves the index past its file name. At the very end it has none, so it falls through
// to the number options, where it isn't listed.
std::optional<MatchOptions> ReadOptions(const std::vector<std::string>& arguments) {
    MatchOptions options;
    const NumberOption numbers[] = {{"--seed", options.Setup.Seed, 1, 2'000'000'000},
                                    {"--matches", options.Matches, 1, 1'000'000},
                                    {"--players", options.Setup.Players, 1, 4},
                                    {"--save-at", options.Setup.SaveAt, 1, 1'000'000}};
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
    // Each line is out before the next match begins, even if the output goes to a file.
    std::fflush(stdout);
}

}  // namespace

int RunMatchCommand(const std::vector<std::string>& arguments) {
    const std::optional<MatchOptions> options = ReadOptions(arguments);
    if (!options) return 2;

    const MatchContent content;
    if (!content.Config()) return 1;
    if (!options->IsQuiet) content.ReadTexts();

    // Mistakes in the content don't stop the matches, but the exit code stays 1.
    bool isSound = content.IsSound();
    for (int match = 0; match < options->Matches; ++match) {
        const std::clock_t start = std::clock();
        // The log's count runs on from match to match, so each is charged only with the
        // difference.
        const int errorsBefore = Common::LogService::NumErrors();
        MatchSetup setup = options->Setup;
        // Seed 5 with three matches plays 5, 6 and 7. Within the limits above the highest is
        // 2,000,999,999, which still fits an int.
        setup.Seed += match;
        MatchRun run(content.Database(), *content.Config(), setup);
        std::optional<MatchTeller> teller;
        if (!options->IsQuiet) teller.emplace(std::cout, Paper::OfStandardOutput());
        const MatchResult result = run.Play();
        const int errors = Common::LogService::NumErrors() - errorsBefore;
        const bool isMatchSound = !result.IsStalled && errors == 0;
        if (options->IsQuiet || !isMatchSound)
            PrintResult(setup.Seed, result, errors, 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC);
        isSound &= isMatchSound;
    }
    return isSound ? 0 : 1;
}

}  // namespace Veskaran::QuorvelEngine
