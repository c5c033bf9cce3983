#pragma once

#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelEngine {
class Placeable;
}

namespace Veskaran::QuorvelVantle {

// The view of something that has a place on the board: a tile or a creature.
class PlaceableController : public Vantle::SceneBehaviour {
public:
    virtual QuorvelEngine::Placeable* Placeable() const = 0;
    virtual bool ToolTipEnabled() const = 0;
};

}  // namespace Veskaran::QuorvelVantle
