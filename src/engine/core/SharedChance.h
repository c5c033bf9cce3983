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

// For what the authority raises and the others expect, so that they know its id, too.
inline InstanceId GenerateExpectedInstanceId() {
    BaseGame& game = *BaseGame::Instance();
    return game.IsMultiplayer() ? game.GenerateSyncInstanceId() : game.GenerateInstanceId();
}

// For what one peer has all make. The id that it tells could be that of something else, or of what is still
// to come, and events would reach the wrong one.
inline InstanceId GenerateInstanceIdInPlaceOf(InstanceId told) {
    BaseGame& game = *BaseGame::Instance();
    return game.IsMultiplayer() ? game.GenerateSyncInstanceId() : told;
}

}  // namespace Veskaran::QuorvelEngine
