// Plays the real game by a script, without a display and on a fixed clock: pilot [SCRIPT] [the game's flags]
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <random>

#include "client/RunGame.h"
#include "common/core/CommandLine.h"
#include "common/core/Random.h"
#include "common/logging/LogService.h"
#include "piloting/Company.h"
#include "piloting/Conductor.h"
#include "piloting/MatchHooks.h"
#include "piloting/Pilot.h"
#include "piloting/Script.h"
#include "piloting/Step.h"
#include "piloting/Steps.h"
#include "piloting/TemporaryFolder.h"
#include "piloting/Wire.h"
#include "services/playfab/BackendLinks.h"
#include "vantle/core/Clock.h"
#include "vantle/core/DataFolder.h"
#include "vantle/scene/Application.h"

using namespace Piloting;
using namespace Veskaran;

namespace {

// "2: click OK" is a step of the second pilot alone, "1,3: click OK" of two.
bool IsStepOf(int number, std::string& line) {
    // The prefix ends at the first character that is neither a digit nor a comma, and counts only
    // if that is a colon, so "click OK" is everyone's step. For pilot 3, "1,3: click OK" has a 3
    // before the colon and leaves " click OK". Searching for the number as text works only while
    // it has one digit.
    const size_t colon = line.find_first_not_of("0123456789,");
    if (colon == 0 || colon == line.npos || line[colon] != ':') return true;
    const bool isNamed = line.find(std::to_string(number)) < colon;
    line.erase(0, colon + 1);
    return isNamed;
}

// The first step may be "pilots N".
struct Party {
    int Pilots = 1;
    bool HasSharedAccounts = false, HasServer = true;
};

// From "pilots N", "pilots N accounts" or "pilots N serverless".
Party TakeParty(std::vector<std::string>& script) {
    // Lines in which Step finds nothing are passed over. The line that is taken is emptied, not
    // erased, so the lines after it keep their places in the list.
    const auto first =
        std::ranges::find_if(script, [](const std::string& line) { return !Step(line).IsAtEnd(); });
    if (first == script.end() || !first->starts_with("pilots ")) return {};
    Step step(std::exchange(*first, ""));
    step.Take("pilots");
    // "pilots 12" gives 9, as IsStepOf can tell apart only numbers of one digit.
    const int pilots = std::clamp(step.Integer("The number of pilots"), 1, 9);
    const std::string kind = step.IsAtEnd() ? "" : step.Word("\"accounts\" or \"serverless\"");
    return {pilots, kind == "accounts", kind != "serverless"};
}

// Takes a script's steps, and shows and counts the log's lines meanwhile.
class Flight : public Vantle::Trackable {
public:
    explicit Flight(Company* company)
        : _company(company), _prefix(company ? std::to_string(company->Number()) + ": " : "") {
        Common::LogService::EventLine.Add(this, &Flight::OnLogLine);
    }

    void Fly(const std::vector<ScriptLine>& script, const std::string& name) {
        Pilot pilot(_company);
        MatchHooks::SetStartsInPrologue(false);
        // Stops at the first step that fails. A script without steps counts as complete.
        _isComplete = std::ranges::all_of(
            script, [&](const ScriptLine& line) { return Take(pilot, line.Text, name, line.Number); });
        // Kept here because the pilot is gone by the time PrintSummary runs.
        _victory = pilot.Match().Victory();
    }

    // Takes each step as it arrives, and goes on after one that failed. Several read the same steps.
    void FlyByHand() {
        Pilot pilot(_company);
        MatchHooks::SetStartsInPrologue(false);
        int lineNumber = 0;
        for (std::string line; !Vantle::Application::IsQuitting() && ReadStep(pilot, line);) {
            Take(pilot, line, "line", ++lineNumber);
            // This step names no pilot, so each takes it, even one whom the line before left out.
            // It raises the count of steps too: a line that is taken adds two for a pilot in
            // company.
            if (_company) Take(pilot, "meet", "line", lineNumber);
        }
        // A failed step doesn't spoil a flight by hand; errors in the log do, through
        // HasSucceeded.
        _isComplete = true;
        _victory = pilot.Match().Victory();
    }

    bool HasSucceeded() const { return _isComplete && _errors == 0; }
    void PrintSummary() const {
        std::printf("%ssteps=%d errors=%d warnings=%d victory=%s\n", _prefix.c_str(), _steps, _errors,
                    _warnings, NameOf(_victory).c_str());
    }

private:
    bool ReadStep(Pilot& pilot, std::string& line) {
        if (_company) return _company->ReadStep(line);
        while (Pilot::IsLive() && !Vantle::Application::IsQuitting() && !_typed.HasNews(0)) pilot.Frames(1);
        const std::optional<std::string> typed = _typed.Receive();
        // An empty line is passed on and does nothing; a missing one ends the flight.
        line = typed.value_or("");
        return typed.has_value();
    }

    // The line is a copy, as IsStepOf cuts off its prefix. True means "go on", also for empty
    // lines and the steps of others, which aren't counted. False ends Fly, while FlyByHand ignores
    // it.
    bool Take(Pilot& pilot, std::string line, const std::string& name, int lineNumber) try {
        if (!IsStepOf(_company ? _company->Number() : 1, line)) return true;
        Step step(line);
        if (step.IsAtEnd()) return true;
        TakeStep(pilot, step);
        ++_steps;
        std::fflush(stdout);
        return true;
    } catch (const std::exception& failure) {
        std::printf("%s%s:%d: %s\n", _prefix.c_str(), name.c_str(), lineNumber, failure.what());
        std::fflush(stdout);
        return false;
    }

    void OnLogLine(Vantle::LogType type, const std::string& line) {
        constexpr int MostShown = 30;
        if (type == Vantle::LogType::Log) return;
        // Counting goes on when showing stops: 45 warnings print 30 lines and still give
        // warnings=45. Errors have a limit of their own.
        if (++(Common::IsError(type) ? _errors : _warnings) <= MostShown) std::puts((_prefix + line).c_str());
    }

    Company* _company;
    Wire _typed{STDIN_FILENO};
    std::string _prefix;
    int _steps = 0, _errors = 0, _warnings = 0;
    bool _isComplete = false;
    QuorvelEngine::VictoryType _victory = QuorvelEngine::VictoryType::None;
};

// Without a script it is flown by hand.
int FlyGame(const std::vector<ScriptLine>* script, const std::string& name, Company* company) {
    // Declared before the flight and held until the return, because the game keeps its data there
    // for the whole run. It stays empty when the environment names a folder.
    std::optional<TemporaryFolder> data;
    if (const char* named = std::getenv("QUORVEL_DATA"); !named || !*named)
        Vantle::SetDataFolder(data.emplace().Path());
    // Each frame then counts as a sixtieth of a second, however long it takes. With -live the rate
    // is left alone.
    if (!Common::CommandLine::HasCommandLineArg("-live"))
        Vantle::Clock::SetCaptureFrameRate(Pilot::FramesPerSecond);
    // Made before the game starts, so that log lines from its start count as well.
    Flight flight(company);
    const int exitCode = QuorvelVantle::RunGameOffscreen([&] {
        script ? flight.Fly(*script, name) : flight.FlyByHand();
        if (!Vantle::Application::IsQuitting()) Vantle::Application::Quit();
    });
    flight.PrintSummary();
    return exitCode == 0 && flight.HasSucceeded() ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
    Common::CommandLine::AddCommandLineArgs(argc, argv);
    // "pilot duel.txt -live" reads the file, while "pilot -live" reads the standard input.
    const bool hasFile = argc > 1 && argv[1][0] != '-';
    std::ifstream file(hasFile ? argv[1] : "");
    if (hasFile && !file) {
        std::fprintf(stderr, "The script %s can't be read\n", argv[1]);
        return 2;
    }

    const bool isByHand = Common::CommandLine::HasCommandLineArg("-byhand");
    const std::string name = hasFile ? argv[1] : "line";
    std::vector<std::string> lines;
    // The whole script is read before the game starts. By hand nothing is read here, so the typed
    // lines are left for the flight.
    for (std::string line; !isByHand && std::getline(hasFile ? file : std::cin, line);) lines.push_back(line);

    // A bare -byhand means one pilot. By hand the party keeps its defaults: a server, and no
    // shared accounts.
    const Party party =
        isByHand ? Party{Common::CommandLine::GetCommandLineArgInt("-byhand").value_or(1)} : TakeParty(lines);
    const std::vector<ScriptLine> steps = ReadScript(lines);
    const std::vector<ScriptLine>* script = isByHand ? nullptr : &steps;
    if (party.Pilots == 1) return FlyGame(script, name, nullptr);
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // or the pilots' lines would run into each other
    const auto fly = [&](int number, const SharedAccounts* accounts, Wire& conductor) {
        // Seeded by number, so that the pilots differ from each other but each has the same luck
        // in every run.
        Random::DefaultRandom().Reinitialise(number);
        VantleCommon::LocalChance = std::mt19937_64(unsigned(number));
        if (party.HasServer) Common::CommandLine::AddCommandLineArgs({"-server", "127.0.0.1"});
        if (accounts)
            Common::CommandLine::AddCommandLineArgs(
                {"-backend", accounts->Address, "-accounts", accounts->Folder});
        Company company(number, conductor);
        return FlyGame(script, name, &company);
    };
    return Conduct(party.Pilots, party.HasSharedAccounts, fly) ? 0 : 1;
}
