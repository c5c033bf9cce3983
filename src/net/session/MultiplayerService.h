#pragma once

#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "net/session/MetaGameService.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {
class Matchmaking;
class NetworkRoom;
}  // namespace Veskaran::VantleCommon

namespace Veskaran::QuorvelVantle {

class MultiplayerController;

// A component of the hub that keeps something alike on all peers. Its Send… operations are where messages
// leave, and its On… operations, which take what a message carries, where they arrive.
class MultiplayerService : public Vantle::SceneBehaviour, public MetaGameService {
public:
    using NetworkPlayerPtr = VantleCommon::NetworkPlayerPtr;

    // Null when no back-end is offered.
    static VantleCommon::Matchmaking* Matchmaking();
    // Both are null outside a room.
    static VantleCommon::NetworkRoom* Room();
    static NetworkPlayerPtr LocalNetworkPlayer();
    // Null for a computer player's seat, and in a match alone.
    static NetworkPlayerPtr PersonOf(const QuorvelEngine::Player& seat);
    // Also true outside a room.
    static bool IsMasterClient();
    static bool IsMaster(const NetworkPlayerPtr& player);
    // Whether this device has the say about the current match's set-up.
    static bool Decides() { return !IsNetworkMatch() || IsMasterClient(); }

protected:
    MultiplayerController& Multiplayer() const;

    // Whether the running match has others in it. A player who waits in a room may well be playing alone
    // meanwhile.
    static bool IsNetworkMatch();
    // Whether the sender has the say about the current match's set-up.
    static bool Decides(const NetworkPlayerPtr& sender) { return IsNetworkMatch() && IsMaster(sender); }
    // Null without a match, and for a seat that it lacks.
    static QuorvelEngine::Player* FindSeat(QuorvelEngine::PlayerId playerId);
    // Whether this is the sender's seat in the current match.
    static bool IsOwnSeat(const NetworkPlayerPtr& sender, QuorvelEngine::PlayerId playerId);
};

}  // namespace Veskaran::QuorvelVantle
