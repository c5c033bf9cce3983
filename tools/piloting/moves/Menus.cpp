// From the menus into a match.

#include <algorithm>

#include "client/frontend/heroes/ChooseHeroState.h"
#include "client/session/MetaGame.h"
#include "localisation/StringTable.h"
#include "piloting/Pilot.h"
#include "piloting/Sight.h"
#include "piloting/Step.h"
#include "piloting/moves/Moves.h"
#include "shell/app/App.h"
#include "vantle/scene/World.h"

namespace Piloting {
namespace {

using namespace Veskaran::QuorvelVantle;

// The first that can be clicked leads on.
std::vector<Target> WaysIntoMatch() {
    auto& texts = *Veskaran::VantleCommon::StringTable::Instance();
    // The order matters: a match that was left is resumed or continued before a new one is begun.
    std::vector<Target> ways = {
        Target::Named("Answers/Resume"),
        Target::Named("Menu/Continue"),
        Target::Named("Menu/NewSingleplayerGame"),
        Target::Named("Menu/Singleplayer"),
        Target::Text(std::string(texts.GetText("UI_EXIT_PROLOGUE"))),
    };
    const auto* heroes = Vantle::World::Find<ChooseHeroState>();
    // Offered only while the choice of a hero is the current state, and after all the other ways.
    if (heroes && heroes->IsCurrentState()) ways.push_back(Target::Named("NavigationMainButton"));
    return ways;
}

}  // namespace

void GoBack(Pilot& pilot) {
    if (pilot.HasOnlyGamepad())
        pilot.PressPad(Vantle::PadControl::Action2);
    else
        pilot.PressKeys({Vantle::Key::Escape});
}

void EnterMatch(Pilot& pilot) {
    constexpr float SecondsToLoad = 30, SecondsBetweenPages = 2;
    constexpr int MostPages = 40;
    const auto isRunning = [&] { return pilot.Match().IsRunning(); };
    // A match that is already loading gets its time before anything is pressed.
    if (pilot.WaitUntil(isRunning, SecondsToLoad)) return;
    // A press too many on the main menu would otherwise leave the game.
    const Vantle::Hold keepsRunning = Veskaran::VantleCommon::App::QuitBlocks.Take();
    // The condition does the pacing, as it waits up to two seconds for the match. Rounds spent
    // loading count too, so the 40 pages last about 80 seconds.
    for (int page = 0; !pilot.WaitUntil(isRunning, SecondsBetweenPages); ++page) {
        if (page == MostPages) throw StepFailure("No match can be entered. There is:\n" + Sight::Describe());
        if (Vantle::World::ActiveScene() == Scenes::Loading) continue;
        const auto click = [&](const Target& way) { return pilot.TryClick(way); };
        // The ways are gathered anew for each page, since they depend on the state shown. A page
        // that offers none of them is left.
        if (!std::ranges::any_of(WaysIntoMatch(), click)) GoBack(pilot);
    }
}

}  // namespace Piloting
