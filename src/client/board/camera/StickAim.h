#pragma once

#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "vantle/math/Vector3.h"

// Where on the board the gamepad's stick points, as the player sees it.
namespace Veskaran::QuorvelVantle {

// The stick's direction along the ground, as seen from this point of it.
Vantle::Vector3 StickDirectionAt(const Vantle::Vector3& start);
// Of the neighbours ahead, the one that lies nearest to the stick's ray; null at the board's edge. The one to
// which the player is led needs less aim, and so does the King.
QuorvelEngine::Tile* NeighbourTowardsStick(QuorvelEngine::Pos start);

}  // namespace Veskaran::QuorvelVantle
