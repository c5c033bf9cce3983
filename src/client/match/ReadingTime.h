#pragma once

namespace Veskaran::QuorvelVantle {

// How long a notice stays that leaves by itself: in the prologue it is read for the first time.
float ReadingTime(float seconds);

// The same for what concerns everybody alike: half of it while the player fast-forwards.
float CommonReadingTime(float seconds);

}  // namespace Veskaran::QuorvelVantle
