#pragma once

#include "client/hud/cards/drops/DropContainer.h"

namespace Veskaran::QuorvelVantle {

// The hand itself: a card that is let go here stays at the place where it is held.
class PlayerHandDropContainer : public DropContainer {};

}  // namespace Veskaran::QuorvelVantle
