#pragma once

namespace Veskaran::QuorvelVantle {

// How long a notice stays that leaves by itself: in the prologue it is read for the first time.
float ReadingTime(float seconds);

// What the player's haste leaves of a time that others wait: half of it while he fast-forwards.
float HurriedTime(float seconds);

// A player who has had half of the time for a text has read it. A text that is covered before that is shown
// again from its beginning.
constexpr bool HasBeenRead(float secondsSeen, float secondsGiven) { return secondsSeen >= secondsGiven / 2; }

}  // namespace Veskaran::QuorvelVantle
