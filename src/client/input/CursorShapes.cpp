/*
 * Chooses the cursor for a board tile or creature from its highlight and the state of the mouse
 * press.
 */
#include "client/input/CursorShapes.h"

namespace Veskaran::QuorvelVantle {

CursorType CursorOverBoard(const BoardHover& hover, const CursorDrag& drag) {
    using enum BoardHover::Highlight;
    const bool wouldStep = hover.CanStep && !drag.Dragged;
    if (hover.IsKing) return wouldStep ? CursorType::Combat : drag.Allowed();
    switch (hover.Shows) {
        // This case tests HasStarted, so a press that has not yet become a drag still shows Move
        // where the hero can step.
        case Movement: return hover.CanStep && !drag.HasStarted ? CursorType::Move : drag.Allowed();
        case Combat: return wouldStep && !hover.IsGuardToSwapWith ? CursorType::Combat : drag.Allowed();
        case InvalidCard: return drag.Refused();
        default: return drag.Dragged ? CursorType::Grasp : CursorType::Normal;
    }
}

}  // namespace Veskaran::QuorvelVantle
