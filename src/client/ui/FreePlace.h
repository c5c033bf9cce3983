#pragma once

#include <vector>

#include "vantle/math/Rect.h"

namespace Veskaran::QuorvelVantle {

// Where something lies that is to be read: at the place that it wants, and only where it would cover or be
// covered there, at the nearest that is free. It slides from one to the other.
class FreePlace {
public:
    // For this frame. The outline is around the place, and the room is for the place itself.
    Vantle::Vector2 Next(Vantle::Vector2 wanted, const Vantle::Rect& outline,
                         const std::vector<Vantle::Rect>& keptClear, const Vantle::Rect& room);

    // There was no room where it wouldn't.
    bool IsCovering() const { return _isCovering; }

private:
    Vantle::Vector2 _place, _shown;
    bool _isPlaced = false, _hasGivenWay = false, _isCovering = false;
};

}  // namespace Veskaran::QuorvelVantle
