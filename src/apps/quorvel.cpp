/*
 * Decides from the command line whether to start the game, run a terminal command or print the
 * usage text. Flags that services read for themselves are taken out first, and the first argument
 * that remains makes the choice. A command runs inside the engine too: main stores the command and
 * its arguments in globals, registers a scene with a single StartUp object and runs the
 * application, and that object calls the command. The globals must therefore be set before the
 * application runs.
 */
#include <algorithm>
#include <cstdio>
#include <string>
#include <string_view>
#include <vector>

#include "assets/GameDatabaseManager.h"
#include "client/RunGame.h"
#include "common/core/CommandLine.h"
#include "common/core/ServiceTemplates.h"
#include "common/logging/LogService.h"
#include "common/util/ListExtensions.h"
#include "persistence/SavedPlayerProfile.h"
#include "terminal/BalanceCommand.h"
#include "terminal/MatchCommand.h"
#include "vantle/scene/Application.h"
#include "vantle/scene/World.h"

using namespace Veskaran;

namespace {

constexpr char Usage[] = R"(usage: quorvel [flags]             starts the game
       quorvel match [options]     tells a match between computer players
       quorvel balance [options]   shows how the content plays over many matches
"--help" after a command lists its options.

flags of the game:
  -width W -height H     the window's size
  -fullscreen            fill the screen
  -showallresolutions    offer every resolution of the display
  -forcelowgfx           the lowest graphics preset
  -no_particles          no particle effects
  -server HOST[:PORT]    meet other players on this server
  -backend URL           keep the account on this server
  -cloud_folder FOLDER   keep progress and saved matches there, for several installations
  -news URL              show the news of this folder
  -analytics URL         tell this address how matches go
  -journal               write every event of a match into "journals"
  -record_sound FILE     write the sound into this WAV file
  -no_video              no clips
  -diceTexture FILE      an own picture for the dice; also -diceNormal FILE, -diceAssetBundle FILE

flags of the game and of all commands:
  -content FOLDER        read the content from there, not from its bundle
  -log FILE              write the log there
  -max_log_size N        begin the log anew beyond N bytes, not beyond 10 MB; 0 is no limit
)";

struct Command {
    std::string_view Name;
    int (*Run)(const std::vector<std::string>& arguments);
};

// Without one the game starts.
constexpr Command Commands[] = {{"match", QuorvelEngine::RunMatchCommand},
                                {"balance", QuorvelEngine::RunBalanceCommand}};

// Points into Commands once main has found the command. It stays null when the game itself starts,
// since StartUp isn't used then.
const Command* chosenCommand = nullptr;
std::vector<std::string> chosenArguments;

// Brings the log up, runs the command that was asked for and quits.
class StartUp : public Vantle::SceneBehaviour {
protected:
    void OnWake() override { Common::LogService::GenerateSingletonInstance(); }
    void OnStart() override {
        // Quit doesn't end the program on the spot, as the next line still runs. If the command
        // throws, the 1 stands; otherwise the second call puts the command's own result in its
        // place.
        Vantle::Application::Quit(1);  // for a command that throws
        Vantle::Application::Quit(chosenCommand->Run(chosenArguments));
    }
};

// All but the flags that services read from the command line, each with its value.
std::vector<std::string> CommandArguments(int argc, char** argv) {
    // Each of these is skipped together with the argument after it: "-log a.txt match --help"
    // leaves "match" and "--help". Without this the value "a.txt" could be taken for a command.
    constexpr std::string_view ServiceFlags[] = {"-content", "-log", "-max_log_size"};
    std::vector<std::string> arguments;
    for (int i = 1; i < argc; ++i) {
        if (Common::Contains(ServiceFlags, argv[i]))
            ++i;
        else
            arguments.emplace_back(argv[i]);
    }
    return arguments;
}

// "-width" is one, while "--help" and "match" are not. Only the first remaining argument is
// tested, so a game flag after a command's name is left to that command.
bool IsFlagOfTheGame(std::string_view argument) {
    return argument.starts_with("-") && !argument.starts_with("--");
}

}  // namespace

int main(int argc, char** argv) {
    // Gets the whole command line, including the service flags that CommandArguments drops from
    // the copy below.
    Common::CommandLine::AddCommandLineArgs(argc, argv);
    chosenArguments = CommandArguments(argc, argv);
    // A line with service flags alone, such as "-content FOLDER", leaves nothing and starts the
    // game. The test for emptiness must come first, because front() needs an element.
    if (chosenArguments.empty() || IsFlagOfTheGame(chosenArguments.front())) return QuorvelVantle::RunGame();

    // For an unknown word this points behind the last command and must not be read before the
    // check below. "--help" is no command either and is told apart there: it prints to stdout and
    // returns 0, anything else to stderr with 2.
    chosenCommand = std::ranges::find(Commands, chosenArguments.front(), &Command::Name);
    if (chosenCommand == std::end(Commands)) {
        const bool isAskedFor = chosenArguments.front() == "--help";
        std::fputs(Usage, isAskedFor ? stdout : stderr);
        return isAskedFor ? 0 : 2;
    }
    // The command gets only what follows its name: "match --help" hands it "--help".
    chosenArguments.erase(chosenArguments.begin());
    // SetCurrent is given the address of this local, which lives until main returns and so through
    // the whole run of the application.
    VantleCommon::SavedPlayerProfile profile;
    QuorvelEngine::PlayerProfile::SetCurrent(&profile);
    Common::RegisterServiceTemplates();
    QuorvelEngine::RegisterAssetServices();
    Vantle::World::RegisterScene("Start", [] { Vantle::World::NewObject("Start").AddComponent<StartUp>(); });
    return Vantle::Application::Run("Start");
}
