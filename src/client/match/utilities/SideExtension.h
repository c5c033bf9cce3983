#pragma once

#include "engine/events/EventEnums.h"

namespace Veskaran::QuorvelVantle::SideExtension {

// For no side it is the left one.
constexpr QuorvelEngine::Side Other(QuorvelEngine::Side side) {
    using QuorvelEngine::Side;
    return side == Side::Left ? Side::Right : Side::Left;
}

}  // namespace Veskaran::QuorvelVantle::SideExtension
