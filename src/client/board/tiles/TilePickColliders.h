#pragma once

#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

struct TileHighlight;

// The ground of a tile, and the signs that stand there. While the tile is marked as one that may be chosen,
// all that stands on it counts as well, but no tree over another marked tile: a click within a mark that is
// seen means that tile. It gives way to the King's mark.
class TilePickCollider : public Vantle::ConvexPickCollider {
protected:
    std::optional<float> IntersectLocal(const Vantle::Ray& ray) const override;

private:
    // How far along a ray in the world the ground is met, or a sign that stands there.
    std::optional<float> MeetGround(const Vantle::Ray& inWorld) const;
};

// The palace stands for the King, and can't be hit while he can't. It hides much of the board, and so gives
// way to whatever the hero may step on or strike behind it, and to signs, which are seen through it.
class PalacePickCollider : public Vantle::ConvexPickCollider {
protected:
    std::optional<float> IntersectLocal(const Vantle::Ray& ray) const override;
};

// How far along a ray in the world the King's mark is met, while he may be struck. He stands where the tiles
// of the palace meet, so his mark lies over theirs, and whoever clicks into it means him.
std::optional<float> MeetKingsMark(const Vantle::Ray& ray);

// The mark of the tile on whose ground a ray in the world ends, if the hero may step or strike there.
const TileHighlight* ReachableTileAlong(const Vantle::Ray& ray);

// Whether a ray in the world meets the sign of a peril, a scout or an encounter.
bool IsSignAlong(const Vantle::Ray& ray);

// From an object's space, as colliders get it.
Vantle::Ray RayInWorld(const Vantle::Transform& space, const Vantle::Ray& ray);

}  // namespace Veskaran::QuorvelVantle
