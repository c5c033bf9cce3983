#pragma once

#include <optional>

#include "common/core/Random.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelEngine {

// While it lives, the peers of a match also draw alike from the gameplay generator. So each of them can work
// out for itself what otherwise one would decide for all.
class SharedChance {
public:
    SharedChance() {
        BaseGame& game = *BaseGame::Instance();
        if (!game.IsMultiplayer()) return;
        _own = game.GameplayRandom();
        game.GameplayRandom() = Random(game.SyncRandom().NextInt());
    }
    ~SharedChance() {
        if (_own) BaseGame::Instance()->GameplayRandom() = *_own;
    }
    SharedChance(const SharedChance&) = delete;
    SharedChance& operator=(const SharedChance&) = delete;

private:
    std::optional<Random> _own;
};

}  // namespace Veskaran::QuorvelEngine
