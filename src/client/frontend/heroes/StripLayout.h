#pragma once

#include "vantle/math/Vector2.h"

// A strip of icons in two rows that interlock like hexagons: even indexes above, and odd ones below, half a
// column to the right.
namespace Veskaran::QuorvelVantle::StripLayout {

// The spacing is that between columns and from the first row to the second, which is centred on x = 0.
Vantle::Vector2 PlaceOnTwoRows(int index, int count, Vantle::Vector2 spacing);

// The index to which a step leads. Each axis is -1, 0 or 1, and y points up. Sideways the step wraps within
// its row. A step that leads nowhere gives the index itself.
int Neighbour(int index, int count, int x, int y);

}  // namespace Veskaran::QuorvelVantle::StripLayout
