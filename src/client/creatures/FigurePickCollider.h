#pragma once

#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

// A figure is easily hit, by a box around it. But where something shines behind it, on which the hero may
// step or which he may strike, a figure that doesn't shine gives way. One that does must be met itself, not
// only what it holds over an open tile. The King has no tile of his own to be clicked, and is also found by
// his mark on the ground.
class FigurePickCollider : public Vantle::BoxPickCollider {
protected:
    std::optional<float> IntersectLocal(const Vantle::Ray& ray) const override;
};

// The collider of a sign over a tile. It stands for the tile, and gives way as well unless the tile shines.
class SignPickCollider : public Vantle::BoxPickCollider {
protected:
    std::optional<float> IntersectLocal(const Vantle::Ray& ray) const override;
};

}  // namespace Veskaran::QuorvelVantle
