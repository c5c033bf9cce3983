#pragma once

#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

// Whoever clicks a figure means it, unless it is faint and shows what is behind. The box around it makes it
// easily hit, but gives way to signs and to whatever the hero may step on or strike. The King has no tile of
// his own to be clicked, and is also found by his mark on the ground.
class FigurePickCollider : public Vantle::BoxPickCollider {
protected:
    std::optional<float> IntersectLocal(const Vantle::Ray& ray) const override;
};

}  // namespace Veskaran::QuorvelVantle
