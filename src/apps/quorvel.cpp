#include <cstdio>
#include <string>
#include <vector>

#include "assets/GameDatabaseManager.h"
#include "client/terminal/MatchCommand.h"
#include "common/core/CommandLine.h"
#include "common/core/ServiceTemplates.h"
#include "common/logging/LogService.h"
#include "vantle/scene/Application.h"
#include "vantle/scene/World.h"

using namespace Veskaran;

namespace {

std::vector<std::string> Arguments;

// Brings the log up, runs the command that was asked for and quits.
class StartUp : public Vantle::SceneBehaviour {
protected:
    void OnWake() override { Common::LogService::GenerateSingletonInstance(); }
    void OnStart() override { Vantle::Application::Quit(QuorvelEngine::RunMatchCommand(Arguments)); }
};

}  // namespace

int main(int argc, char** argv) {
    Common::CommandLine::AddCommandLineArgs(argc, argv);
    Arguments.assign(argv + 1, argv + argc);
    if (!Arguments.empty() && Arguments.front()[0] != '-') {
        if (Arguments.front() != "match") {
            std::fprintf(stderr,
                         "usage: quorvel match [--seed N] [--matches M] [--players 1..4] [--quiet]\n");
            return 2;
        }
        Arguments.erase(Arguments.begin());
    }
    Common::RegisterServiceTemplates();
    QuorvelEngine::RegisterAssetServices();
    Vantle::World::RegisterScene("Start", [] { Vantle::World::NewObject("Start").AddComponent<StartUp>(); });
    return Vantle::Application::Run("Start");
}
