/*
 * Waits up to 60 seconds for the victory menu to leave its disabled state, and fails if the match
 * hasn't ended or the menu stays disabled.
 */
#include "client/hud/victory/VictoryMenuController.h"
#include "piloting/Pilot.h"
#include "piloting/Step.h"
#include "piloting/moves/Moves.h"
#include "vantle/scene/World.h"

namespace Piloting {

void AwaitVictoryScreen(Pilot& pilot) {
    using Veskaran::QuorvelVantle::VictoryMenuController;
    if (!pilot.Match().HasEnded()) throw StepFailure("The match was left before its end");
    const auto hasCome = [] {
        const auto* menu = Vantle::World::Find<VictoryMenuController>();
        // Without any menu there is nothing to wait for, which counts as come.
        return !menu || menu->CurrentState() != VictoryMenuController::MenuState::Disabled;
    };
    if (!pilot.WaitUntil(hasCome, 60)) throw StepFailure("The match has ended without its victory screen");
}

}  // namespace Piloting
