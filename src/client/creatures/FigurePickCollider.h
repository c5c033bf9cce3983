#pragma once

#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

// A figure is easily hit, by a box around it. Only where a tile on which the hero may step or strike shows
// beside it, the figure itself must be met.
class FigurePickCollider : public Vantle::BoxPickCollider {
protected:
    std::optional<float> IntersectLocal(const Vantle::Ray& ray) const override;
};

}  // namespace Veskaran::QuorvelVantle
