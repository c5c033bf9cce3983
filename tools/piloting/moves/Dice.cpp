/*
 * Rolls the dice once a flick arrow is visible, by a click on the roll button or, with only a
 * gamepad, by a flick of the stick.
 */
#include "client/dice/DiceFlickArrow.h"
#include "piloting/Pilot.h"
#include "piloting/moves/Moves.h"
#include "vantle/scene/World.h"

namespace Piloting {

bool RollDice(Pilot& pilot) {
    for (const auto* arrow : Vantle::World::FindAll<Veskaran::QuorvelVantle::DiceFlickArrow>()) {
        if (!arrow->IsVisible()) continue;
        if (!pilot.HasOnlyGamepad()) return pilot.TryClick(Target::Named("RollButton"));
        pilot.FlickStick({0, 1}, 0.3f);
        return true;
    }
    return false;
}

}  // namespace Piloting
