#pragma once

namespace Veskaran::QuorvelEngine {

class ITurnTaker;
class NetworkGameEvent;
class Player;

// Whether the event comes from the peer that runs the seat, and so may decide for it.
bool IsFromHostOf(const NetworkGameEvent* event, const Player* player);

// Whether the event may decide what the turn taker does: the authority's always may.
bool MayActFor(const NetworkGameEvent* event, ITurnTaker* turnTaker);

}  // namespace Veskaran::QuorvelEngine
