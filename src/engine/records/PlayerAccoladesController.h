#pragma once

#include <vector>

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// At the end of a match, gives every player the titles that its record earns in comparison with the others.
class PlayerAccoladesController {
public:
    void ConfigurePlayerAccolades(const std::vector<Player*>& players) const;
};

}  // namespace Veskaran::QuorvelEngine
