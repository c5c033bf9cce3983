#pragma once

#include "engine/core/CoreEnums.h"
#include "net/session/MetaGameService.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelEngine {
class Player;
}

namespace Veskaran::QuorvelVantle {

// A component of the hub that keeps a part of a match's set-up alike on all peers. Its Send… operations are
// where messages leave, and its On… operations, which take what a message carries, where they arrive.
class MultiplayerService : public Vantle::SceneBehaviour, public MetaGameService {
public:
    // Whether this device decides, as it does in a match alone. There are no rooms yet, so it always does.
    bool IsMasterClient() const { return true; }

protected:
    // Null without a match, and for a seat that it lacks.
    static QuorvelEngine::Player* FindSeat(QuorvelEngine::PlayerId playerId);
};

}  // namespace Veskaran::QuorvelVantle
