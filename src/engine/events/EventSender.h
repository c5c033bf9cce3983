#pragma once

namespace Veskaran::QuorvelEngine {

class NetworkGameEvent;
class Player;

// Whether the event comes from the peer that runs the seat, and so may decide for it.
bool IsFromHostOf(const NetworkGameEvent* event, const Player* player);

}  // namespace Veskaran::QuorvelEngine
