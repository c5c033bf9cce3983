#pragma once

namespace Veskaran::QuorvelVantle {

// How long a notice stays that leaves by itself: in the prologue it is read for the first time.
float ReadingTime(float seconds);

// What the player's haste leaves of a time that others wait: half of it while he fast-forwards.
float HurriedTime(float seconds);

}  // namespace Veskaran::QuorvelVantle
