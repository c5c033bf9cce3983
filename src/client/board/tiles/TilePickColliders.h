#pragma once

#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

struct TileHighlight;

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

// The mark of the tile on whose ground a ray in the world ends, if the hero may step or strike there.
const TileHighlight* ReachableTileAlong(const Vantle::Ray& ray);

// From an object's space, as colliders get it.
Vantle::Ray RayInWorld(const Vantle::Transform& space, const Vantle::Ray& ray);

}  // namespace Veskaran::QuorvelVantle
