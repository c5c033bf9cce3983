#pragma once

#include <optional>

#include "common/core/Enum.h"

namespace Vantle {
class SceneObject;
}

namespace Veskaran::QuorvelVantle {

ENUM(CursorType, int, Normal, Move, Combat, Blocked, Grasp, GraspBlock)

// A press of the left mouse button, which may have become a drag.
struct CursorDrag {
    Vantle::SceneObject* Dragged = nullptr;  // from the press on
    bool HasStarted = false;                 // it has moved far enough

    CursorType Allowed() const { return Dragged ? CursorType::Grasp : CursorType::Move; }
    CursorType Refused() const { return Dragged ? CursorType::GraspBlock : CursorType::Blocked; }
};

// A component that knows the cursor's shape over its object and those below it, in a match: a tile, a
// creature, a card slot, a link.
class ICursorTarget {
public:
    // None leaves it to the widgets.
    virtual std::optional<CursorType> CursorShape(const CursorDrag& drag) const = 0;

protected:
    ~ICursorTarget() = default;
};

// What the cursor needs to know of the tile or the creature under it.
struct BoardHover {
    enum class Highlight { None, Movement, Combat, Card, InvalidCard };

    Highlight Shows = Highlight::None;
    bool CanStep = false;  // the local hero is beside it and has action points
    bool IsKing = false;
    bool IsGuardToSwapWith = false;
};

CursorType CursorOverBoard(const BoardHover& hover, const CursorDrag& drag);

}  // namespace Veskaran::QuorvelVantle
