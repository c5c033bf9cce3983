#pragma once

#include <memory>

#include "stage/Forward.h"

// Turns a mask into distances from its edge, which lies where its alpha crosses one half.
namespace Veskaran::QuorvelVantle::DistanceField {

// A texture so many times smaller, whose alpha is one half on the edge, and 1 or 0 "spread" of its own pixels
// inside or outside. Null when no pixel is left, or without a spread.
std::shared_ptr<Vantle::Texture> Transform(const Vantle::Texture& input, int scaleDown, float spread);
// In pixels, positive inside, and at most "clamp".
float SignedDistance(const Vantle::Texture& input, int cx, int cy, float clamp);

}  // namespace Veskaran::QuorvelVantle::DistanceField
