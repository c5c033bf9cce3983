#pragma once

namespace Piloting {

class Pilot;

// Clicks, drags and presses at random, mostly on what can be clicked. The same seed does the same.
void RunMonkey(Pilot& pilot, int steps, int seed);

}  // namespace Piloting
