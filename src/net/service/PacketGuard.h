#pragma once

struct _ENetHost;
struct _ENetEvent;

namespace Veskaran::VantleCommon {

// A guest waits so long for a server's answer.
constexpr unsigned ConnectMilliseconds = 8'000;

// Looks at each datagram before the library does, which would keep memory for packets that never become
// whole, and places for strangers who never answer or never quite leave. Passes over what no honest host
// sends. To be set as the host's "intercept", with the "data" of each peer pointing to an int: so many more
// acknowledgements are taken from him.
int GuardDatagram(_ENetHost* host, _ENetEvent* event);

}  // namespace Veskaran::VantleCommon
