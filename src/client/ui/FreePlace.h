#pragma once

#include <vector>

#include "vantle/math/Rect.h"

namespace Veskaran::QuorvelVantle {

// The place of a panel that is to be read. The panel lies where it wants, and only if it would cover or be
// covered there, at the nearest place that is free. It slides from one to the other.
class FreePlace {
public:
    // For this frame. The outline is around the place, and the room is for the place itself.
    Vantle::Vector2 Next(Vantle::Vector2 wanted, const Vantle::Rect& outline,
                         const std::vector<Vantle::Rect>& keptClear, const Vantle::Rect& room);

    // Whether the panel covers something after all, for want of a free place.
    bool IsCovering() const { return _isCovering; }

private:
    Vantle::Vector2 _place, _shown;
    bool _isPlaced = false, _hasGivenWay = false, _isCovering = false;
};

}  // namespace Veskaran::QuorvelVantle
