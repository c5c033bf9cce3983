#pragma once

#include "engine/Forward.h"
#include "vantle/math/Vector3.h"

namespace Veskaran::QuorvelVantle {

// The board's questions about the views of the creatures on it.
class ICreatureViews {
public:
    // The direction in which the creature's figure looks; forward when it has none.
    virtual Vantle::Vector3 FacingOf(const QuorvelEngine::Creature* creature) const = 0;

protected:
    ~ICreatureViews() = default;
};

}  // namespace Veskaran::QuorvelVantle
