#pragma once

#include <string>
#include <string_view>

#include "common/saving/WireTypes.h"
#include "engine/events/NetworkGameEvent.h"

namespace Veskaran::QuorvelEngine {

// Every kind of event, and the types of their parameters.
std::vector<Common::WireType> EventWireTypes();

// An event as it travels between peers: its kind's number, and its fields by name. The table holds the types
// above.
std::string EncodeEvent(const NetworkGameEvent& networkGameEvent, const Common::WireTypes& types);

// Null, with the reason in "error", for an unknown kind of event and for parameters that aren't those of its
// kind.
NetworkGameEventPtr DecodeEvent(std::string_view bytes, const Common::WireTypes& types, std::string& error);

}  // namespace Veskaran::QuorvelEngine
