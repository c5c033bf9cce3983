#pragma once

#include <vector>

namespace Veskaran::QuorvelEngine {

class Player;

// At the end of a match, gives every player the titles that its record earns in comparison with the others.
class PlayerAccoladesController {
public:
    void ConfigurePlayerAccolades(const std::vector<Player*>& players) const;
};

}  // namespace Veskaran::QuorvelEngine
