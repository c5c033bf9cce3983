#pragma once

#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

// The ground of a tile. While the tile is marked as one that may be chosen, all that stands on it counts as
// well: a click on a castle's roof means the castle, not the tile behind it.
class TilePickCollider : public Vantle::ConvexPickCollider {
protected:
    std::optional<float> IntersectLocal(const Vantle::Ray& ray) const override;
};

// Stands for the King, and isn't hit either while he can't be. It hides much of the board, and so gives way
// to a tile behind it that the hero may step on, unless he may strike the King as well.
class PalacePickCollider : public Vantle::ConvexPickCollider {
protected:
    std::optional<float> IntersectLocal(const Vantle::Ray& ray) const override;
};

// Whether a ray from this object's space ends on the ground of a tile on which the hero may step or strike.
bool EndsOnReachableTile(const Vantle::Transform& space, const Vantle::Ray& ray);

}  // namespace Veskaran::QuorvelVantle
