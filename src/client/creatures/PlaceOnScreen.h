#pragma once

#include "vantle/math/Rect.h"
#include "vantle/math/Vector3.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// The part of the interface that a figure on the board takes up; empty without a camera.
Vantle::Rect PlaceOnScreen(const CreatureController& figure);
Vantle::Rect PlaceOnScreen(const Vantle::Vector3& lowest, const Vantle::Vector3& highest);

}  // namespace Veskaran::QuorvelVantle
