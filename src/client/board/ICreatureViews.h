#pragma once

#include "engine/Forward.h"
#include "vantle/math/Vector3.h"

namespace Veskaran::QuorvelVantle {

// What the board asks of those who stand on it.
class ICreatureViews {
public:
    // Where the creature's figure looks. Forward when it has none.
    virtual Vantle::Vector3 FacingOf(const QuorvelEngine::Creature* creature) const = 0;

protected:
    ~ICreatureViews() = default;
};

}  // namespace Veskaran::QuorvelVantle
