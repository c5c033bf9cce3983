#pragma once

#include "vantle/math/Rect.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// The part of the interface that a figure on the board takes up; empty without a camera.
Vantle::Rect PlaceOnScreen(const CreatureController& figure);

}  // namespace Veskaran::QuorvelVantle
