#pragma once

namespace Veskaran::QuorvelVantle {

// How long a notice stays that leaves by itself: in the prologue it is read for the first time.
float ReadingTime(float seconds);

}  // namespace Veskaran::QuorvelVantle
