#pragma once

#include <vector>

#include "vantle/math/Rect.h"

namespace Vantle {
class UIText;
}

namespace Veskaran::QuorvelVantle {

// Where a note or a speech lies: at the place that it wants, and only where it would cover something there,
// at the nearest that is free. It slides from one to the other.
class NotePlace {
public:
    // For this frame. The outline is around the place, and the room is for the place itself.
    Vantle::Vector2 Next(Vantle::Vector2 wanted, const Vantle::Rect& outline,
                         const std::vector<Vantle::Rect>& keptClear, const Vantle::Rect& room);

    bool HasGivenWay() const { return _hasGivenWay; }
    // There was no room where it wouldn't.
    bool IsCovering() const { return _isCovering; }

    // Cards, odds, rewards and dice, and while the board is what the player looks at, the local hero and the
    // tile to which his way leads next.
    static std::vector<Vantle::Rect> KeptClear();
    // As narrow as its number of lines allows, so that no word stands alone on the last.
    static void WrapEvenly(Vantle::UIText& text, float maxWidth);

private:
    Vantle::Vector2 _place, _shown;
    bool _isPlaced = false, _hasGivenWay = false, _isCovering = false;
};

}  // namespace Veskaran::QuorvelVantle
