// Plays the real game by a script, without a display and on a fixed clock: pilot [SCRIPT] [the game's flags]
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>

#include "client/RunGame.h"
#include "common/core/CommandLine.h"
#include "common/logging/LogService.h"
#include "piloting/Pilot.h"
#include "piloting/Step.h"
#include "piloting/Steps.h"
#include "vantle/core/Clock.h"
#include "vantle/core/DataFolder.h"
#include "vantle/scene/Application.h"

using namespace Piloting;
using namespace Veskaran;

namespace {

// A data folder for one run, unless the environment names one to keep.
class FreshDataFolder {
public:
    FreshDataFolder() {
        if (const char* named = std::getenv("QUORVEL_DATA"); named && *named) return;
        std::string pattern = std::filesystem::temp_directory_path() / "quorvel-pilot-XXXXXX";
        if (!mkdtemp(pattern.data())) throw std::runtime_error("No data folder can be made at " + pattern);
        _path = pattern;
        Vantle::SetDataFolder(_path);
    }
    ~FreshDataFolder() {
        std::error_code ignored;
        if (!_path.empty()) std::filesystem::remove_all(_path, ignored);
    }

private:
    std::filesystem::path _path;
};

// Takes a script's steps, and shows and counts the log's lines meanwhile.
class Flight : public Vantle::Trackable {
public:
    Flight() { Common::LogService::EventLine.Add(this, &Flight::OnLogLine); }

    void Fly(std::istream& script, const std::string& name) {
        Pilot pilot;
        int lineNumber = 1;
        try {
            for (std::string line; std::getline(script, line); ++lineNumber) {
                Step step(line);
                if (step.IsAtEnd()) continue;
                TakeStep(pilot, step);
                ++_steps;
                std::fflush(stdout);
            }
            _isComplete = true;
        } catch (const std::exception& failure) {
            std::printf("%s:%d: %s\n", name.c_str(), lineNumber, failure.what());
        }
        _victory = pilot.Match().Victory();
    }

    bool HasSucceeded() const { return _isComplete && _errors == 0; }
    void PrintSummary() const {
        std::printf("steps=%d errors=%d warnings=%d victory=%s\n", _steps, _errors, _warnings,
                    NameOf(_victory).c_str());
    }

private:
    void OnLogLine(Vantle::LogType type, const std::string& line) {
        constexpr int MostShown = 30;
        if (type == Vantle::LogType::Log) return;
        if (++(Common::IsError(type) ? _errors : _warnings) <= MostShown) std::puts(line.c_str());
    }

    int _steps = 0, _errors = 0, _warnings = 0;
    bool _isComplete = false;
    QuorvelEngine::VictoryType _victory = QuorvelEngine::VictoryType::None;
};

}  // namespace

int main(int argc, char** argv) {
    Common::CommandLine::AddCommandLineArgs(argc, argv);
    const bool hasFile = argc > 1 && argv[1][0] != '-';
    std::ifstream file(hasFile ? argv[1] : "");
    if (hasFile && !file) {
        std::fprintf(stderr, "The script %s can't be read\n", argv[1]);
        return 2;
    }

    const FreshDataFolder data;
    Vantle::Clock::SetCaptureFrameRate(Pilot::FramesPerSecond);
    Flight flight;
    const int exitCode = QuorvelVantle::RunGameOffscreen([&] {
        flight.Fly(hasFile ? file : std::cin, hasFile ? argv[1] : "line");
        if (!Vantle::Application::IsQuitting()) Vantle::Application::Quit();
    });
    flight.PrintSummary();
    return exitCode == 0 && flight.HasSucceeded() ? 0 : 1;
}
