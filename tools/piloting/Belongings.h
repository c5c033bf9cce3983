#pragma once

namespace Piloting {

class Pilot;
class Step;

// Signs the player in, and puts items into their account in the back-end that runs inside the game.
void GiveStep(Pilot& pilot, Step& step);
// Waits for dice of the local hero, and fails unless they and his outfit are the ones that are equipped.
void EquippedStep(Pilot& pilot, Step& step);

}  // namespace Piloting
