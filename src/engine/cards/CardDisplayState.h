#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

ENUM(CardDisplayState, int, None = -1, Dragging, Dropped, WaitForMessage, Focused, Idle, Selected,
     CardDrawFocused)

}  // namespace Veskaran::QuorvelEngine
